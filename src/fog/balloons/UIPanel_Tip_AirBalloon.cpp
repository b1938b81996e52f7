#include "fog/balloons/UIPanel_Tip_AirBalloon.h"
#include "fog/balloons/AirBalloonManager.h"
#include "foundation/Terms.h"
#include "ui/Popups.h"

void UIPanel_Tip_AirBalloon::Open(const std::vector<RewardItem>& items, const Rewards::From& from) {
    bool any = false;
    for (const RewardItem& item : items)
        any = Rewards::Owe({item.PrefabName, item.Num, item.Target.value_or(Rewards::CurrentArea())}, from) || any;
    if (any && !Popups::Waits("things brought"))
        Popups::Ask("things brought", [] {
            return AirBalloonManager::AnyWaits() &&
                   UIManager::OpenUIPanel<UIPanel_Tip_AirBalloon>({}, UILayer::PopupNear);
        });
}
void UIPanel_Tip_AirBalloon::InitPanel() {
    SetDeepVeil();
    Container().Add<Rays>("rays", {1150, 1150});
    Container().Add<Ribbon>("_title", {{0, 330}, {560, Ribbon::Height}}, Look::Sun,
                            ScriptLocalization::Get("Script/RV_ChestRoom_Claimed"));
    label_continue = Container().Add<Label>("label_continue", {{0, -400}, {1200, 60}},
                                            ScriptLocalization::Get("screen.continue"), Skin::OverMap(Skin::Speech));
    label_continue->Show(allowClose);
}
void UIPanel_Tip_AirBalloon::OnOpened() {
    constexpr float lock = 1.1f;
    AirBalloonManager::ShowInRow();
    Tweens::New(*this).Unscaled().Wait(lock).Call([this] {
        allowClose = true;
        label_continue->Show(true);
    });
}
void UIPanel_Tip_AirBalloon::CloseBtnClickedEvent() {
    if (allowClose) PopupUIBase::CloseBtnClickedEvent();
}
