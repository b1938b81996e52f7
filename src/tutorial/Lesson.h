#pragma once
#include "definitions/Table.h"
#include "foundation/IntVector2.h"

// A lesson as it stands in guide.json: its steps, one after the other.
class UI_TutorAtomData {
public:
    static constexpr SheetInfo Sheet{.name = "guide", .required = false};
    const std::string& Key() const { return Name; }
    void Read(const SheetRow& cell);

    std::string Name, Description;
    bool allowUIShow = false;      // kept for who writes lessons
    std::string tutorAnimatorName; // of a picture, see LessonPicture
    // It begins over open panels. Otherwise they close first.
    bool allowUIwhenTutor = false;
    // Those that it works with: only they open meanwhile, and without them it can't begin.
    std::vector<std::string> panels;
    // Off: what is taken up stays where it is.
    bool mayDrag = true;
    // Where the ring puzzle lies that it leads to.
    std::optional<IntVector2> ring;
    // It is about something that the player finds by himself, too: it comes in a calm minute.
    bool canWait = false;
    // The lesson that follows, so many seconds after it.
    std::string next;
    float after = 0;
    std::vector<Json> steps;

    // ---- Nothing uses it yet
    Json GetDict() const; // as it stands in guide.json
};
