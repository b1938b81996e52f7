/*
 * Brings the current message pack before the player and hands him what is in it. Until a pack has
 * been shown, the base class asks for a showing each second; once the popups grant a turn, it
 * opens as a panel, a toast or the start of an activity, and SetPackShow starts its time. From the
 * panel there are two ways on: money goes through PackSeller and comes back in Paid, everything
 * else goes through GiveInAppMessageReward. Both use SetPackCollect to mark the message as had.
 */
#include "liveops/messages/InAppMessageSystem.h"
#include "bridge/TarvoSdkListener.h"
#include "definitions/Conditions.h"
#include "definitions/EconTypes.h"
#include "definitions/Rewards.h"
#include "engine/ContentFiles.h"
#include "engine/Moments.h"
#include "engine/Studio.h"
#include "engine/Utf8.h"
#include "fog/balloons/UIPanel_Tip_AirBalloon.h"
#include "foundation/Convert.h"
#include "foundation/DevTools.h"
#include "foundation/Game.h"
#include "foundation/Terms.h"
#include "foundation/TimerSystem.h"
#include "hud/MainScreen.h"
#include "liveops/activities/Activity_CrossPromotion.h"
#include "liveops/activities/Activity_CycleGift.h"
#include "liveops/messages/UIPanel_InAppMessage.h"
#include "liveops/promotion/OtherGames.h"
#include "persistence/CommitTogether.h"
#include "purchases/LiveIcon.h"
#include "purchases/PackSeller.h"
#include "ui/AdManager.h"
#include "ui/GuideGate.h"
#include "ui/Popups.h"
#include "ui/Templates.h"
#include "ui/Toast.h"
#include "ui/UIManager.h"

namespace {
using Message = InAppMessagePackData;
using Type = InAppMessagePackType;
// Stands at the beginning of each SaveID made here, and PackSeller finds the owner of a purchase
// by it. With another value, purchases begun under the old one would no longer be taken for those
// of a message.
constexpr const char* Prefix = "iam_";
constexpr std::size_t LongestText = 170;

// Coins don't count: such a pack needs no Game::CanMakePurchase, and it asks for its turn under
// "messages" rather than "sales".
bool Costs(const Message& pack) {
    return pack.packType == Type::Pay || pack.packType == Type::Gems;
}
bool MayOffer(const Message& pack) {
    return Conditions::Hold({{"Area", pack.packArea}}) && (!Costs(pack) || Game::CanMakePurchase());
}
std::string TitleOf(const Message& pack) {
    return Utf8::Shorten(Say(pack.titleStr.empty() ? "window.offer.title" : pack.titleStr), 32);
}
// A message may name a picture that this version doesn't have.
std::string PictureOr(const std::string& name, const char* otherwise) {
    return Studio::Current()->Pictures().All().contains(name) ? name : otherwise;
}

// ---- What is paid with money comes back with the name of its pack, perhaps in a later run.

PremiumCurrencyPackDefinition ProductOf(const Message& pack) {
    PremiumCurrencyPackDefinition product;
    // The itemid names the product, not the message: "x1" gives iam_x1, and an empty one gives
    // iam_default. So the SaveID can't tell which message was bought; the turn carries that.
    product.SaveID = Prefix + (pack.itemid.empty() ? "default" : pack.itemid);
    product.OrvelID = std::to_string(ConvertExtensions::Int(pack.payID));
    product.TakeCost();
    product.BundleItems = pack.rewards;
    for (BundleItem& item : product.BundleItems) item.Target = pack.Area();
    return product;
}
// It is bought in the panel that shows it.
std::string ShownNow() {
    const auto panel = UIManager::TryGetUI<UIPanel_InAppMessage>();
    return panel ? panel->data.id : "";
}
void Close(const std::string& packID) {
    MainScreen::Refresh();
    const auto panel = UIManager::TryGetUI<UIPanel_InAppMessage>();
    // The panel may show another message by now; that one stays open.
    if (panel && panel->data.id == packID) UIManager::CloseUIPanel(*panel);
}
bool Paid(PaidPack& bought) {
    // When giving fails, the message isn't marked as had and its panel stays.
    if (!bought.Give()) return false;
    // Without a turn it isn't known which message this was: the contents are given, but nothing is
    // marked or closed.
    if (bought.turn.empty()) return true;
    InAppMessageSystem::Instance().SetPackCollect(bought.turn);
    Close(bought.turn);
    return true;
}

// ---- The panel

UIPanel_InAppMessage::Data PanelOf(const Message& pack) {
    auto& system = InAppMessageSystem::Instance();
    UIPanel_InAppMessage::Data data{.id = pack.id,
                                    .offer = {.title = TitleOf(pack),
                                              .text = Utf8::Shorten(Say(pack.bodyStr), LongestText),
                                              .hero = PictureOr(pack.ExtraParameter2, "NPC_A_Dialog")},
                                    .isForFilm = pack.packType == Type::AD,
                                    .shown = [&system, id = pack.id] { system.SetPackShow(id); }};
    // Before the first showing ShowEndDate isn't set, so the end is worked out from now: a
    // lifeTime of 86400 counts down from one day. Later openings take the kept end and so don't
    // prolong it.
    if (pack.lifeTime > 0)
        data.offer.time = {.end = pack.hasShow ? pack.End() : TimerService::UtcNow() + pack.lifeTime};
    // A pack for money gets a product and no takeFrom, since its contents are given in Paid.
    if (pack.packType == Type::Pay) {
        data.pack.product = ProductOf(pack);
        return data;
    }
    data.pack.rewards = pack.rewards;
    // Gems with a costNum of 20 become a price of 20 Crystals. With a costNum of 0 no price is
    // set, and the panel comes to its free button.
    if (pack.costNum > 0 && (pack.packType == Type::Gems || pack.packType == Type::Coins))
        data.pack.price = {pack.packType == Type::Gems ? "Crystals" : "Coins", pack.costNum};
    // The pack is copied, as the current one can end or be replaced while the panel is still open.
    // The price is copied too, so it has to be settled before this line.
    data.pack.takeFrom = [&system, pack, price = data.pack.price](const Rewards::From& from) {
        if (pack.packType != Type::AD) return system.GiveInAppMessageReward(pack, price, from);
        if (system.IsCollected(pack.id)) return;
        // The film is the price, so none is passed on. Whether the pack was collected meanwhile is
        // looked up again when the reward is given.
        AdManager::PlayAd(AdManager::ADTag::InAppMessage,
                          [&system, pack, from] { system.GiveInAppMessageReward(pack, {}, from); },
                          {.gives = [&system, pack] {
                              return system.IsCollected(pack.id) ? std::vector<RewardItem>() : pack.rewards;
                          }});
    };
    return data;
}

// ---- For testers

// One of those that stand in the content; or any, as the server would send it.
void Send(const std::string& message) {
    // A known id is replaced by the whole text of its message; anything else goes on as it was
    // typed.
    std::string text = message;
    for (const Json& one : ContentFiles::Read("shop/messages.json").Items())
        if (one.GetString("id") == message) text = one.Write();
    TarvoSdkListener::Receive("onInAppMessageDisplayed", text);
}
} // namespace

// The order counts: a second tap meets IsCollected before it is charged, and a charge that fails
// returns before anything is sent. The pack must be the caller's own copy and not the current one,
// because SetPackCollect empties that while pack.id is still read for Close.
void InAppMessageSystem::GiveInAppMessageReward(const Pack& pack, const PrefabItem& price, const Rewards::From& from) {
    const bool isHis = CommitTogether([&] {
        if (IsCollected(pack.id) || (price && !price.Charge(EnumEconSpendType::INAPP_MESSAGE))) return false;
        UIPanel_Tip_AirBalloon::Tell(Rewards::Send(pack.rewards, EnumEconEarnType::IAP, from, pack.Area()));
        SetPackCollect(pack.id);
        return true;
    });
    if (isHis) Close(pack.id);
}

// Another game, or gifts in a row, go on by themselves once their message was shown; only one of each at a time.
static bool BeginsSomething(Type type) {
    return type == Type::CrossPromotion || type == Type::CycleGift;
}
// False makes the base class drop the pack for good, whereas a false from MayShow only puts it
// off.
bool InAppMessageSystem::IsWanted(const Pack& pack) const {
    const auto isOver = [](const ActivityBase& activity) {
        return activity.InitState() == ActivityModuleState::Closed ||
               activity.InitState() == ActivityModuleState::Error;
    };
    const auto& game = Activity_CrossPromotion::Instance();
    const auto& gifts = Activity_CycleGift::Instance();
    // While the activity is on, only a message for the same game is let through.
    if (pack.packType == Type::CrossPromotion)
        return !isOver(game) && !game.HasPromotion() &&
               (!game.IsOn() || game.IsPromotionAppID(pack.crossPromotion_packageID));
    // A new row of gifts is refused as long as the next gift of the present one can be bought, so
    // it can't replace a row that is still going.
    return pack.packType != Type::CycleGift || (!isOver(gifts) && !gifts.CanBuy(gifts.Gifts().currentIndex));
}
static bool MayShow(const Message& pack) {
    if (pack.packType == Type::CrossPromotion) return UIPanel_CrossPromotion::IsReady(pack.crossPromotion_packageID);
    return MayOffer(pack) && (pack.packType != Type::CycleGift || Activity_CycleGift::Instance().IsOn());
}
// Needs a current pack, which the base class has checked before it calls. It calls each second,
// and isAsked keeps that from piling up requests for the same showing.
void InAppMessageSystem::TryShowPackUIAuto() {
    const Pack& pack = *CurrentPackData();
    if (isAsked || GuideGate::IsTutoring() || !MayShow(pack)) return;
    isAsked = true;
    Popups::Ask(Costs(pack) ? "sales" : "messages", [this, id = pack.id] {
        // Cleared before the attempt, so that after a false the next second can ask again.
        isAsked = false;
        return ShowWhenAsked(id);
    });
}
// The player may be elsewhere by now; then it is asked for again.
bool InAppMessageSystem::ShowWhenAsked(const std::string& packID) {
    const auto& pack = CurrentPackData();
    if (!pack || pack->id != packID || pack->hasShow || !MayShow(*pack)) return false;
    // Kept apart because pack refers to the current one, which SetPackShow can empty or replace
    // with the next.
    const Type type = pack->packType;
    if (!BeginsSomething(type)) {
        const bool came = ShowInAppMessage();
        if (type == Type::UI) SetPackShow(packID); // no panel says so
        return came;
    }
    // Comes before the panel opens: through OnFirstShown it hands the message's data to the
    // activity, and the gift panel reads its contents from there.
    SetPackShow(packID); // from now on
    return bool(UIManager::OpenUIPanel(type == Type::CycleGift ? "UIPanel_GiftsInARow" : "UIPanel_CrossPromotion"));
}
bool InAppMessageSystem::ShowInAppMessage() {
    const auto& pack = CurrentPackData();
    if (!pack) return false;
    if (pack->packType != Type::UI)
        return bool(UIManager::OpenUIPanel<UIPanel_InAppMessage>(PanelOf(*pack), UILayer::Popup));
    Toast::ShowTip(Utf8::Shorten(Say(pack->bodyStr.empty() ? pack->titleStr : pack->bodyStr), LongestText));
    return true;
}
// The icon's title and end read the current pack without looking whether there is one; they rely
// on this having been true.
bool InAppMessageSystem::CanShowMainPanelCountDown() const {
    const auto& pack = CurrentPackData();
    return !GuideGate::IsTutoring() && pack && pack->hasShow && pack->packType != Type::CrossPromotion &&
           MayOffer(*pack);
}

void InAppMessageSystem::OnFirstShown(const Pack& pack) {
    if (pack.packType == Type::CrossPromotion)
        Activity_CrossPromotion::Instance().SaveNewPromotion(pack.crossPromotion_packageID);
    if (pack.packType == Type::CycleGift)
        Activity_CycleGift::Instance().SaveNewCycleGiftPack(pack.cycleGift_RemoteConfig,
                                                            pack.cycleGift_RemoteConfigKey);
    if (BeginsSomething(pack.packType)) SetPackCollect(pack.id); // else it would begin again with the same message
    MainScreen::Refresh();
}

void InAppMessageSystem::Install() {
    Templates::Add<UIPanel_InAppMessage>();
    Moments::Enter("load", "player data", [] { Instance().InitSystem(); });
    const auto picture = [] {
        const auto& pack = Instance().CurrentPackData();
        return PictureOr(pack ? pack->ExtraParameter1 : "", "WorkersOffer");
    };
    MainScreen::AddIcon({.name = "inAppMessage_PackIcon",
                         .called = [] { return TitleOf(*Instance().CurrentPackData()); },
                         .rank = MainScreen::Sales + 60,
                         .area = MainScreen::Everywhere,
                         .open = [] { return Instance().CanShowMainPanelCountDown(); },
                         .ends = [] { return std::optional(Instance().CurrentPackData()->End()); },
                         .tap = [] { Instance().ShowInAppMessage(); },
                         .make = LiveIcon::Maker(picture, Scenery::Blossom)});
    // The turn notes the id of the message in the panel, and Paid gets it back with the purchase
    // to know what to mark.
    PackSeller::Add("message",
                    {.owns = PackSeller::Begins(Prefix), .paid = Paid, .turn = [](auto&) { return ShownNow(); }});
    DevTools::AddCommand("message", "comes from the server: its id in shop/messages.json, or all of its text", Send);
    DevTools::AddState("message", [] {
        const auto& pack = Instance().CurrentPackData();
        return pack ? pack->Write() : Json();
    });
}
