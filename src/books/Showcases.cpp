/*
 * A newly met neighbour or a finished castle leads to Present, which stores the rewards and queues
 * a popup. When the popup opens, InitPanel lays it out from the NewFace, and OnOpened calls its
 * give function, which grants the stored rewards and commits. What the cards show and what is
 * still to be granted are two separate lists. Both panels stay empty and give nothing when they
 * have no hero.
 */
#include "books/Showcases.h"
#include "board/DrawnObject.h"
#include "definitions/BringSceneRewards.h"
#include "definitions/EconTypes.h"
#include "definitions/MatchObjectDefinition.h"
#include "definitions/Rewards.h"
#include "foundation/Terms.h"
#include "motion/EffectManager.h"
#include "motion/Sparkle.h"
#include "objects/BuildObject.h"
#include "objects/CastleObject.h"
#include "objects/ItemsDiscovered.h"
#include "persistence/Commit.h"
#include "ui/AudioManager.h"
#include "ui/GiveReward.h"
#include "ui/Popups.h"
#include "ui/UIManager.h"

namespace {
// Each reward becomes one card, so five gems read "+5".
std::vector<Goods> CardsOf(const std::vector<RewardItem>& rewards) {
    std::vector<Goods> cards;
    for (const RewardItem& one : rewards)
        cards.push_back(
            {.name = "+" + std::to_string(one.Num), .picture = UIHelper::GetPrefabNameByString(one.PrefabName)});
    return cards;
}
// Both panels end here from OnOpened. The widget must exist already, as the rewards start from
// where it stands.
void Give(PopupUIBase& panel, const NewFace& shown, const Ref<Widget>& from) {
    AudioManager::Play(AudioPlayID::LevelUp);
    EffectManager::LetRead(panel);
    shown.give(UIPoint(from->GetObject().World().position.XY()));
}

// What comes with it waits with the saved game. If that ends before the player has seen it, it comes by itself. He is
// told of all that he gets, also of what came when it was made.
template <class Panel>
void Present(const MatchObjectDefinition& hero, std::vector<RewardItem> rewards,
             const std::vector<RewardItem>& given = {}) {
    using Kept = BringSceneRewards::UIRewardManager;
    // Saved before the given rewards are added below, so the stored list holds only what is still
    // owed. A negative id means that nothing was stored, and the rewards are granted at once.
    const int id = Kept::SaveReward(rewards);
    if (id < 0) Rewards::Grant(rewards, EnumEconEarnType::UNLOCK);
    // These are for the cards only. The player has them already, and granting them here would pay
    // twice.
    for (const RewardItem& one : given) UIGlobal::AddTo(rewards, one);
    // The function holds the id and not the list, so it grants what was stored and not the larger
    // sum on the cards. The commit follows at once, to save the grant.
    const NewFace shown{&hero, std::move(rewards), [id](UIPoint from) {
                            Rewards::Grant(Kept::GetRewardByID(id), EnumEconEarnType::UNLOCK, from);
                            Commit();
                        }};
    // The popup may open long after this function has returned, so the lambda carries its own
    // copy.
    Popups::Ask("new faces", [shown] { return UIManager::OpenUIPanel<Panel>(shown, UILayer::PopupNear); });
}
// "NPC_B", but not the mayor, who was there before the player.
bool IsNeighbour(const std::string& name) {
    // Exactly one character may follow the prefix: "NPC_B" has five characters and passes, a name
    // with two more letters has six and doesn't.
    return name.size() == 5 && name.starts_with("NPC_") && name != "NPC_A";
}
} // namespace

void NewFace::Install() {
    Templates::Add<UIPanel_CharacterUnlock>();
    Templates::Add<UIPanel_CastleUnlock>();
    Menu_ItemsDiscovered::onItemDiscovered->Connect([](const MatchObjectDefinition& kind) {
        if (IsNeighbour(kind.PrefabName))
            Present<UIPanel_CharacterUnlock>(kind, {{"gems", 5}, {"coins", 5}, {"Experience", 150}});
    });
    BuildObject::OnBuilt->Connect([](const BuildObject::Built& built) {
        const MatchObjectDefinition& castle = *built.made.OriginalDefinition();
        if (!CastleObject::IsOf(castle)) return;
        std::vector<RewardItem> both{castle.CreateReward1, castle.CreateReward2};
        // Either both rewards are there or none is shown, and the panel then comes without cards.
        if (!both[0] || !both[1]) both.clear();
        // The same pair goes in twice: once as what is still to come, once as what came when the
        // castle was made. The cards count both.
        Present<UIPanel_CastleUnlock>(castle, both, both);
    });
}

// ---- A neighbour

void UIPanel_CharacterUnlock::InitPanel() {
    if (!data.hero) return;
    constexpr float high = 636;
    SetTweenTime(UITweenSpeed::OtherTip);
    SetDeepVeil();
    // The width leaves 120 units of the screen free and stops growing at 1360, which is reached at
    // a screen width of 1480.
    const Rect window({0, -90}, {std::min(1360.f, size.x - 120), high});
    // At the full width of 1360 the portrait is a square of 680. It stands 14 above the window's
    // lower edge, which is 636 high, so it rises 58 over the top.
    const float person = window.Width() * 0.5f; // hats are wide
    const float middle = window.Left() + window.Width() * 0.28f, foot = window.Bottom() + 14;
    Container().Add<Rays>("m_Sp_Light", {{middle, foot + person * 0.55f}, {1700, 1700}});
    Container().Add<Pane>("Window", window, Skin::Style(Look::Window));

    Rect room = window.Inside(52, 40);
    // The text starts where the portrait ends: its middle is at 0.28 of the width and half of it
    // is 0.25, together 0.53. The 52 are taken off because Inside has already cut them.
    room.CutLeft(window.Width() * 0.53f - 52);
    Container().Add<Ribbon>("m_Sp_Title", {{room.centre.x, window.Top() - 4}, {room.Width() - 100, Ribbon::Height}},
                            Look::Sun, Say("screen.neighbour.title"));
    Container()
        .Add<PushButton>("btn_Collect", {{room.centre.x, window.Bottom() + 84}, {360, 108}}, Look::Leaf,
                         Say("common.button.ok"), 42)
        .onClick = [this] { CloseBtnClickedEvent(); };
    room.CutTop(10);
    // This keeps the text clear of the button, whose upper edge is 84 + 54 = 138 above the
    // window's bottom. The row of goods is cut next, and the story gets what remains.
    room.CutBottom(112);
    m_Lbl_Reward = Container().Add<GoodsRow>("m_Lbl_Reward", room.CutBottom(164, Skin::Cards), CardsOf(data.rewards));
    const std::string story = "piece.description." + data.hero->PrefabName;
    Container().Add<Label>("m_Lbl_CharacterDesc", room, Say(story), Skin::Dark(Skin::Speech));

    Thing& portrait = Container().Add<Thing>("m_2dSp_character", {{middle, foot + person / 2}, {person, person}},
                                             "sprite_" + data.hero->PrefabName + "_Dialog");
    portrait.alignToBottom = true;
    Sparkle::Over(portrait);
    m_2dSp_character = portrait;
    Container().Add<Ribbon>("m_Lbl_CharacterName", {{middle, window.Bottom() + 4}, {540, Ribbon::Height}}, Look::Leaf,
                            data.hero->ChainName());
}
// The neighbour starts 900 units to the left and walks to the place that InitPanel gave him, so
// that place is read before he is moved. The rewards come on opening and don't depend on the
// button.
void UIPanel_CharacterUnlock::OnOpened() {
    if (!data.hero) return;
    Object& figure = m_2dSp_character->GetObject();
    const Vec3 place = figure.Local().position;
    figure.SetPosition({place.x - 900, place.y});
    Tweens::New(figure).Unscaled().Append(figure, 0.6f, MoveTo(place), OutBack);
    Give(*this, data, m_Lbl_Reward);
}

// ---- A castle

void UIPanel_CastleUnlock::InitPanel() {
    if (!data.hero) return;
    SetTweenTime(UITweenSpeed::OtherTip);
    // Without rewards the extra room is 66, just the height of the name below. With them it is
    // 250, which leaves space for the cards.
    Rect room = AddMessage({.title = Say("notifications.build.piece.complete.title"),
                            .look = Look::Sun,
                            .picture = data.hero->PrefabName,
                            .isPrize = true,
                            .more = data.rewards.empty() ? 66.f : 250});
    // The picture was made inside AddMessage, so it is looked up by name. If there is none, there
    // is simply no sparkle.
    if (const Ref<Object> castle = Container().GetObject().Find("texture")) Sparkle::Over(*castle->Get<Widget>());
    Container().Add<Label>("m_Lbl_ItemName", room.CutTop(66, Skin::Cards), data.hero->Name(),
                           Skin::Dark(Skin::Heading));
    m_Lbl_Reward = Container().Add<GoodsRow>("m_Lbl_Reward", room, CardsOf(data.rewards));
    AddAnswer("btn_Collect", Look::Leaf, Say("common.button.ok"));
}
void UIPanel_CastleUnlock::OnOpened() {
    if (data.hero) Give(*this, data, m_Lbl_Reward);
}
