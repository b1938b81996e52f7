#pragma once
#include "definitions/Table.h"
#include "engine/Hook.h"
#include "foundation/DateTime.h"

// A talk of the story: who stands where, and what is said.
class DialogDefinition {
public:
    struct DialogContent {
        std::string CharacterId, Emotion, Message; // the message is a term
    };

    std::string DialogId;
    std::string LeftInner, RightInner, LeftOuter, RightOuter; // empty: nobody
    std::vector<DialogContent> Contents;
    std::string Lesson;         // begins when it was told
    std::string Then;           // the talk that follows
    int RestSeconds = 0;        // without another talk, as it leads the player elsewhere
    float OverrideHideTime = 0; // seconds that whoever plays it may leave before it goes

    static void LoadData(); // with the people who speak
    static const DialogDefinition* GetDefinition(const std::string& id) { return Table<DialogDefinition>::Find(id); }

    // As it is played now: the guest of the neighbours' islands takes his part.
    DialogDefinition CopyToPlay() const;
    // Who invites to the island that is open, or comes next.
    static std::string GetCurentEventNPCDialogName();
    // While nobody invites: the figure of the next one, "NPC_S_Dialog". Empty: nobody knows him.
    inline static const Hook<std::string()> NextGuest{[] { return std::string(); }};

    // When it came up by itself last, in an area: "Home", "Event". None: never.
    std::optional<DateTime> GetLastPopupDialogTime(const std::string& area) const;
    void SetLastPopupDialogTime(DateTime utc, const std::string& area) const;

    static constexpr SheetInfo Sheet{
        .name = "Dialogs",
        .repeatedText = "ERROR:DialogDefinition Found two Match Object Definitions with the same Prefab Name! --> [",
    };
    const std::string& Key() const { return DialogId; }
    void Read(const SheetRow& cell);
};
