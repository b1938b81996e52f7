#pragma once
#include "definitions/DialogDefinition.h"
#include "engine/widgets/Views.h"
#include "quests/MainGoals.h"
#include "ui/UIManager.h"

class UI_Character;

// The story. Whoever has something to tell adds it, and one popup plays all that waits: quests that are done, with what
// they bring, then talks, then the quests that began with them. It comes in its turn, in the area in which it was
// added. What was interrupted goes on there, also after the game was closed.
//     UIPanel_DialogAbout::AddDialog("445");
class UIPanel_DialogAbout : public PopupUIBase {
public:
    enum class CurrEvent : std::uint8_t { None, CompleteTaskContent, DialogContent, NewTaskContent, Start };

    // False when there is no such talk, or nobody says anything in it. One that waits already isn't told twice.
    static bool AddDialog(const std::string& id);
    static bool AddDialog(const DialogDefinition& dialog);
    // For a moment of which the player may see more than one: he hears it the first time.
    static void AddDialogOnce(const std::string& id);
    static bool WasTold(const std::string& id); // in that way, or waits to be
    // Its rewards are kept under this number, see BringSceneRewards::UIRewardManager.
    static void AddCompleteTask(MainGoals& mainGoal, int rewardID);
    // With the talk that it begins with. One without is told in passing, see QuestNews.
    static void AddNewTask(MainGoals& mainGoal);

    // A talk is over, and the popup closes: by its id. What follows from new quests begins with
    // MainGoalsManager::OnAddGoal.
    inline static PerRun<Signal<const std::string&>> onDialogFinish;
    // The popup has gone: a good moment for a lesson.
    inline static PerRun<Signal<>> onRemove;

    // Something waits that no open popup will come to.
    static bool MaybeHasMiss();
    static void Install();

    // Whether a tap is waited for.
    bool Ready() const { return ready; }

    void InitPanel() override;
    void OnShowBegin() override;
    void OnHideBegin() override;
    void OnRemove() override;
    void Update() override;
    void CloseBtnClickedEvent() override; // a tap anywhere, and the back key

    // ---- Nothing uses these yet
    inline static PerRun<Signal<MainGoals&>> onInitGoal; // a new quest has its card on the page
    CurrEvent UIPanelCurrEvent() const { return currEvent; }

private:
    Routine Play();
    Routine ShowCompleteTasks();
    Routine PlayDialog();
    Routine ShowNewTasks(std::vector<Ref<MainGoals>> goals);
    Routine WaitForTap();
    void SetReady(bool to);
    void DealShowContent(const DialogDefinition& dialog, std::size_t row);
    Panel& ShowContent(const char* name); // a new page in place of the last one

    CurrEvent currEvent = CurrEvent::Start;
    bool ready = false, isHurried = false;
    float rowAge = 0;
    Ref<RunningRoutine> playing;
    Ref<UI_Character> uI_Character;
    Ref<Panel> content;
    Ref<Label> label_continue, label_DialogContent;
};
