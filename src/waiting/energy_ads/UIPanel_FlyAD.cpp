/*
 * Shows what a balloon carries as an offer, pays all of it for one film, and moves the balloon's
 * icon across the screen. A tap on the icon opens the panel; its button runs Watch(), which hands
 * AdManager a callback that sends the rewards, tells FlyADSystem and closes the panel.
 * data.balloon is read only when the button is pressed, so it has to be set by then.
 */
#include "waiting/energy_ads/UIPanel_FlyAD.h"
#include "board/DrawnObject.h"
#include "bridge/QZAnalyticsHelper.h"
#include "definitions/EconTypes.h"
#include "energy_ads/FlyADSystem.h"
#include "engine/Time.h"
#include "foundation/Game.h"
#include "foundation/Terms.h"
#include "ui/AdManager.h"
#include "ui/GiveReward.h"
#include "ui/Toast.h"

namespace {
constexpr const char *Balloon = "FlyAD_Root", *PanelName = "UIPanel_FlyAD";
// A flight goes from -2560 to 2560: 5120 units at 30 a second, about 171 seconds if nothing holds
// it up.
constexpr float Outside = 2560, Speed = 30; // units, also in a second
} // namespace

void UIPanel_FlyAD::InitPanel() {
    const Rect room = AddOffer(
        {.title = Say("Script/RV_Float_Title"), .text = Say("Script/RV_Float_Body"), .hero = Balloon, .isAloft = true});
    const std::vector<RewardItem>& gifts = FlyADSystem::GetRewardItems();
    std::size_t next = 0;
    for (const Rect& place : ItemPlaces(LeaveFoot(room), gifts.size())) {
        // Raised here already, so the first card is "item_1". The index isn't checked:
        // ItemPlaces() must not return more places than there are gifts.
        const RewardItem& gift = gifts[next++];
        Container()
            .Add<PackCard>("item_" + std::to_string(next), place)
            .Set({.name = gift.Num > 1 ? "x" + std::to_string(gift.Num) : "",
                  .picture = UIGlobal::GetGiftRewardShowPrefabName(gift)});
    }
    AddButton<PushButton>("btn_WatchAD", Look::Sky, "<sprite name=icon_AD>" + Say("common.button.ad")).onClick =
        [this] { Watch(); };
}
void UIPanel_FlyAD::Watch() {
    using Tag = AdManager::ADTag;
    const std::vector<RewardItem> gifts = FlyADSystem::GetRewardItems();
    if (gifts.empty()) return;
    QZAnalyticsHelper::AdjustEventTrack("b_ad_clicked", {{"label", "reward"}});
    const bool isIsland = Game::InAnEventArea();
    const Tag tag = isIsland ? Tag::FlyAD_Event : Game::InHomeCampArea() ? Tag::FlyAD_Garden : Tag::FlyAD_Level;
    // Holds copies and not the panel itself. The gifts, the area and the balloon are those of the
    // moment of the press, whatever changes during the film.
    const auto seen = [gifts, isIsland, balloon = data.balloon] {
        Rewards::Send(gifts, EnumEconEarnType::AD, {}, isIsland ? RewardTargetType::Level : RewardTargetType::Garden);
        Toast::ShowScreenTipFlyTip(Say("Script/RV_Progess"));
        FlyADSystem::Seen(balloon);
        UIManager::CloseUIPanel(PanelName);
    };
    AdManager::PlayAd(tag, seen, {.gives = [gifts] { return gifts; }});
}

void Icon_FlyAD::Awake() {
    Add<Sprite>("root", size, Balloon);
    onClick = [] { UIManager::OpenUIPanel(PanelName, UILayer::Popup, ShowUIType::AddFirst); };
    Show(false);
}
void Icon_FlyAD::StartFly(float height) {
    // A start during a flight changes nothing; the icon keeps its place and height.
    if (std::exchange(isFlying, true)) return;
    GetObject().SetPosition({-Outside, height});
    Show(true);
}
void Icon_FlyAD::EndFly() {
    isFlying = false;
    Show(false);
}
void Icon_FlyAD::Update() {
    // An open panel halts the flight but doesn't end it. The check of the area below waits as
    // well.
    if (!isFlying || UIManager::HasUI()) return;
    Vec3 at = GetObject().Local().position;
    at.x += Speed * Time::Delta();
    GetObject().SetPosition(at);
    if (at.x > Outside || !(Game::InHomeCampArea() || Game::InAnEventArea())) EndFly();
}
