#pragma once
#include "engine/Json.h"
#include "engine/Run.h"
#include "foundation/Range.h"
#include <map>

// Values that the server may tune. A text is asked for when somebody first needs it, and then counts until the run
// ends; without one, or with one that can't be read, the game goes on with what is written in the code. A feature keeps
// its own values with itself:
//     int FlyEnergy::Interval() { return RemoteConfig::Int("fly_energy_time", 600, 600); }
// Here stand those that several folders ask for, and those whose feature is still to come.
class RemoteConfig : public Singleton<RemoteConfig> {
public:
    // A text that came by another way than from the device's services; the first one of a key counts.
    static void Offer(const std::string& key, const std::string& text);

    static const std::string& GetText(const std::string& key);
    // A JSON text, or nothing.
    static const Json& Document(const std::string& key);
    static std::string TextOr(const std::string& key, const char* absent);
    // Or the text "Config/<key>" that ships with the game.
    static std::string TextOrConfig(const std::string& key);
    static int Int(const std::string& key, int absent, int unreadable);
    static float Float(const std::string& key, float otherwise);
    static bool Flag(const std::string& key);
    // A number in a document; what a document leaves out is 0.
    static int Member(const std::string& key, std::string_view member, int absent);
    static float Member(const std::string& key, std::string_view member, float absent);
    static std::vector<std::string> Texts(const Json& list);

    // ---- Saving and accounts
    static int FirestoreSaveInterval(); // seconds
    static int DaysNewAccount() { return Int("days_new_account", 3, 3); }
    static int NewPlayTimeout() { return std::max(30, Int("newuser_timeout", 30, 0)); }
    static const std::string& LatestVersionInfo() { return GetText("latest_version"); }
    static std::string GetRequireUpdateVersion();
    static bool OffAnnoymous() { return GetText("off_annoymous") == "true"; }
    static bool IsDotCompleteLevel(int level); // whether reaching it is reported

    // ---- Energy and ads, in seconds
    static int EnergyBuyTimes() { return Int("energy_buy_times", 2, 3); }
    static int ADEnegyInterval() { return Int("ad_energy_time", 10800, 10800); }
    static int ADEnegyInterval_Event() { return Int("ad_energy_time_event", 14400, 14400); }
    static int TryGet_AD_Energy_Limit() { return Int("ad_energy_limit", 0, 0); }
    static int TryGet_AD_Build_Time();

    // ---- The market
    static int MarketGems();
    static float MarketDiscount();
    static std::vector<std::string> MarketShowElements() { return Texts(Document("market_show")["show"]); }

    // ---- What buffs change
    static int BuffEvent_TimerPrice() { return Int("TimerPriceModifier", 5, 5); }
    static float BuffEvent_HarvestTime() { return Float("ShortenHarvestTimeFactor", 0.5f); }
    static float BuffEvent_BuildDelay() { return Float("BuildingDelayModifier", 0.2f); }
    static float BuffEvent_EnergyIncrease() { return Float("EnergyIncreaseRefillRateFactor", 0.25f); }
    static int BE_FlyEnergyLimit() { return Member("event_buff_floatenergy", "limit", 10); }
    static int BE_FlyEnergyMaxReward() { return Member("event_buff_floatenergy", "energymax", 3); }
    static int BE_FlyEnergyMinReward() { return Member("event_buff_floatenergy", "energymin", 2); }
    static float BE_FlyEnergyWeight() { return Member("event_buff_floatenergy", "weight", 0.6f); }
    static float BE_ProductWeight() { return Member("event_buff_product_config", "weight", 0.8f); }
    static int BE_ProductLimitPer() { return Member("event_buff_product_config", "limit_per", 2); }
    static int BE_ProductLimitDay() { return Member("event_buff_product_config", "limit_day", 12); }

    // ---- The board and the main screen
    static int BufferyflyTimeSpan() { return Member("butterfly_timespan", "timespan", 3600); }
    static int BufferyflyLimit() { return Member("butterfly_timespan", "limit", 10); }
    static std::string DropItemToKey() { return TextOr("drop_item_rule", "default"); }
    static const Json& MorePurchases() { return Document("more_purchase"); }
    static const Json& AddNewFlags() { return Document("add_new_flags"); }
    static const Json& GetConvertPrefabNames() { return Document("convert_prefabname"); }
    static int GetCrossPromotion_LimitLevel() { return Member("cross_promotion_limit", "limit", -1); }

    // Where remote pictures lie.
    static std::string AssetUriBasePath() { return TextOr("asset_base_url", "local:pictures"); }
    static std::string GetRemoteTexturePathPrefix() { return TextOr("base_assets_url", "local:pictures"); }

    // ---- Offers and passes
    static bool IsOpenBallon() { return Flag("BalloonPack_Open"); }
    static bool IsLimitScorePassWindows() { return Flag("switch_scorepass"); }
    static bool Opne_pack_energy() { return Document("open_pack").GetBool("open_pack_energy"); }
    static bool TryGet_IsDisplayRetentionOffer() { return Int("display_retention_offer", 0, 0) == 2; }
    static int TryGet_IsDisplayRetentionOfferUIType() { return Int("retention_offer_ui", 0, 0); }
    static std::string TryGetRetentionDesc() {
        return TextOr("retention_desc", "^_^， Come back tomorrow and claim more rewards~");
    }
    static const std::string& TryGet_SuperThreeDayPackJson() { return GetText("Value3DayPack2"); }
    static std::string GetScorePass_RewardConfig() { return TextOrConfig("scorepass_reward"); }
    static std::string GetMapChest_RewardConfig() { return TextOrConfig("chest_energyplot"); }
    static std::string GetStrengthChest_RewardConfig() { return TextOrConfig("chest_energy"); }
    // Groups of rewards, by names that begin with "group_"; and one of them by chance.
    static std::vector<std::string> TryGetGroupRewardList(const std::string& group);
    static std::string TryGetGroupRewardRandom(const std::string& group);

private:
    std::map<std::string, std::string> texts;
    std::map<std::string, Json> documents;
};

// Switches of a running game, in one document of the cloud. Each answer takes the place of the one before; until the
// first, and for whatever it leaves out, the game knows what to do. Here, too, a feature keeps its own with itself:
//     bool Bottle::IsOpen() { return GameNetConfig::ConfigSetting().GetBool("open_bottle"); }
class GameNetConfig : public Singleton<GameNetConfig> {
public:
    static void Parse(const Json& document) { Instance().settings = document; }
    static const Json& ConfigSetting() { return Instance().settings; }
    static int Least(std::string_view key, int least) { return std::max(least, ConfigSetting().GetInt(key)); }

    // ---- Money and time
    static int GetOrderMaterialLessPay() { return Least("order_material_less_pay", 3); } // gems for a missing unit
    static int GetCanUseGemsToSkip() { return Least("skip_clock_gems", 10); }            // a skip must cost less
    static RangeF GetNpcOrderPageInterval();                                             // seconds between orders
    static float GetMusicVolume() { return std::max(0.2f, ConfigSetting().GetFloat("music_volume")); }

    // ---- What there is
    static bool GetOpenSSMine() { return ConfigSetting().GetBool("open_ssmine", true); }
    static bool GetOpenPiggyBank() { return ConfigSetting().GetBool("open_piggybank"); }
    static bool GetOpenADShop() { return ConfigSetting().GetBool("open_adshop"); }
    static bool GetOpenADShopTask() { return ConfigSetting().GetBool("open_adshop_task"); }
    static bool GetOpenFlyADSelect() { return ConfigSetting().GetBool("open_fly_adselet", true); }
    static bool GetOpenFlyProduct() { return ConfigSetting().GetBool("open_fly_product"); }
    static bool GetOpenHomeBottle() { return ConfigSetting().GetBool("open_bottle"); }
    static bool GetOpenFlyADData() { return ConfigSetting().GetBool("open_flyad_data"); }
    static bool GetOpenCameraBlur() { return ConfigSetting().GetBool("open_camerablur", true); }
    static int Get_Server_OpenZooFogLimit() { return Least("open_zoofog_limit", 125); }
    static int GetMatchLimitLevel() { return Least("match_level_config", 531); }
    static int Get_WindLoot_Wave_ZooGreenButterfly() { return Least("wind_wave_greenbutterfly", 10); } // per cent

private:
    Json settings;
};
