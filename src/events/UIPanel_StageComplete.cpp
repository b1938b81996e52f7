#include "events/UIPanel_StageComplete.h"
#include "definitions/BringSceneRewards.h"
#include "definitions/EconTypes.h"
#include "definitions/Rewards.h"
#include "foundation/Terms.h"
#include "purchases/PackCard.h"
#include "ui/AudioManager.h"
#include "ui/Popups.h"
#include "ui/UIManager.h"

void UIPanel_StageComplete::Open(int step, int steps, const RewardItem& reward) {
    using Kept = BringSceneRewards::UIRewardManager;
    const int id = Kept::SaveReward({reward});
    if (id < 0) Rewards::Grant({reward}, EnumEconEarnType::STEP_REWARD);
    Data data{.timesDoneSoFar = step, .timesToComplete = steps, .reward = reward, .give = [id] {
                  Rewards::Grant(Kept::GetRewardByID(id), EnumEconEarnType::STEP_REWARD);
              }};
    Popups::Ask("events", [data = std::move(data)] {
        return UIManager::OpenUIPanel<UIPanel_StageComplete>(data, UILayer::Popup, ShowUIType::AddLast, false);
    });
}

void UIPanel_StageComplete::InitPanel() {
    constexpr float prize = 330, widest = 1300, star = 84;
    SetDeepVeil();
    Container().Add<Rays>("rays", {{0, 110}, {1250, 1250}});
    Thing& thing = Container().Add<Thing>("drawnObjectIcon", {{0, 150}, {prize, prize}}, data.reward.PrefabName);
    bg_Icon = thing;
    Container().Add<Ribbon>("label_0", {{0, -70}, {600, Ribbon::Height}}, Look::Sun,
                            ScriptLocalization::Get("window.event.step.reward.title"));
    thing.Add<Label>("label_2", {{prize * 0.42f, -prize * 0.36f}, {300, 90}}, NumberOf(data.reward),
                     Skin::OverMap(Skin::Prize));
    Container().Add<Label>(
        "label_1", {{0, -180}, {900, 60}},
        ScriptLocalization::Get("window.event.step.reward.header", data.timesDoneSoFar, data.timesToComplete),
        Skin::OverMap(Skin::Speech));
    // All steps as stars: those that are done shine.
    const float pitch = std::min(star + 10, std::min(widest, size.x - 120) / float(data.timesToComplete));
    for (int i = 0; i < data.timesToComplete; ++i) {
        const float x = (float(i) - float(data.timesToComplete - 1) / 2) * pitch;
        const bool isDone = i < data.timesDoneSoFar, isThis = i + 1 == data.timesDoneSoFar;
        const float side = (isThis ? 1.3f : 1) * star;
        Container().Add<Sprite>("star", {{x, -275}, {side, side}}, isDone ? "icon_Level" : "starBar_Empty");
    }
    label_continue = Container().Add<Label>("label_continue", {{0, -420}, {900, 60}},
                                            ScriptLocalization::Get("screen.continue"), Skin::OverMap(Skin::Speech));
    label_continue->Show(allowClose);
}
void UIPanel_StageComplete::OnOpened() {
    constexpr float showTime = 0.5f;
    AudioManager::Play(AudioPlayID::TaskComplete);
    bg_Icon->GetObject().SetScale(0.1f);
    Tweens::New(*this).Unscaled().Append(bg_Icon->GetObject(), showTime, ScaleTo({1, 1}), OutBack).Call([this] {
        data.give();
        allowClose = true;
        label_continue->Show(true);
    });
}
void UIPanel_StageComplete::CloseBtnClickedEvent() {
    if (allowClose) PopupUIBase::CloseBtnClickedEvent();
}
