/*
 * Holds an editable copy of the game's lessons and writes it out as text. GetData fills the copy,
 * the other methods change it by name, and ToText turns each lesson into a row. Nothing reaches a
 * file until PrintSaveTutorDataToFile is called.
 */
#include "waiting/tutorial/UI_TutorData.h"
#include "engine/Files.h"
#include "engine/JsonLines.h"

UI_TutorData UI_TutorData::GetData() {
    UI_TutorData data;
    for (const UI_TutorAtomData* lesson : Table<UI_TutorAtomData>::All()) data.lessons.push_back(*lesson);
    return data;
}
UI_TutorAtomData* UI_TutorData::Find(std::string_view name) {
    const auto found = std::ranges::find(lessons, name, &UI_TutorAtomData::Name);
    return found == lessons.end() ? nullptr : &*found;
}
bool UI_TutorData::AddTutorAtomData(const std::string& name, const std::string& description) {
    if (IsDataNameExist(name)) return false;
    UI_TutorAtomData& lesson = lessons.emplace_back();
    lesson.Name = name;
    lesson.Description = description;
    return true;
}
void UI_TutorData::RenameTutorAtomData(std::string_view name, const std::string& to, const std::string& description) {
    UI_TutorAtomData* lesson = Find(name);
    // A lesson may keep its own name, so that its description alone can be changed.
    if (!lesson || (name != to && IsDataNameExist(to))) return;
    lesson->Name = to;
    lesson->Description = description;
}
void UI_TutorData::CloneAndAddTutorAtomDataByName(std::string_view name, const std::string& to,
                                                  const std::string& description) {
    const UI_TutorAtomData* lesson = Find(name);
    if (!lesson) return;
    // Copied before the lesson is added: emplace_back may move the vector's elements, and the
    // pointer from Find would then point to freed memory.
    const std::vector<Json> steps = lesson->steps;
    if (AddTutorAtomData(to, description)) lessons.back().steps = steps;
}
bool UI_TutorData::DeleteTutorData(std::string_view name) {
    return std::erase_if(lessons, [&](const UI_TutorAtomData& lesson) { return lesson.Name == name; }) > 0;
}

std::string UI_TutorData::ToText() const {
    Json::List rows;
    for (const UI_TutorAtomData& lesson : lessons) rows.push_back(lesson.GetDict());
    return WriteLines(Json(std::move(rows))) + "\n";
}
void UI_TutorData::PrintSaveTutorDataToFile(const std::filesystem::path& file) const {
    Files::Write(file, ToText());
}
