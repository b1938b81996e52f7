#include "waiting/tutorial/UI_TutorData.h"
#include "engine/Files.h"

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
    if (!lesson || (name != to && IsDataNameExist(to))) return;
    lesson->Name = to;
    lesson->Description = description;
}
void UI_TutorData::CloneAndAddTutorAtomDataByName(std::string_view name, const std::string& to,
                                                  const std::string& description) {
    const UI_TutorAtomData* lesson = Find(name);
    if (!lesson) return;
    const std::vector<Json> steps = lesson->steps;
    if (AddTutorAtomData(to, description)) lessons.back().steps = steps;
}
bool UI_TutorData::DeleteTutorData(std::string_view name) {
    return std::erase_if(lessons, [&](const UI_TutorAtomData& lesson) { return lesson.Name == name; }) > 0;
}

namespace {
void Indent(const Json& value, std::string& text, std::size_t depth) {
    const bool isList = value.IsList();
    if ((!isList && !value.IsObject()) || value.IsNullOrEmpty()) return void(text += value.Write());
    const auto line = [&](std::size_t spaces) { text += "\n" + std::string(4 * spaces, ' '); };
    text += isList ? '[' : '{';
    bool isFirst = true;
    const auto begin = [&] {
        if (!std::exchange(isFirst, false)) text += ',';
        line(depth + 1);
    };
    for (const Json& item : value.Items()) {
        begin();
        Indent(item, text, depth + 1);
    }
    for (const auto& [name, member] : value.Members()) {
        begin();
        text += Json(name).Write() + ": ";
        Indent(member, text, depth + 1);
    }
    line(depth);
    text += isList ? ']' : '}';
}
} // namespace
std::string UI_TutorData::ToText() const {
    Json::List rows;
    for (const UI_TutorAtomData& lesson : lessons) rows.push_back(lesson.GetDict());
    std::string text;
    Indent(Json(std::move(rows)), text, 0);
    return text + "\n";
}
void UI_TutorData::PrintSaveTutorDataToFile(const std::filesystem::path& file) const {
    Files::Write(file, ToText());
}
