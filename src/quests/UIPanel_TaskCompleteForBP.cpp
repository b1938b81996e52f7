/*
 * Plays the popup for a finished task of the pass: a neighbour runs in beside the card, waits for
 * a tap and runs out again. allowClose carries the state: it is set once he has arrived, and the
 * tap that closes takes it back.
 */
#include "quests/UIPanel_TaskCompleteForBP.h"
#include "foundation/Terms.h"
#include "objects/NPCObject.h"
#include "quests/QuestFinder.h"
#include "ui/AudioManager.h"

namespace {
constexpr float Outside = 1300, Side = 620;

// How far from the middle the neighbour stands: beside the card, and on a narrow screen half behind its edge.
float AsideOn(float screenWidth) {
    // On a width of 1250 he stands 377 from the middle; from 1746 on it stays at 625.
    return std::min(625.f, screenWidth / 2 - Side * 0.4f);
}
} // namespace

void UIPanel_TaskCompleteForBP::InitPanel() {
    SetTweenTime(UITweenSpeed::OtherTip);
    SetDeepVeil();
    if (neighbour.empty()) // he stays in another language, too
        neighbour = NPCObject::SkinOf(NPCObject::GetNpcRandomList() + "_Dialog");
    taskItem = Container().Add<TaskDoneCard>("taskItem", TaskDoneCard::Place(size.x), data);
    // Built anew while a tap is waited for, he stands in his place at once, as OnOpened's run is
    // over by then.
    const float at = allowClose ? AsideOn(size.x) : Outside;
    leftWorker = Container().Add<Sprite>("leftWorker", {{-at, 25}, {Side, Side}}, neighbour);
    label_continue = Container().Add<Label>("label_continue", {{0, -500}, {900, 44}}, Say("screen.continue"),
                                            Skin::OverMap(Skin::Body));
    label_continue->Show(allowClose);
}
void UIPanel_TaskCompleteForBP::Run(float to, float seconds) {
    Object& object = leftWorker->GetObject();
    // One run at a time: an older one would pull him to another place.
    Tweens::Instance().KillOf(object);
    Tweens::New(object).Unscaled().Append(object, seconds, MoveTo({to, object.Local().position.y}));
}
void UIPanel_TaskCompleteForBP::OnOpened() {
    AudioManager::Play(AudioPlayID::TaskComplete);
    Run(-AsideOn(size.x), TaskDoneCard::ShowTime);
    Tweens::New(*this).Unscaled().Wait(TaskDoneCard::ShowTime).Call([this] {
        allowClose = true;
        label_continue->Show(true);
    });
    UIManager::AddActionAfterUI([] { QuestFinder::PointAtButton("btn_BattlePass"); });
}
void UIPanel_TaskCompleteForBP::CloseBtnClickedEvent() {
    // Ignores taps before he has arrived, and a second one while he leaves. The delayed call
    // therefore goes straight to the base class, as this method would turn it away.
    if (!std::exchange(allowClose, false)) return;
    label_continue->Show(false);
    Run(-Outside, TaskDoneCard::HideTime);
    Tweens::New(*this).Unscaled().Wait(TaskDoneCard::HideTime).Call([this] { PopupUIBase::CloseBtnClickedEvent(); });
}
