/*
 * Celebrates a new level on a page of its own and pays out what the level brings. Celebrate stores
 * the rewards under an ID and hands it to Open, which gathers the news in one waiting record until
 * the popup's turn comes. The page is then built from that record, the workers run in, and Give
 * pays the stored rewards. Only after that can the player close it. While IsHurried is set,
 * rewards are granted directly and no page opens.
 */
#include "hud/UIPanel_LevelUP.h"
#include "definitions/BringSceneRewards.h"
#include "definitions/EconTypes.h"
#include "definitions/LvDefinition.h"
#include "definitions/MatchObjectDefinition.h"
#include "definitions/Rewards.h"
#include "engine/Moments.h"
#include "foundation/DevTools.h"
#include "foundation/Game.h"
#include "foundation/Terms.h"
#include "motion/EffectManager.h"
#include "persistence/Player.h"
#include "ui/AudioManager.h"
#include "ui/GiveReward.h"
#include "ui/Popups.h"
#include "ui/UIManager.h"

namespace {
using Kept = BringSceneRewards::UIRewardManager;
constexpr float showTime = 0.8f, hideTime = 0.3f;
constexpr float Outside = 1300, WorkerSize = 430;

// A rewardID below 0 means that no stored rewards wait here. The record is emptied when the page
// takes it.
PerRun<UIPanel_LevelUP::Data> coming; // what waits for its turn

void ReachLevel(int wanted) {
    if (!Game::InAHomeArea()) throw std::invalid_argument("experience is gained at home only");
    const PerRun<bool>& IsHurried = UIPanel_LevelUP::IsHurried;
    QZUserModel::Player& player = QZUserModel::Player::Instance();
    *IsHurried = true;
    // Each round gives just what the next level still needs: with 30 of 100 it gives 70. A need of
    // 0 or less ends the loop, or it would turn forever where no further level can be reached.
    for (int need = 1; player.curentLevel < wanted && need > 0;)
        player.UpdateExprience(need = player.RequireNextExprience() - player.curentExperience);
    *IsHurried = false;
    if (player.curentLevel != wanted)
        throw std::invalid_argument("the player stays at level " + std::to_string(player.curentLevel));
}
} // namespace

void UIPanel_LevelUP::Celebrate(int level, std::vector<RewardItem> rewards, bool isOfZoo) {
    std::erase_if(rewards, [](const RewardItem& reward) { return reward.Num < 1; });
    // A negative ID, from the hurry or from SaveReward, means that nothing was stored for the page
    // to pay later, so the rewards are granted here.
    const int id = *IsHurried ? -1 : Kept::SaveReward(rewards);
    if (id < 0) Rewards::Grant(rewards, EnumEconEarnType::LEVEL_UPDATE);
    if (!*IsHurried) Open(level, id, isOfZoo);
}

void UIPanel_LevelUP::Open(int level, int rewardID, bool isOfZoo) {
    // If level 5 still waits when level 6 comes, the rewards of both are put together and stored
    // under a new ID, and the page tells of level 6 only.
    if (coming->rewardID >= 0) {
        std::vector<RewardItem> rewards = Kept::GetRewardByID(coming->rewardID);
        for (const RewardItem& more : Kept::GetRewardByID(rewardID)) UIGlobal::AddTo(rewards, more);
        rewardID = Kept::SaveReward(rewards);
    }
    *coming = {.level = level, .rewardID = rewardID, .isOfZoo = isOfZoo};
    // The request that already stands reads the record when its turn comes, and so shows the
    // newest level.
    if (Popups::Waits("new level")) return;
    Popups::Ask("new level", [] {
        // Emptied only now, so that whatever came during the wait is on the page. The dishes too
        // are fetched as late as this, and a level of the zoo leaves them for the player's own
        // next page.
        Data now = std::exchange(*coming, {});
        if (!now.isOfZoo) now.dishes = TakeNewDishes();
        return UIManager::OpenUIPanel<UIPanel_LevelUP>(std::move(now), UILayer::Popup, ShowUIType::AddFirst, false);
    });
}

float UIPanel_LevelUP::Aside() const {
    // Keeps the workers on narrow screens: at a width of 1400 they stand 700 - 180.6 = 519.4 from
    // the middle, at 1920 the limit of 610 holds.
    return std::min(610.f, size.x / 2 - WorkerSize * 0.42f);
}
void UIPanel_LevelUP::InitPanel() {
    SetDeepVeil();
    label_Rewards.clear();
    const float up = data.dishes.empty() ? 0 : 100; // to make room
    GoalBG = Container().Add<Rays>("GoalBG", {{0, 90 + up}, {1250, 1250}});
    const auto worker = [this](const char* name, const char* picture, float side) -> Widget& {
        // Once allowClose is set the entrance is over, and a page built then puts the workers
        // straight into their places.
        const Vec2 at{side * (allowClose ? Aside() : Outside), -20};
        return Container().Add<Sprite>(name, {at, {WorkerSize, WorkerSize}}, picture);
    };
    leftWorker = worker("leftWorker", "NPC_Chuck_Normal", -1);
    rightWorker = worker("rightWorker", "NPC_Buck_Normal", 1);
    BGContainer = Container().Add<Widget>("BGContainer", size);
    Widget& star = BGContainer->Add<Sprite>("sprite_icon", {{0, 150 + up}, {400, 400}},
                                            data.isOfZoo ? "icon_ZooLevel" : "icon_Level");
    star.Add<Label>("number", star.Area().Moved(0, -4), std::to_string(data.level),
                    Skin::Light(150, data.isOfZoo ? Look::Leaf : Look::Sun));
    BGContainer->Add<Ribbon>("label_Level", {{0, -70 + up}, {560, Ribbon::Height}}, Look::Coral,
                             Say("common.message.level", data.level));
    AddRewards(-215 + up);
    if (!data.dishes.empty()) AddDishes();
    label_continue = Container().Add<Label>("label_continue", {{0, up > 0 ? -476.f : -400.f}, {900, 60}},
                                            Say("screen.continue"), Skin::OverMap(Skin::Speech));
    label_continue->Show(allowClose);
}
void UIPanel_LevelUP::AddRewards(float height) {
    const std::vector<RewardItem> rewards = Kept::Show(data.rewardID);
    constexpr float width = 190;
    for (std::size_t i = 0; i < rewards.size(); ++i) {
        // Centred around 0: three rewards stand at -190, 0 and 190.
        const float x = (float(i) - float(rewards.size() - 1) / 2) * width;
        Thing& thing =
            BGContainer->Add<Thing>("label_Reward" + std::to_string(i + 1), {{x, height}, {150, 160}},
                                    UIGlobal::GetGiftRewardShowPrefabName(rewards[i]), std::to_string(rewards[i].Num));
        thing.count.style = Skin::OverMap(Skin::Heading);
        // In the order of the rewards, as Give finds the starting point of each by its index.
        label_Rewards.push_back(thing);
    }
}
void UIPanel_LevelUP::AddDishes() {
    constexpr float height = 176, name = 52;
    // Dishes share the screen's width when 360 for each is too much. The division needs at least
    // one dish, which InitPanel checks.
    const float width = std::min(360.f, (size.x - 2 * Skin::Edge) / float(data.dishes.size()));
    dishes = Container().Add<Widget>("dishes", size);
    dishes->Add<Label>("label_Dishes", {{0, -242}, {1000, 50}}, Say("screen.orders.new"), Skin::OverMap(Skin::Speech));
    const float first = -float(data.dishes.size() - 1) / 2 * width;
    for (std::size_t i = 0; i < data.dishes.size(); ++i) {
        Panel& entry = dishes->Add<Panel>("dish" + std::to_string(i + 1),
                                          {{first + float(i) * width, -352}, {width - Skin::Cards, height}});
        Rect room = entry.Area();
        const auto* kind = MatchObjectDefinition::GetDefinition(data.dishes[i]);
        entry.Add<Label>("label_Name", room.CutBottom(name), kind ? kind->Name() : "", Skin::OverMap(Skin::Value));
        entry.Add<Thing>("icon", room, data.dishes[i]);
        if (allowClose) continue;
        constexpr float small = 0.1f;
        entry.motion.scale = small;
        Tweens::New(entry).Unscaled().Append(entry, showTime / 2,
                                             [](Panel& dish, float t) { dish.motion.scale = small + (1 - small) * t; });
    }
}
void UIPanel_LevelUP::Run(Widget& worker, float to, float seconds) {
    Object& object = worker.GetObject();
    // An earlier run must not pull the worker the other way.
    Tweens::Instance().KillOf(object);
    Tweens::New(object).Unscaled().Append(object, seconds, MoveTo({to, object.Local().position.y}));
}
void UIPanel_LevelUP::OnOpened() {
    AudioManager::Play(AudioPlayID::LevelUp);
    Run(*leftWorker, -Aside(), showTime);
    Run(*rightWorker, Aside(), showTime);
    if (dishes) AudioManager::Play(AudioPlayID::NewOrder);
    // The label appears after 0.4 seconds, but closing is possible only after 0.9, a tenth of a
    // second after the workers have arrived.
    Tweens::New(*this)
        .Unscaled()
        .Wait(showTime / 2)
        .Call([this] { label_continue->Show(true); })
        .Wait(showTime / 2 + 0.1f)
        .Call([this] {
            allowClose = true;
            Give();
        });
}
// Runs after the entrance and again from OnRemove, and keeps no flag of its own: that nothing is
// paid twice rests on GetRewardByID giving out an ID's rewards once.
void UIPanel_LevelUP::Give() {
    EffectManager::LetRead(*this);
    const std::vector<RewardItem> rewards = Kept::GetRewardByID(data.rewardID);
    for (std::size_t i = 0; i < rewards.size(); ++i) {
        Rewards::From from;
        // Where the page has no picture for a reward, it is granted all the same, without a
        // starting point.
        if (i < label_Rewards.size() && label_Rewards[i])
            from = UIPoint(label_Rewards[i]->GetObject().World().position.XY());
        Rewards::Grant({rewards[i]}, EnumEconEarnType::LEVEL_UPDATE, from);
    }
}
void UIPanel_LevelUP::CloseBtnClickedEvent() {
    // Taps during the entrance and a second tap while the page is closing end here.
    if (!std::exchange(allowClose, false)) return;
    BGContainer->Show(false);
    label_continue->Show(false);
    for (const Ref<Widget>& light : {GoalBG, dishes})
        if (light) Tweens::New(*light).Unscaled().Append(light->GetObject(), hideTime, FadeTo(0));
    Run(*leftWorker, -Outside, hideTime);
    Run(*rightWorker, Outside, hideTime);
    // The page itself goes only when the workers have run out and the light has faded.
    Tweens::New(*this).Unscaled().Wait(hideTime).Call([this] { PopupUIBase::CloseBtnClickedEvent(); });
}

void UIPanel_LevelUP::Install() {
    Templates::Add<UIPanel_LevelUP>();
    // The level is read when the rewards arrive, so the player must have been raised to it by
    // then.
    LvDefinition::GiveRewards.Answer([](const std::vector<RewardItem>& rewards) { Celebrate(PlayerLevel(), rewards); });
    Moments::Enter("area entry", "rewards owed", [] {
        if (!Game::InAHomeArea()) return;
        UIGlobal::PayOldRecords();
        UIManager::AddActionAfterUI(Kept::GetAllMissReward);
    });
    DevTools::AddCommand("level", "the player gains experience until he is there", ReachLevel);
}
