/*
 * Queues what the story has to tell, by area, and plays it in one popup: finished quests, then
 * talks, then new quests. The Add methods append to the shared lists in waiting and call Ask,
 * which requests the popup; Play works through the lists and erases an entry only after it was
 * told, so an interrupted one comes again. LookAgain, called once a second, asks anew for what was
 * left, or else raises onDialogFinish for the talks that are over. Install connects all this to
 * saving, to the timer and to the other panels.
 */
#include "quests/UIPanel_DialogAbout.h"
#include "board/DrawnObject.h"
#include "definitions/BringSceneRewards.h"
#include "definitions/EconTypes.h"
#include "definitions/MainGoalDefinition.h"
#include "definitions/Rewards.h"
#include "engine/RunSettings.h"
#include "engine/Time.h"
#include "foundation/DevTools.h"
#include "foundation/Game.h"
#include "foundation/Terms.h"
#include "foundation/TimerSystem.h"
#include "objects/NPCObject.h"
#include "persistence/Commit.h"
#include "persistence/SavedModules.h"
#include "quests/MainGoalsManager.h"
#include "quests/NameTag.h"
#include "quests/QuestNews.h"
#include "quests/TaskDoneCard.h"
#include "quests/UI_Character.h"
#include "quests/UIPanel_PellimarMainPanel_TaskItem.h"
#include "ui/AudioManager.h"
#include "ui/BubbleTail.h"
#include "ui/GuideGate.h"
#include "ui/OpenThings.h"
#include "ui/Parts.h"
#include "ui/Popups.h"
#include "ui/Toast.h"
#include <list>

namespace {
using Kept = BringSceneRewards::UIRewardManager;
constexpr float showTime = 1, hideTime = 0.4f;
constexpr float effectSpeed = 50, effectTimeLimit = showTime; // letters in a second; no text takes longer
constexpr float PortraitTime = 0.5f, NextPageTime = 0.6f;
constexpr std::size_t CardsPerPage = 3;
constexpr const char* LastLedQuest = "1_2_CompleteOrder"; // until then lessons show each step
constexpr const char* Template = "UIPanel_DialogAbout";

// What waits, each for its area. It goes when it was told, not before.
struct CompleteTask {
    Ref<MainGoals> goal;
    int rewardID;
    // Unless given, the area is the one the player is in at the moment of queueing, not of
    // telling.
    std::string area = Game::CurrentLevelID();
};
struct Talk {
    DialogDefinition dialog;
    Ref<MainGoals> goal; // that begins with it
    std::string area = Game::CurrentLevelID();
    std::size_t row = 0; // the next to be said
};
struct NewTask {
    Ref<MainGoals> goal;
    std::string area = Game::CurrentLevelID();
};
struct Told {
    std::string id, area;
    template <class Archive> void Fields(Archive& archive) { archive(id, area); }
};
struct SavedTalk {
    std::string id, area;
    std::int32_t row = 0;
    template <class Archive> void Fields(Archive& archive) { archive(id, area, row); }
};
// The queues are linked lists for a reason: PlayDialog holds an iterator and a reference into one
// across its waits, while others may append. In a vector, appending could invalidate both.
struct Waiting {
    std::list<CompleteTask> completeTask_list;
    std::list<Talk> dialogDefinition_list;
    std::list<NewTask> newTask_list;
    std::list<Told> dialogIdList;      // and nobody has heard yet that it is over
    std::vector<std::string> toldOnce; // and never again
    std::vector<SavedTalk> unknown;    // no sheet has their words now
    int restSeconds = 0;               // after a talk that leads the player elsewhere

    // A quest remembers by itself what it begins with, until it is done.
    template <class Archive> void Fields(Archive& archive);
};
PerRun<Waiting> waiting;

template <class Archive> void Waiting::Fields(Archive& archive) {
    archive.Version(1);
    // Begins with the talks that have no words at present, so that saving again doesn't lose them.
    std::vector<SavedTalk> talks = unknown;
    // A talk that opens an unfinished quest is left out. One without a quest, or whose quest is
    // done already, is saved by its id and comes back without a goal.
    for (const Talk& talk : dialogDefinition_list)
        if (!talk.goal || talk.goal->Complete())
            talks.push_back({talk.dialog.DialogId, talk.area, std::int32_t(talk.row)});
    archive.Array(talks);
    archive.Array(dialogIdList);
    archive.Array(toldOnce);
    if constexpr (Archive::Reads) {
        unknown.clear();
        // Each id is looked up afresh, and those not found are kept aside. A negative row becomes
        // 0; a row past the end is harmless, since PlayDialog then says nothing more and just
        // finishes the talk.
        for (const SavedTalk& talk : talks)
            if (const DialogDefinition* dialog = DialogDefinition::GetDefinition(talk.id))
                dialogDefinition_list.push_back(
                    {.dialog = dialog->CopyToPlay(), .area = talk.area, .row = std::size_t(std::max(0, talk.row))});
            else
                unknown.push_back(talk);
    }
}

template <class T> auto FirstHere(std::list<T>& list) {
    return std::ranges::find(list, Game::CurrentLevelID(), &T::area);
}
template <class T> bool AnyHere(std::list<T>& list) {
    return FirstHere(list) != list.end();
}

void Ask() {
    if (!UIPanel_DialogAbout::MaybeHasMiss() || Popups::Waits("story")) return;
    // By the time this is called, everything may have been told, so it checks again and opens
    // nothing in that case.
    Popups::Ask("story", [] {
        return UIPanel_DialogAbout::MaybeHasMiss()
                   ? UIManager::OpenUIPanel({Template, false}, UILayer::Popup, ShowUIType::AddFirst, false)
                   : nullptr;
    });
}
void TellWhatIsOver() {
    for (auto told = FirstHere(waiting->dialogIdList); told != waiting->dialogIdList.end();
         told = FirstHere(waiting->dialogIdList)) {
        // The id is copied before its entry is erased, and the entry is erased before the signal.
        // A listener may queue more, so each round searches the list from the start.
        const std::string id = told->id;
        waiting->dialogIdList.erase(told);
        UIPanel_DialogAbout::onDialogFinish->Raise(id);
    }
}
// Whatever took the popup away, or kept it from coming.
void LookAgain() {
    // While one of these holds, the rest doesn't run down either.
    if (Game::State() != GameStateID::InLevel || GuideGate::IsTutoring() || UIManager::GetUIByPrefabName(Template))
        return;
    // One second less at each call: after a rest of 5, five calls pass and the sixth asks. What is
    // over is told only when nothing else waits here.
    if (waiting->restSeconds > 0)
        --waiting->restSeconds;
    else if (UIPanel_DialogAbout::MaybeHasMiss())
        Ask();
    else
        TellWhatIsOver();
}

// A page of them.
std::vector<Ref<MainGoals>> NextNewTasks() {
    // Those that are done meanwhile aren't new any more.
    std::erase_if(waiting->newTask_list, [](const NewTask& task) {
        return !task.goal || !task.goal->GoalDefinition || task.goal->Complete();
    });
    std::vector<Ref<MainGoals>> goals;
    // Five new quests make a page of three and then one of two. A quest whose talk is still queued
    // is passed over and stays in the list for a later page.
    for (const NewTask& task : waiting->newTask_list)
        if (task.area == Game::CurrentLevelID() && goals.size() < CardsPerPage &&
            !Contains(waiting->dialogDefinition_list, task.goal, &Talk::goal)) // its talk comes first
            goals.push_back(task.goal);
    return goals;
}
// Some quest that asked for it.
bool HasDone(GameActionTypeID what) {
    return std::ranges::any_of(Table<MainGoalDefinition>::All(), [&](const MainGoalDefinition* row) {
        return row->ObjectiveType == what && MainGoalsManager::IsHistory(row->GoalID);
    });
}
} // namespace

// ---- What waits

bool UIPanel_DialogAbout::AddDialog(const std::string& id) {
    const DialogDefinition* dialog = DialogDefinition::GetDefinition(id);
    return dialog && AddDialog(*dialog);
}
// False means that there is nothing to say. With stories switched off it is true all the same,
// though nothing is queued.
bool UIPanel_DialogAbout::AddDialog(const DialogDefinition& dialog) {
    if (dialog.Contents.empty()) return false;
    if (!RunSettings::Instance().stories) return true;
    const bool isThere = std::ranges::any_of(waiting->dialogDefinition_list, [&](const Talk& talk) {
        return talk.dialog.DialogId == dialog.DialogId && talk.area == Game::CurrentLevelID();
    });
    if (!isThere) waiting->dialogDefinition_list.push_back({.dialog = dialog.CopyToPlay()});
    Ask();
    return true;
}
void UIPanel_DialogAbout::AddDialogOnce(const std::string& id) {
    // The id is noted when the talk is queued, so WasTold is true from then on and not only after
    // the last word. With stories off it isn't noted, and the talk can still come later.
    if (Contains(waiting->toldOnce, id) || !AddDialog(id)) return;
    if (RunSettings::Instance().stories) waiting->toldOnce.push_back(id);
}
bool UIPanel_DialogAbout::WasTold(const std::string& id) {
    return Contains(waiting->toldOnce, id);
}
void UIPanel_DialogAbout::AddCompleteTask(MainGoals& goal, int rewardID) {
    waiting->completeTask_list.push_back({.goal = goal, .rewardID = rewardID});
    Ask();
}
void UIPanel_DialogAbout::AddNewTask(MainGoals& goal) {
    const DialogDefinition* dialog = DialogDefinition::GetDefinition(goal.GoalDefinition->DialogId);
    // Without a talk it is told in passing.
    goal.m_dialogShownBefore = !RunSettings::Instance().stories || !dialog || dialog->Contents.empty();
    if (goal.m_dialogShownBefore) return QuestNews::TellNew(goal);
    const auto isThis = [&](const NewTask& task) { return task.goal == &goal; };
    if (std::ranges::any_of(waiting->newTask_list, isThis)) return;
    // Talk and card are queued together, tied by the goal: NextNewTasks holds the card back until
    // PlayDialog has erased the talk.
    waiting->dialogDefinition_list.push_back({.dialog = dialog->CopyToPlay(), .goal = goal});
    waiting->newTask_list.push_back({.goal = goal});
    Ask();
}

bool UIPanel_DialogAbout::MaybeHasMiss() {
    const Ref<UIPanel_DialogAbout> popup = UIManager::TryGetUI<UIPanel_DialogAbout>();
    using enum CurrEvent;
    // Asks whether something waits that an open popup won't reach any more. Play goes through its
    // three stages in order, so a talk queued during the finished quests will still get its turn,
    // while one queued during the new quests has missed it. Without a popup, or once its stages
    // are over, anything that waits here counts.
    const CurrEvent now = popup ? popup->currEvent : None;
    return (AnyHere(waiting->completeTask_list) && (now == None || now == DialogContent || now == NewTaskContent)) ||
           (AnyHere(waiting->dialogDefinition_list) && (now == None || now == NewTaskContent)) ||
           (AnyHere(waiting->newTask_list) && now == None);
}

// ---- The popup

void UIPanel_DialogAbout::InitPanel() {
    const bool goesOn = bool(playing); // in another language
    // The running routine works with widgets of the old layout, so it stops before they are
    // replaced, and a new one starts when all parts are there. As told entries are gone and a talk
    // keeps its row, it goes on at the same place.
    if (goesOn) playing->Stop();
    SetTweenTime(UITweenSpeed::OtherTip);
    // Nothing of the land is seen before the story's first words, nor before the last of them.
    const bool isFirstTalk = std::ranges::any_of(waiting->dialogDefinition_list,
                                                 [](const Talk& talk) { return talk.dialog.DialogId == "1"; });
    const auto isFirstQuest = [](const CompleteTask& task) {
        return task.goal && task.goal->GoalID == "1_CreatePiece_PR_C4";
    };
    if (isFirstTalk || std::ranges::any_of(waiting->completeTask_list, isFirstQuest))
        GetObject().GetOrAdd<VeilEnds>().CustomBeginAlpha = 1;
    if (isFirstTalk) GetObject().GetOrAdd<VeilEnds>().CustomEndAlpha = 1;
    uI_Character = Container().Add<UI_Character>("uI_Character", Area());
    content = Container().Add<Panel>("Content", Area());
    content->ghost = true; // a tap anywhere goes on
    label_continue = Container().Add<Label>("label_continue", {{0, -500}, {900, 44}}, Say("screen.continue"),
                                            Skin::OverMap(Skin::Body));
    // Needs label_continue, so it can't come earlier.
    SetReady(false);
    if (goesOn) playing = StartRoutine(Play());
}
void UIPanel_DialogAbout::OnShowBegin() {
    if (!playing) playing = StartRoutine(Play());
}
void UIPanel_DialogAbout::OnHideBegin() {
    if (playing) playing->Stop();
}
void UIPanel_DialogAbout::OnRemove() {
    onRemove->Raise();
}
void UIPanel_DialogAbout::CloseBtnClickedEvent() {
    // A tap has two meanings: while the prompt is shown it ends WaitForTap, before that it only
    // hurries on what is running. So the first tap completes a text and the second turns the page.
    if (ready)
        SetReady(false);
    else
        isHurried = true;
}
void UIPanel_DialogAbout::SetReady(bool to) {
    ready = to;
    // Cleared with each change, so that haste on one text doesn't carry over to the tap after it.
    isHurried = false;
    label_continue->Show(to);
}
Routine UIPanel_DialogAbout::WaitForTap() {
    SetReady(true);
    co_await Until{[this] { return !ready; }};
}
Panel& UIPanel_DialogAbout::ShowContent(const char* name) {
    // The page before is destroyed with all its parts, so plain references into it must not be
    // used after this. A page to which nothing is added serves as a pause.
    for (Object* part : content->GetObject().Children()) Scene::Instance().Destroy(*part);
    return content->Add<Panel>(name, Area());
}

Routine UIPanel_DialogAbout::Play() {
    co_await RealSeconds{0.1f};
    // Whoever opened the popup, the rest ends here; otherwise the loops for talks and new quests
    // wouldn't run.
    waiting->restSeconds = 0;
    // Each stage is set before its loop, because MaybeHasMiss judges by it what the popup will
    // still get to.
    currEvent = CurrEvent::CompleteTaskContent;
    while (AnyHere(waiting->completeTask_list)) co_await ShowCompleteTasks();
    // A talk that brings a rest ends this loop and skips the new quests too. They stay queued, and
    // LookAgain asks for them when the rest has run down.
    currEvent = CurrEvent::DialogContent;
    while (waiting->restSeconds == 0 && AnyHere(waiting->dialogDefinition_list)) co_await PlayDialog();
    currEvent = CurrEvent::NewTaskContent;
    while (waiting->restSeconds == 0) {
        const std::vector<Ref<MainGoals>> goals = NextNewTasks();
        if (goals.empty()) break;
        co_await ShowNewTasks(goals);
    }
    // From here on, whatever is queued counts as missed, even while the popup is still fading.
    currEvent = CurrEvent::None;
    ShowContent("Nothing");
    uI_Character->HideAll(PortraitTime);
    co_await RealSeconds{PortraitTime};
    UIManager::CloseUIPanel(*this);
    TellWhatIsOver();
}

// ---- Quests that are done

// As many as a card holds.
Routine UIPanel_DialogAbout::ShowCompleteTasks() {
    // The definitions are read below, and the loop in Play ends only when no entry for this area
    // is left, so those without a goal or definition must go first.
    std::erase_if(waiting->completeTask_list,
                  [](const CompleteTask& task) { return !task.goal || !task.goal->GoalDefinition; });
    std::vector<CompleteTask> shown;
    std::vector<TaskDoneCard::Data> tasks;
    std::string figure = NPCObject::SkinOf("NPC_A_Dialog");
    for (const CompleteTask& task : waiting->completeTask_list) {
        if (task.area != Game::CurrentLevelID() || tasks.size() == TaskDoneCard::Most) continue;
        const MainGoalDefinition& row = *task.goal->GoalDefinition;
        shown.push_back(task);
        tasks.push_back(
            {.name = Say(row.KeyText), .picture = row.IconPrefab, .rewards = MainGoalsManager::RewardsOf(*task.goal)});
        // The last name that isn't empty wins: LeftInner over the other three, and a later quest's
        // talk over an earlier one's. Without any, the default figure stays.
        if (const DialogDefinition* dialog = DialogDefinition::GetDefinition(row.DialogId))
            for (const std::string& who :
                 {dialog->RightOuter, dialog->RightInner, dialog->LeftOuter, dialog->LeftInner})
                if (!who.empty()) figure = StoryPerson::Of(who).figure;
    }
    if (shown.empty()) co_return;
    AudioManager::Play(AudioPlayID::TaskComplete);
    uI_Character->ShowAlone(figure, showTime / 2);
    const TaskDoneCard& card =
        ShowContent("CompleteTaskContent").Add<TaskDoneCard>("taskItem", TaskDoneCard::Place(size.x), tasks);
    co_await RealSeconds{TaskDoneCard::ShowTime};

    // Counts as TaskDoneCard::PlaceOf does, through all tasks: if the first shows two rewards, the
    // second begins at 2. It therefore advances by the rewards drawn, not by those owed.
    std::size_t place = 0; // of a task's first reward on the card
    for (std::size_t i = 0; i < shown.size(); ++i) {
        const std::vector<RewardItem> owed = Kept::GetRewardByID(shown[i].rewardID);
        for (std::size_t k = 0; k < owed.size(); ++k)
            Rewards::Grant({owed[k]}, EnumEconEarnType::UI_COLLECT, UIPoint(card.PlaceOf(place + k)));
        place += tasks[i].rewards.size();
    }
    co_await WaitForTap();
    // Only after the tap: if the popup is taken away before, the quests stay queued.
    std::erase_if(waiting->completeTask_list,
                  [&](const CompleteTask& task) { return Contains(shown, task.goal, &CompleteTask::goal); });
}

// ---- A talk

Routine UIPanel_DialogAbout::PlayDialog() {
    const auto talk = FirstHere(waiting->dialogDefinition_list);
    const DialogDefinition& dialog = talk->dialog;
    // The row is counted in the queued talk itself, so a talk broken off or saved at its third row
    // goes on with the third.
    for (; talk->row < dialog.Contents.size(); ++talk->row) {
        DealShowContent(dialog, talk->row);
        co_await Until{[this] { return rowAge >= showTime || isHurried; }};
        // After a hurried start this makes Update show the whole text at once.
        rowAge = effectTimeLimit;
        co_await WaitForTap();
    }
    ShowContent("Pause");
    const float pause = dialog.OverrideHideTime > 0 ? dialog.OverrideHideTime : hideTime;
    // The age of a row now serves as the clock of the pause; a tap cuts it short.
    rowAge = 0;
    co_await Until{[this, pause] { return rowAge >= pause || isHurried; }};

    if (talk->goal) talk->goal->m_dialogShownBefore = true;
    AutoCommit::Soon();
    if (dialog.RestSeconds > 0) waiting->restSeconds = dialog.RestSeconds;
    // The id and the area are read from the entry, so it can be erased only after this.
    waiting->dialogIdList.push_back({dialog.DialogId, talk->area});
    waiting->dialogDefinition_list.erase(talk);
}

// The box is as high as its words, and grows upwards.
void UIPanel_DialogAbout::DealShowContent(const DialogDefinition& dialog, std::size_t index) {
    const DialogDefinition::DialogContent& row = dialog.Contents[index];
    const StoryPerson speaker = StoryPerson::Of(row.CharacterId);
    uI_Character->Arrange(dialog, row.CharacterId, showTime / 2);

    constexpr float least = 80, around = 80, bottom = -464;
    // One talk tells how many of the steward's three ledgers are still missing.
    const int missing = std::max(0, 3 - int(DrawnObject::GetDefObject("NPC_B3").size()));
    const float width = std::min(1890.f, size.x - 100);
    Panel& page = ShowContent("DialogContent");
    // Added without a height, to measure how high the words get at this width; the box is made
    // from that, and then the text is put in its place.
    Label& text = page.Add<Label>("label_DialogContent", Rect(width - 120, 0), Say(row.Message, missing),
                                  Skin::Dark(Skin::Speech, TextStyle::Align::Left));
    const float height = std::max(least, text.Extent().y);
    // The lower edge stays at -464: words 200 high give a box of 280 with its centre at -324,
    // while a single short line gets the least height, a box of 160 centred at -384.
    const Rect box = Rect(width, height + around).Moved(0, bottom + (height + around) / 2);
    page.Add<Box>("widget_Content", box, Skin::Style(Look::Bubble));
    text.Put({box.centre, {width - 120, height}});
    // The box was added after the text, so the text has to be moved in front of it.
    text.GetObject().SetOrder(1);
    label_DialogContent = text;
    rowAge = 0;
    text.caption.shown = 0;

    // A speaker named on neither left place has the tag on the right.
    const bool isLeft = row.CharacterId == dialog.LeftInner || row.CharacterId == dialog.LeftOuter;
    NameTag& tag = page.Add<NameTag>("label_DialogTitle", Rect(0, 72), Say(speaker.name), speaker.colour);
    const float aside = width / 2 - tag.Width() / 2 - 48;
    tag.Put({{isLeft ? -aside : aside, box.Top() + 8}, {tag.Width(), 72}});
    // The tail stands beside the tag, on the side towards the middle of the box.
    const float beside = aside - (tag.Width() + BubbleTail::Width) / 2 - Skin::Cards;
    page.Add<BubbleTail>("pointer", BubbleTail::At(box, isLeft ? -beside : beside, true), true);
}
void UIPanel_DialogAbout::Update() {
    rowAge += Time::Step;
    // Gone as soon as ShowContent has destroyed its page, while the age is counted on for the
    // pause.
    if (!label_DialogContent) return;
    const float letters = float(label_DialogContent->caption.Layout(label_DialogContent->size).CountLetters());
    // 30 letters at 50 a second take 0.6 seconds; 200 letters are sped up to 200 a second and take
    // the full second.
    const float speed = std::max(effectSpeed, letters / effectTimeLimit);
    label_DialogContent->caption.shown = rowAge >= effectTimeLimit ? std::string::npos : std::size_t(rowAge * speed);
}

// ---- New quests

namespace {
// Its picture, from which it flies into the list.
Thing& AddTaskCard(Panel& page, const Rect& place, const MainGoals& goal) {
    const MainGoalDefinition& row = *goal.GoalDefinition;
    Pane& box = page.Add<Pane>(goal.GoalID, place, Skin::Style(row.IsEventNpcGoal() ? Look::CardPass : Look::Card));
    Rect room = box.Area().Inside(24);
    box.Add<Label>("GoalNames", room.CutTop(84), Say(row.KeyText), Skin::Dark(Skin::Value));
    Thing& icon = box.Add<Thing>("icon", room.CutTop(180, Skin::Tabs), row.IconPrefab);
    icon.hasGlow = true;
    std::string text = row.Task();
    // The help is added only once the led quests are over, and only while no finished quest had
    // the same kind of objective.
    if (!row.KeyHelp.empty() && MainGoalsManager::IsHistory(LastLedQuest) && !HasDone(row.ObjectiveType))
        text += "\n" + Say(row.KeyHelp); // later he knows how
    box.Add<Label>("label_Normal", room, text, Skin::Dark(Skin::Body, TextStyle::Align::Centre, Skin::Quiet));
    return icon;
}
void FlyToList(MainGoals& goal, const Widget& icon) {
    // Made in the Tip layer and not on the page, so that it goes on flying when the page is
    // destroyed.
    auto& card =
        Widget::Make<UIGridInTask::Card>(UIManager::GetUIParent(UILayer::Tip), goal.GoalID, UIGridInTask::Card::Size);
    card.PageRefresh(goal);
    card.GetObject().SetWorldPosition(icon.GetObject().World().position);
    UIGridInTask::TasksMoveStart(card);
}
} // namespace

Routine UIPanel_DialogAbout::ShowNewTasks(std::vector<Ref<MainGoals>> goals) {
    AudioManager::Play(AudioPlayID::NewTask);
    uI_Character->HideAll(PortraitTime);
    Panel& page = ShowContent("NewTaskContent");
    constexpr Vec2 card{440, 560};
    page.Add<Ribbon>("label_Title", {{0, 365}, {620, Ribbon::Height}}, Look::Leaf, Say("screen.tasks.added"));
    // Gaps lie only between the cards, so one gap less than there are cards.
    const Rect line = Rect(float(goals.size()) * (card.x + Skin::Cards) - Skin::Cards, card.y).Moved(0, -10);
    std::vector<Ref<Widget>> icons;
    for (const Rect& place : line.Columns(int(goals.size()), Skin::Cards)) {
        // The icons made so far give the index, so exactly one must be added in each round.
        MainGoals& goal = *goals[icons.size()];
        icons.push_back(AddTaskCard(page, place, goal));
        onInitGoal->Raise(goal);
    }
    Tweens::New(page).Unscaled().Append(
        page, 0.35f, [](Panel& shown, float t) { shown.motion = {.scale = 0.7f + 0.3f * t, .alpha = t}; }, OutBack);
    co_await RealSeconds{0.5f};
    co_await WaitForTap();

    // Erased before the cards fly, so that IsToBeTold already answers no for these quests.
    std::erase_if(waiting->newTask_list, [&](const NewTask& task) { return Contains(goals, task.goal); });
    for (std::size_t i = 0; i < goals.size(); ++i) {
        // A quest may have gone while the page waited for its tap.
        if (!goals[i]) continue;
        goals[i]->m_dialogShownBefore = true;
        FlyToList(*goals[i], *icons[i]);
    }
    AutoCommit::Soon();
    // Only a further page needs the pause; after the last one Play closes the popup itself.
    if (NextNewTasks().empty()) co_return;
    ShowContent("Pause");
    co_await RealSeconds{NextPageTime};
}

void UIPanel_DialogAbout::Install() {
    Templates::Add<UIPanel_DialogAbout>();
    SavedModules::Add({.key = "mk_story",
                       .save = [](QZBinaryWriter& writer) { writer(*waiting); },
                       .load = [](QZBinaryReader& reader) { reader(*waiting); }});
    // For any other popup the answer is yes; this one has content only while something waits that
    // it hasn't reached.
    UIManager::HasContent.Answer([](const std::string& name) { return name != Template || MaybeHasMiss(); });
    UIManager::OnDispear->Connect([] {
        *waiting = {};
        QuestNews::Forget();
    });
    UIGridInTask::IsToBeTold.Answer([](const MainGoals& goal) {
        return std::ranges::any_of(waiting->newTask_list, [&](const NewTask& task) { return task.goal == &goal; });
    });
    TimerSystem::Instance().OnUpdatePerSecond.Connect(LookAgain);
    Toast::TellStory.Answer([](const DialogDefinition& dialog) { AddDialog(dialog); });
    DevTools::AddCommand("dialog", "a talk of the story: dialog 445", [](const std::string& id) {
        // Switched on first, since AddDialog would otherwise return true without queueing
        // anything.
        RunSettings::Instance().stories = true;
        if (!AddDialog(id)) throw std::invalid_argument("there is no talk " + id);
    });
    DevTools::AddCommand("stories", "1: quests and areas tell their stories, 0: they don't",
                         [](int on) { RunSettings::Instance().stories = on != 0; });
}
