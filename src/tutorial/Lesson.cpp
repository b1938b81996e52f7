/*
 * Reads a lesson from its row of the guide sheet and builds the same kind of row from its fields.
 * Both directions spell out the column names, so a new column has to be entered in each of them.
 */
#include "tutorial/Lesson.h"
#include "tutorial/LessonStep.h"

// One step that nobody knows would leave the player in the middle of a lesson, so that one is left out.
void UI_TutorAtomData::Read(const SheetRow& cell) {
    cell("Name", Name);
    cell("Description", Description);
    cell("allowUIShow", allowUIShow);
    cell("tutorAnimatorName", tutorAnimatorName);
    cell("allowUIwhenTutor", allowUIwhenTutor);
    cell.Names("panels", panels);
    cell("mayDrag", mayDrag);
    // The optional is filled only if the row has the column; whether it is set tells if the lesson
    // leads to a ring puzzle.
    if (cell.Has("ring")) cell.Pair("ring", ring.emplace().x, ring->y);
    cell("canWait", canWait);
    cell("next", next);
    cell("after", after);
    const std::string list = cell.GetString("dataList_");
    if (!list.empty()) steps = Json::Parse(list).Items();
    // The check runs over all steps, and the first unknown kind throws, with the lesson's name in
    // the message.
    for (const Json& step : steps)
        if (const std::string kind = step.GetString("ShowInMenuName"); !LessonStep::Find(kind))
            throw BadRow("lesson " + Name + " has a step of no known kind: " + kind);
}

// Rules of its own only where it has some.
Json UI_TutorAtomData::GetDict() const {
    Json::Object row{{"Name", Name},
                     {"Description", Description},
                     {"tutorAnimatorName", tutorAnimatorName},
                     {"allowUIwhenTutor", allowUIwhenTutor},
                     {"allowUIShow", allowUIShow}};
    std::string names;
    // The comma goes before each name but the first: A and B become "A,B".
    for (const std::string& panel : panels) names += (names.empty() ? "" : ",") + panel;
    if (!names.empty()) row.emplace_back("panels", names);
    if (!mayDrag) row.emplace_back("mayDrag", false);
    if (ring) row.emplace_back("ring", std::to_string(ring->x) + "," + std::to_string(ring->y));
    if (canWait) row.emplace_back("canWait", true);
    if (!next.empty()) row.emplace_back("next", next);
    if (after != 0) row.emplace_back("after", after);
    row.emplace_back("dataList_", Json(Json::List(steps)));
    return row;
}
