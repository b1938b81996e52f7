#pragma once
#include "definitions/Table.h"

// A lesson as it stands in guide.json: its steps, one after the other.
class UI_TutorAtomData {
public:
    static constexpr SheetInfo Sheet{.name = "guide", .required = false};
    const std::string& Key() const { return Name; }
    void Read(const SheetRow& cell);

    std::string Name;
    std::string tutorAnimatorName; // of a picture, see LessonPicture
    // It begins over open panels. Otherwise they close first.
    bool allowUIwhenTutor = false;
    std::vector<Json> steps;
};
