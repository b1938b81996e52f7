#pragma once
#include "engine/Hook.h"
#include "quests/MainGoals.h"
#include "ui/Parts.h"

class QuestNews;

// What the season's pass asks for now.
struct BattlePassTask {
    std::string icon, title;
    int done = 0, all = 1;
    std::function<void()> find; // leads the player there
};

// The card of a quest: what to make or find, in a few words, and how far the player is. A tap tells more.
class UIPanel_PellimarMainPanel_TaskItem : public Button {
public:
    static constexpr Vec2 Size{322, 118};
    Ref<MainGoals> mainGoals; // none on the card of the pass
    void Awake() override;
    void PageRefresh(MainGoals& goal);
    void PageRefresh(const BattlePassTask& task);
    // It hops when the player did something for it.
    void NumRefresh();
    // It flies, and may lean on its way: with its picture and title alone.
    void TakeOff();
    void Draw(const Brush& brush) override;

private:
    void Show(const std::string& picture, const std::string& title, Look look, int done);
    void ShowNumber(const MainGoals::Progress& progress);
    Ref<Thing> icon;
    Ref<Label> label_Title;
    Ref<ProgressBar> label_Progress;
    Ref<Label> label_Once; // in its place where there is only one thing to do
    int TimesDoneSoFarCache = 0;
    bool isFlying = false;
};

// All of them in a column on the main screen: the pass, then the next land, then the newest quest first. They glide to
// their places when one comes or goes. What finds no room waits below, and a touch there lays out all of them side by
// side.
class UIGridInTask : public Widget {
public:
    using Card = UIPanel_PellimarMainPanel_TaskItem;
    static constexpr float Gap = 12, Pitch = Card::Size.y + Gap;
    static constexpr int Visible = 4; // the board needs room, too
    void Awake() override;
    void Update() override;
    static void Install();

    // Whoever tells the player of a new quest holds its card back until then, and sends off the one that he showed:
    // it flies into the column, and is one of it from then on.
    inline static const Hook<bool(const MainGoals&)> IsToBeTold{[](const MainGoals&) { return false; }};
    static void TasksMoveStart(Card& card);
    inline static const Hook<std::optional<BattlePassTask>()> GetBPCurentTask{
        [] { return std::optional<BattlePassTask>(); }};

private:
    struct Place {
        Ref<Card> card;
        Vec2 now, slot; // to the right and down, from the first one
    };
    void InitTask(const MainGoals* arrived = nullptr);
    Card& Take(std::vector<Place>& from, const MainGoals* goal);
    int Rows() const; // of each column
    Vec2 SlotOf(std::size_t index) const;
    void Unfold(bool on);
    void Arrange();
    void Lay();
    inline static const PerRun<Ref<UIGridInTask>> current;
    Ref<Pane> shelf;
    Ref<ScrollView> scrollView_Goal;
    Ref<Widget> uiGrid;
    Ref<MoreButton> btn_More;
    Ref<QuestNews> news;
    std::vector<Place> places;
    bool isDirty = false, isUnfolded = false;
    float sinceTick = 0;
};
