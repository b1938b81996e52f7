/*
 * Registers three pages for testers, each with a text on the left and buttons on the right.
 * AddPage() builds a page from a list of Deeds and passes the typed number to whichever is
 * pressed. The deeds call the activities' singletons and drop what these return, so a refusal
 * shows only in that the text stays as it was.
 */
#include "waiting/liveops/ActivityPages.h"
#include "engine/JsonLines.h"
#include "engine/Text.h"
#include "liveops/activities/Activity_CycleGift.h"
#include "ui/DevPages.h"
#include "ui/Parts.h"
#include "waiting/liveops/Activity_SignIn.h"
#include "waiting/liveops/Activity_TaskPass.h"

namespace {
// One button: its object's name, its caption and what it does. The typed number is passed even to
// a deed that ignores it.
struct Deed {
    const char *name, *text;
    std::function<void(int number)> act;
};
// What is saved of it on the left, all its buttons on the right, with a number to type if they want one.
void AddPage(std::string name, std::function<std::string()> read, std::string hint, std::vector<Deed> deeds) {
    DevPages::Add(std::move(name), [=](Panel& container, Rect room) {
        std::vector<Rect> halves = room.Columns(2, 60);
        Reading& state = container.Add<Reading>("label_State", halves[0], read);
        state.caption.style = Skin::Dark(Skin::Note, TextStyle::Align::Left);
        // Shared by the field and the buttons, whose callbacks outlive this function. It starts at
        // 0 whenever the page is built, and text that is no number sets it back to 0; as a day to
        // make up for, 0 is refused.
        const auto number = std::make_shared<int>(0);
        if (!hint.empty())
            container.Add<Field>("input_Number", halves[1].CutTop(Field::Height, Skin::Cards), hint).onChange =
                [=](const std::string& typed) { *number = Text::ToWhole<int>(typed).value_or(0); };
        // Each button takes its strip from what is left of the column, so they follow the field,
        // or begin at the top without one.
        for (const Deed& deed : deeds)
            container.Add<PushButton>(deed.name, halves[1].CutTop(96, Skin::Cards), Look::Sky, deed.text).onClick =
                [=] { deed.act(*number); };
    });
}
// Handed over as a function and not as a text, so that the page can ask for the present state
// again.
template <class T> std::string SavedOf() {
    return WriteLines(T::Instance().GetCloudData());
}
} // namespace

void AddActivityPages() {
    using Calendar = Activity_SignIn;
    using Pass = Activity_TaskPass;
    using Gifts = Activity_CycleGift;
    AddPage("SignIn", SavedOf<Calendar>, "A day, or a total",
            {{"btn_Today", "Sign in today", [](int) { Calendar::Instance().TrySignInNow(); }},
             {"btn_MissDay", "Make up for that day", [](int day) { Calendar::Instance().TrySignInAtMissDay(day); }},
             {"btn_Total", "Collect for that total",
              [](int total) { Calendar::Instance().TryCollectCumulativeReward(total); }}});
    // Counts for each task of type "merge" whose target is "flower" or empty.
    AddPage("TaskPass", SavedOf<Pass>, "",
            {{"btn_Merge", "Merge a flower", [](int) { Pass::Instance().AddTaskFinishCount("merge", "flower", 1); }},
             {"btn_Buy", "Buy the pass", [](int) { Pass::Instance().OnBuyPassComplete(); }}});
    AddPage("CycleGift", [] { return "Next: " + std::to_string(Gifts::Instance().Gifts().currentIndex); }, "Which one",
            {{"btn_Take", "Take it", [](int index) { Gifts::Instance().ClaimReward(index); }}});
}
