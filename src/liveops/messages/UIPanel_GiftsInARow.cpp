#include "liveops/messages/UIPanel_GiftsInARow.h"
#include "definitions/EconTypes.h"
#include "definitions/Rewards.h"
#include "foundation/Terms.h"
#include "foundation/TimerSystem.h"
#include "hud/MainScreen.h"
#include "liveops/activities/Activity_CycleGift.h"
#include "persistence/Commit.h"
#include "persistence/Prefs.h"
#include "purchases/LiveIcon.h"
#include "ui/AdManager.h"
#include "ui/UIManager.h"

namespace {
constexpr std::string_view Prefix = "iam_gift_";
constexpr const char* Picture = "icon_CycleGift";

Activity_CycleGift& Gifts() {
    return Activity_CycleGift::Instance();
}
bool IsOpen() {
    return Gifts().CanBuy(Gifts().Gifts().currentIndex);
}
void ShowNext() {
    MainScreen::Refresh();
    const Ref<PopupUIBase> panel = UIManager::GetUIByPrefabName("UIPanel_GiftsInARow");
    if (panel) IsOpen() ? panel->Refresh() : UIManager::CloseUIPanel(*panel);
}
void Give(int index, const PrefabItem& price) {
    if (!Gifts().CanBuy(index)) return;
    {
        const auto together = PlayerDataPrefs::Instance().HoldSaving();
        if (price && !price.Charge(EnumEconSpendType::INAPP_MESSAGE)) return;
        if (!Gifts().ClaimReward(index)) return;
        Rewards::Grant(Gifts().Gifts().GiftPacks[std::size_t(index)].rewards, EnumEconEarnType::CycleGift, {},
                       RewardTargetType::Garden);
    }
    Commit();
    ShowNext();
}

Pack PackOf(const CyclePack& gift, int index) {
    const int next = Gifts().Gifts().currentIndex;
    const bool isFilm = gift.type == "ad";
    Pack pack{.rewards = gift.rewards,
              .state = index < next   ? Pack::State::Taken
                       : index > next ? Pack::State::Locked
                                      : Pack::State::Ready};
    if (gift.type == "pay") {
        pack.product.SaveID = std::string(Prefix) + std::to_string(index);
        pack.product.OrvelID = std::to_string(gift.payID);
        pack.product.BundleItems = gift.rewards;
        return pack;
    }
    if (gift.type == "gems" || gift.type == "coins")
        pack.price = {gift.type == "gems" ? "Crystals" : "Coins", std::max(1, gift.cost)};
    if (pack.price && pack.state == Pack::State::Locked) {
        pack.button = Inline({pack.price.name, pack.price.num}); // grey until then
        pack.price = {};
        return pack;
    }
    if (isFilm) pack.buttonLook = Look::Sky;
    if (!pack.price)
        pack.button = (isFilm ? "<sprite name=icon_AD>" : "") + ScriptLocalization::Get("common.button.free");
    pack.take = [index, isFilm, price = pack.price] {
        if (!isFilm)
            Give(index, price);
        else if (Gifts().CanBuy(index))
            AdManager::PlayAd(AdManager::ADTag::CycleGift, [index] { Give(index, {}); });
    };
    return pack;
}
UIPanel_GiftsInARow::Data Now() {
    UIPanel_GiftsInARow::Data data{.offer = {.title = ScriptLocalization::Get(Gifts().Title()),
                                             .text = ScriptLocalization::Get("shop.cyclegift.desc"),
                                             .hero = Picture,
                                             .isAloft = true,
                                             .scenery = Scenery::Night,
                                             .time = {.end = Gifts().EndDate(), .clock = TimerSystem::ServerUtcNow}}};
    for (const CyclePack& gift : Gifts().Gifts().GiftPacks) data.packs.push_back(PackOf(gift, int(data.packs.size())));
    return data;
}
} // namespace

bool UIPanel_GiftsInARow::IsFor(const std::string& saveID) {
    return saveID.starts_with(Prefix);
}
void UIPanel_GiftsInARow::Paid(const std::string& saveID) {
    if (const auto index = Text::ToWhole<int>(saveID.substr(Prefix.size()))) Gifts().ClaimReward(*index);
    ShowNext();
}

void UIPanel_GiftsInARow::InitPanel() {
    room = AddOffer(data.offer, Wide);
}
void UIPanel_GiftsInARow::OnRefresh() {
    ShowPacks(room, data.packs);
}
void UIPanel_GiftsInARow::Install() {
    UIManager::Add<UIPanel_GiftsInARow>(Now);
    MainScreen::AddIcon({.name = "GiftsInARow",
                         .rank = MainScreen::Sales + 65,
                         .open = IsOpen,
                         .ends = [] { return std::optional(Gifts().EndDate()); },
                         .clock = TimerSystem::ServerUtcNow,
                         .tap = "UIPanel_GiftsInARow",
                         .make = LiveIcon::Maker(Picture, Scenery::Night)});
}
