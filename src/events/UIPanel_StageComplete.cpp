/*
 * Celebrates reached steps and hands out their rewards. Open saves each reward and queues its data
 * in coming, and the popup request later joins whatever has gathered there into one panel.
 * InitPanel draws the rewards and the row of stars, and OnOpened grows the icons, calls give and
 * only then allows closing. The rewards thus depend on give, which looks them up by their saved
 * id.
 */
#include "events/UIPanel_StageComplete.h"
#include "definitions/BringSceneRewards.h"
#include "definitions/EconTypes.h"
#include "definitions/Rewards.h"
#include "events/FlyingPoints.h"
#include "foundation/Game.h"
#include "foundation/Terms.h"
#include "motion/ParticleManager.h"
#include "purchases/PackCard.h"
#include "purchases/Stage.h"
#include "ui/AudioManager.h"
#include "ui/GiveReward.h"
#include "ui/Popups.h"
#include "ui/UIManager.h"

namespace {
// Reached, and not shown yet: perhaps he has left the area meanwhile.
PerRun<std::vector<UIPanel_StageComplete::Data>> coming;
} // namespace

void UIPanel_StageComplete::Open(int step, int steps, const RewardItem& reward) {
    using Kept = BringSceneRewards::UIRewardManager;
    const int id = Kept::SaveReward({reward});
    if (id < 0) Rewards::Grant({reward}, EnumEconEarnType::STEP_REWARD);
    coming->push_back({.timesDoneSoFar = step, .timesToComplete = steps, .rewards = {reward}, .give = [id] {
                           Rewards::Grant(Kept::GetRewardByID(id), EnumEconEarnType::STEP_REWARD);
                       }});
    FlyingPoints::Await();
    Popups::Ask("events", [] {
        // Takes the whole queue at once. If steps 3 and 4 of 10 were reached before this runs, one
        // panel opens for both, and the second request finds the queue empty.
        const std::vector<Data> all = std::exchange(*coming, {});
        if (all.empty()) return false; // it came with another
        // The latest entry supplies the step numbers, so the panel says 4 of 10; its own reward is
        // cleared because the loop below adds it again with the others.
        Data data = all.back();
        data.rewards.clear();
        for (const Data& one : all) UIGlobal::AddTo(data.rewards, one.rewards.front());
        // Each entry keeps its own id, so the joined panel has to call them one by one.
        data.give = [all] {
            for (const Data& one : all) one.give();
        };
        return bool(UIManager::OpenUIPanel<UIPanel_StageComplete>(data, UILayer::Popup, ShowUIType::AddLast, false));
    });
}

void UIPanel_StageComplete::InitPanel() {
    constexpr float prize = 330, widest = 1300, star = 84;
    SetDeepVeil();
    if (ParticleManager::IsGrand(data.timesDoneSoFar) || data.timesDoneSoFar == data.timesToComplete)
        Container().Add<Rays>("rays", {{0, 110}, {1250, 1250}});
    // At least 1, as it is a divisor below.
    const float count = float(std::max<std::size_t>(1, data.rewards.size()));
    // One to three rewards get the full 330; five get 1300 / 5 = 260 and stand 338 apart.
    const float side = std::min(prize, widest / count), apart = side * 1.3f;
    const bool isHome = Game::InAHomeArea();
    Container().Add<Stage>(isHome ? "_mainBGIcon" : "_eventBGIcon",
                           {{0, 150}, {std::max(640.f, count * apart + 140), side + 100}},
                           isHome ? Scenery::Meadow : Scenery::Sea);
    for (const RewardItem& reward : data.rewards) {
        // The icons already stored serve as the index, so each has to be pushed before the next is
        // placed. Three rewards stand at -1, 0 and 1 times the distance.
        const float x = (float(bg_Icon.size()) - (count - 1) / 2) * apart;
        Thing& thing = Container().Add<Thing>("drawnObjectIcon", {{x, 150}, {side, side}},
                                              UIGlobal::GetGiftRewardShowPrefabName(reward));
        thing.Add<Label>("label_2", {{side * 0.42f, -side * 0.36f}, {300, 90}}, NumberOf(reward),
                         Skin::OverMap(Skin::Prize));
        bg_Icon.push_back(thing);
    }
    Container().Add<Ribbon>("label_0", {{0, -70}, {600, Ribbon::Height}}, Look::Sun,
                            Say("window.event.step.reward.title"));
    Container().Add<Label>("label_1", {{0, -180}, {900, 60}},
                           Say("window.event.step.reward.header", data.timesDoneSoFar, data.timesToComplete),
                           Skin::OverMap(Skin::Speech));
    // All steps as stars: those that are done shine.
    const float pitch = std::min(star + 10, std::min(widest, size.x - 120) / float(data.timesToComplete));
    for (int i = 0; i < data.timesToComplete; ++i) {
        // Centres the row: four stars stand at -1.5, -0.5, 0.5 and 1.5 times the pitch. The pitch
        // is 94 at most and shrinks when there are many steps.
        const float x = (float(i) - float(data.timesToComplete - 1) / 2) * pitch;
        // The step just reached is the last one that shines, and is drawn 1.3 times as large.
        const bool isDone = i < data.timesDoneSoFar, isThis = i + 1 == data.timesDoneSoFar;
        const float side = (isThis ? 1.3f : 1) * star;
        Container().Add<Sprite>("star", {{x, -275}, {side, side}}, isDone ? "icon_Level" : "starBar_Empty");
    }
    label_continue = Container().Add<Label>("label_continue", {{0, -420}, {900, 60}}, Say("screen.continue"),
                                            Skin::OverMap(Skin::Speech));
    // Hidden until closing is allowed, so that it doesn't invite a tap without effect.
    label_continue->Show(allowClose);
}
void UIPanel_StageComplete::OnOpened() {
    constexpr float showTime = 0.5f;
    AudioManager::Play(AudioPlayID::TaskComplete);
    Sequence& growing = Tweens::New(*this).Unscaled();
    for (const Ref<Widget>& icon : bg_Icon) {
        icon->GetObject().SetScale(0.1f);
        // Joined, so the icons grow together and not one after another.
        growing.Join(icon->GetObject(), showTime, ScaleTo({1, 1}), OutBack);
    }
    // Runs once the icons have grown; the rewards are given before closing becomes possible.
    growing.Call([this] {
        data.give();
        allowClose = true;
        label_continue->Show(true);
    });
}
void UIPanel_StageComplete::CloseBtnClickedEvent() {
    // Until give has been called, a request to close is ignored.
    if (allowClose) PopupUIBase::CloseBtnClickedEvent();
}
