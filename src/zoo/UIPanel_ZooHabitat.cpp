/*
 * Shows that an animal has its home now, grants the reward for it and saves. Open packs the animal
 * and the reward into data, InitPanel builds the message from that, and OnOpened pays, letting the
 * reward start from the animal's picture if one was drawn. OnRemove then lets ZooFog go on.
 */
#include "zoo/UIPanel_ZooHabitat.h"
#include "definitions/EconTypes.h"
#include "definitions/MatchObjectDefinition.h"
#include "definitions/Rewards.h"
#include "fog/ZooFog.h"
#include "foundation/Terms.h"
#include "motion/EffectManager.h"
#include "persistence/Commit.h"
#include "ui/AudioManager.h"
#include "ui/UIManager.h"

bool UIPanel_ZooHabitat::Open(const MatchObjectDefinition& def, const RewardItem& reward) {
    constexpr int usual = 30;
    Data data{&def, {"zooexperience", usual}, usual};
    // The panel names twice what it grants itself: a reward of 50 sets gained to 100, while
    // OnOpened grants 50. Without a reward both are 30.
    if (reward) data = {&def, {reward.PrefabName, reward.Num}, 2 * reward.Num};
    return bool(
        UIManager::OpenUIPanel<UIPanel_ZooHabitat>(std::move(data), UILayer::PopupNear, ShowUIType::AddLast, false));
}
std::string UIPanel_ZooHabitat::HomeOf(const MatchObjectDefinition& animal) {
    const std::size_t line = animal.PrefabName.find('_');
    // One letter after the first underscore counts, so "Animal_Fox_1" gives "HB_F". A name without
    // an underscore gives the bare "HB_".
    return "HB_" + (line == std::string::npos ? "" : animal.PrefabName.substr(line + 1, 1));
}

void UIPanel_ZooHabitat::InitPanel() {
    if (!data.def) return;
    const std::string gain =
        Say("window.orders.button.convert") + " <sprite name=ZooExp_icon> " + std::to_string(data.gained);
    const Rect room = AddMessage({.title = Say("screen.zoo.home"),
                                  .look = Look::Leaf,
                                  .picture = HomeOf(*data.def) + "_icon",
                                  .isPrize = true,
                                  .more = 150});
    Container().Add<Label>("m_Lbl_itemName", room.AtTop(74), data.def->Name(), Skin::Dark(Skin::Heading));
    Container().Add<Label>("m_Lbl_reward", room.AtBottom(66), gain, Skin::Dark(Skin::Speech));
    if (const Ref<Object> home = Container().GetObject().Find("texture"))
        m_DrawnIcon = home->Get<Widget>()->Add<Thing>("m_DrawnIcon", {{100, -44}, {220, 220}}, data.def->PrefabName);
    AddAnswer("btn_Collect", Look::Leaf, Say("common.button.ok"));
}
void UIPanel_ZooHabitat::OnOpened() {
    AudioManager::Play(AudioPlayID::NewArea);
    EffectManager::LetRead(*this);
    Rewards::From from;
    if (m_DrawnIcon) from = UIPoint(m_DrawnIcon->GetObject().World().position.XY());
    Rewards::Grant({data.reward}, EnumEconEarnType::UNLOCK, from);
    Commit();
}
void UIPanel_ZooHabitat::OnRemove() {
    ZooFog::GoOn();
}
