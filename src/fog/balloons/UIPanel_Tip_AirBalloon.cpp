/*
 * Puts rewards into the balloons' care and presents them in a panel. Open has Rewards owe each
 * item, then Tell gathers them in the static lists and has Show open the panel, at once or through
 * Popups. The lists outlive a single call, so several gifts can share one panel, and they are
 * emptied when it is removed.
 */
#include "fog/balloons/UIPanel_Tip_AirBalloon.h"
#include "definitions/Currencies.h"
#include "fog/balloons/AirBalloonManager.h"
#include "foundation/NumberText.h"
#include "foundation/Terms.h"
#include "ui/GiveReward.h"
#include "ui/Parts.h"
#include "ui/Popups.h"
#include "ui/UIManager.h"

void UIPanel_Tip_AirBalloon::Open(const std::vector<RewardItem>& items, const Rewards::From& from,
                                  const std::vector<RewardItem>& arrived) {
    Rewards::Granted sent{.arrived = arrived};
    for (const RewardItem& item : items) {
        // The area is filled in here because a reward without a target would be taken in by the
        // garden's balloon, and Unpack would never match it.
        const RewardItem owed{item.PrefabName, item.Num, item.Target.value_or(Rewards::CurrentArea())};
        if (Rewards::Owe(owed, from)) sent.owed.push_back(owed);
    }
    Tell(sent);
}
void UIPanel_Tip_AirBalloon::Tell(const Rewards::Granted& sent, bool isAwaited) {
    if (sent.owed.empty()) return;
    for (const auto* list : {&sent.owed, &sent.arrived})
        for (const RewardItem& item : *list) UIGlobal::AddTo(*prizes, item);
    if (isAwaited)
        Show();
    else // also if a call for others waits: after many greetings that takes a minute
        Popups::Ask("things brought", Show);
}
void UIPanel_Tip_AirBalloon::Unpack(const std::string& thing) {
    // The count drops inside the test, and only after name and area have matched: 3 becomes 2 and
    // stays, 1 becomes 0 and is erased.
    std::erase_if(*prizes, [&](RewardItem& prize) {
        return prize.PrefabName == thing && prize.Target == Rewards::CurrentArea() && --prize.Num < 1;
    });
    if (prizes->empty()) Forget();
}
bool UIPanel_Tip_AirBalloon::Show() {
    // What came while others were presented has left with them.
    const bool isAnyLeft = !prizes->empty() && AirBalloonManager::AnyWaits();
    if (isAnyLeft && UIManager::OpenUIPanel<UIPanel_Tip_AirBalloon>({}, UILayer::PopupNear)) return true;
    // Emptying the list matters for the balloons too: while it holds something, they wait up to 4
    // seconds longer before they leave.
    Forget();
    return false;
}
void UIPanel_Tip_AirBalloon::InitPanel() {
    SetDeepVeil();
    Container().Add<Rays>("rays", {1150, 1150});
    Container().Add<Ribbon>("_title", {{0, 390}, {560, Ribbon::Height}}, Look::Sun, Say("Script/RV_ChestRoom_Claimed"));
    if (!about->empty())
        Container().Add<Label>("label_about", {{0, 300}, {1200, 60}}, Say(*about), Skin::OverMap(Skin::Speech));
    std::vector<Goods> cards;
    for (const RewardItem& prize : *prizes) {
        // Money shows its bare amount, other things get an x before it, as in x3.
        const bool isMoney = UIHelper::GetCurrencyIDByString(prize.PrefabName) != CurrencyID::NONE;
        cards.push_back({.name = (isMoney ? "" : "x") + NumberText::Whole(prize.Num),
                         .picture = UIGlobal::GetGiftRewardShowPrefabName(prize)});
    }
    const float height = cards.size() > 12 ? 300 : 220; // up to the balloons
    const Rect room = Area().AtBottom(height).Moved(0, 172).Inside(60, 0);
    Panel& shown = Container().Add<Panel>("shown", room);
    shown.ghost = true; // a tap anywhere goes on
    if (!cards.empty()) shown.Add<GoodsRow>("prizes", shown.Area(), std::move(cards));
    label_continue = Container().Add<Label>("label_continue", {{0, -430}, {1200, 60}}, Say("screen.continue"),
                                            Skin::OverMap(Skin::Speech));
    label_continue->Show(allowClose);
}
void UIPanel_Tip_AirBalloon::OnOpened() {
    constexpr float lock = 1.1f, grows = 1;
    AirBalloonManager::ShowInRow();
    Object& title = *Container().GetObject().Find("_title");
    title.SetScale(0.01f);
    Tweens::New(title).Unscaled().Append(title, grows, ScaleTo({1, 1}), OutQuad);
    // Until this has run, CloseBtnClickedEvent ignores taps, so that a hasty one can't close the
    // panel before the title has grown, which takes 1 second of the 1.1.
    Tweens::New(*this).Unscaled().Wait(lock).Call([this] {
        allowClose = true;
        label_continue->Show(true);
    });
}
void UIPanel_Tip_AirBalloon::CloseBtnClickedEvent() {
    if (allowClose) PopupUIBase::CloseBtnClickedEvent();
}
