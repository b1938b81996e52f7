#include "definitions/BringSceneRewards.h"
#include "definitions/Currencies.h"
#include "foundation/Game.h"
#include "play/driver/GamePlay.h"
#include "purchases/Billing.h"
#include "purchases/market/MarketManager.h"
#include "ui/UIManager.h"

namespace {
struct MarketPlay : testing::Test {
    GamePlay play;
    MarketPlay() {
        play.Boot();
        play.Set("level", "12");
        play.Set("Coins", "100000");
        play.Set("Gems", "5000");
        play.Wait(2);
    }
    static MarketManager& It() { return MarketManager::Instance(); }
    static MarketManager::Product Find(const std::string& thing) {
        for (const auto& product : It().GetMarkets())
            if (product->Weight_Uid == thing) return product;
        throw std::runtime_error("the market doesn't sell " + thing);
    }
    static int Amount(const std::string& money) {
        return Currencies::GetCurrencyAmount(UIHelper::GetCurrencyIDByString(money));
    }
    int Count(const std::string& thing) {
        int count = 0;
        const Json state = play.State();
        for (const Json& object : state["objects"].Items()) count += object.GetString("name") == thing;
        for (const BundleItem& owed : BringSceneRewards::Instance().GetRewardsByTarget(RewardTargetType::Garden))
            if (owed.PrefabName == thing) count += owed.Num;
        return count;
    }
};

// All that home sells, until there is no room left on the board: each is paid once, and nothing is lost.
TEST_F(MarketPlay, SellsEachSlotForItsPrice) {
    std::set<std::string> paidWith;
    const auto buyAll = [&](TabType tab) {
        for (const auto& product : It().OnTab(tab)) {
            const std::string what = product->Weight_Uid + " for " + product->Price.name;
            const auto count = [&] { return product->kind ? Count(product->Weight_Uid) : Amount(product->Weight_Uid); };
            while (product->IsOnSale()) {
                const int left = product->Capacity, before = count(), purse = Amount(product->Price.name);
                EXPECT_TRUE(It().Buy(product, {})) << what;
                EXPECT_FALSE(It().Buy(product, {})) << what << ": a second tap buys nothing";
                play.Wait(product->IsForFilm() ? 5 : 0.5f);
                EXPECT_EQ(product->Capacity, left - 1) << what;
                EXPECT_EQ(count(), before + product->Amount) << what;
                if (product->Price && !product->IsForFilm())
                    EXPECT_EQ(Amount(product->Price.name), purse - product->Price.num) << what;
                paidWith.insert(product->Price.name);
                if (product->slot->IsPermanent) break;
            }
        }
    };
    const auto isFull = [] {
        return !BringSceneRewards::Instance().GetRewardsByTarget(RewardTargetType::Garden).empty();
    };
    for (int round = 0; round < 12 && !isFull(); ++round) {
        It().Refresh();
        for (const TabType tab : {TabType::Coins, TabType::Supplies, TabType::Building, TabType::Magic}) buyAll(tab);
    }
    EXPECT_TRUE(isFull());
    EXPECT_TRUE(paidWith.contains("") && paidWith.contains("ad") && paidWith.contains("Coins") &&
                paidWith.contains("Crystals"));
}

TEST_F(MarketPlay, KeepsWhatIsSoldUntilItIsFilledUp) {
    const auto isFull = [] { return Find("CH_Free")->Capacity == 1; };
    const auto take = [&] {
        play.Wait(1);
        EXPECT_TRUE(It().Buy(Find("CH_Free"), {}));
        EXPECT_FALSE(isFull());
    };
    take();
    play.Restart();
    EXPECT_FALSE(isFull());
    play.Kill();
    EXPECT_FALSE(isFull()) << "it was saved at once";
    play.MoveClock(6 * 3600 + 1); // noon has become evening
    EXPECT_TRUE(isFull());
    take();
    play.MoveClock(7 * 3600); // past midnight
    EXPECT_TRUE(isFull());

    take();
    const int gems = Amount("Gems");
    EXPECT_TRUE(It().ResetForGems());
    EXPECT_EQ(Amount("Gems"), gems - 99);
    EXPECT_TRUE(isFull());

    take();
    EXPECT_TRUE(It().MayResetForFilm());
    It().ResetForFilm();
    play.Wait(5);
    EXPECT_TRUE(isFull());
    EXPECT_FALSE(It().MayResetForFilm()) << "once in six hours";
}

TEST_F(MarketPlay, LockedPurchasesTakeNoGemsAndNoMoney) {
    *Game::NoPurchaseModeOn = true;
    play.Restart();
    EXPECT_FALSE(Game::CanMakePurchase());
    const int gems = Amount("Gems");
    EXPECT_FALSE(It().ResetForGems());
    Billing::TryMakePurchase(*PremiumCurrencyPackDefinition::GetPackBySaveID("Gems1"));
    play.Wait(5);
    EXPECT_EQ(Amount("Gems"), gems);
}

TEST_F(MarketPlay, SettingsStay) {
    UIManager::OpenUIPanel("UIPanel_Settings");
    play.Wait(1);
    for (const char* name : {"btn_Audio", "btn_Effect", "btn_TapConfirm", "btn_Haptic"})
        play.Tap(std::string("UIPanel_Settings/") + name);
    play.Type("UIPanel_Settings/input_Name", "Meadow");
    play.Restart();
    const Json settings = play.State()["settings"];
    EXPECT_EQ(settings.Write(), R"({"sound":false,"music":false,"secondTap":true,"vibration":true,"name":"Meadow"})");
}
} // namespace
