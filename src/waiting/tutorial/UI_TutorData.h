#pragma once
#include "tutorial/Lesson.h"

// The lessons in the hands of who writes them: new ones, other names, copies, and all of it back into a file.
//     UI_TutorData lessons = UI_TutorData::GetData();
//     lessons.AddTutorAtomData("Kite", "flying the kite");
//     lessons.PrintSaveTutorDataToFile("guide.json");
class UI_TutorData {
public:
    static UI_TutorData GetData(); // all that the game has

    bool IsDataNameExist(std::string_view name) const { return Contains(lessons, name, &UI_TutorAtomData::Name); }
    // The lesson itself, to be changed; none of that name.
    UI_TutorAtomData* Find(std::string_view name);
    // False, and nothing changes, when the name is taken.
    bool AddTutorAtomData(const std::string& name, const std::string& description);
    // Both do nothing without a lesson of the first name, or when the other one is taken.
    void RenameTutorAtomData(std::string_view name, const std::string& to, const std::string& description);
    // With its steps, but without its picture, switches and rules.
    void CloneAndAddTutorAtomDataByName(std::string_view name, const std::string& to, const std::string& description);
    bool DeleteTutorData(std::string_view name);

    std::string ToText() const; // indented by four
    void PrintSaveTutorDataToFile(const std::filesystem::path& file) const;

private:
    std::vector<UI_TutorAtomData> lessons;
};
