#include "tutorial/Lesson.h"
#include "tutorial/LessonStep.h"

// One step that nobody knows would leave the player in the middle of a lesson, so that one is left out.
void UI_TutorAtomData::Read(const SheetRow& cell) {
    cell("Name", Name);
    cell("tutorAnimatorName", tutorAnimatorName);
    cell("allowUIwhenTutor", allowUIwhenTutor);
    cell.Names("panels", panels);
    cell("mayDrag", mayDrag);
    if (cell.Has("ring")) cell.Pair("ring", ring.emplace().x, ring->y);
    cell("canWait", canWait);
    cell("next", next);
    cell("after", after);
    const std::string list = cell.GetString("dataList_");
    if (!list.empty()) steps = Json::Parse(list).Items();
    for (const Json& step : steps)
        if (const std::string kind = step.GetString("ShowInMenuName"); !LessonStep::Find(kind))
            throw BadRow("lesson " + Name + " has a step of no known kind: " + kind);
}
