/*
 * Reads the talks from their sheet, fits them to the guest of the moment and remembers when each
 * came up last. The definitions in the table stay as they were read; CopyToPlay changes a copy.
 */
#include "definitions/DialogDefinition.h"
#include "definitions/LiveEvent.h"
#include "definitions/Person.h"
#include "persistence/Prefs.h"

namespace {
constexpr const char* guest = "Event_Npc";
constexpr const char* host = "Julie";

// Part of the save: another form of the key would lose the times already stored.
std::string KeyOf(const DialogDefinition& dialog, const std::string& area) {
    return "lastPopupDialogTime" + dialog.DialogId + area;
}
} // namespace

void DialogDefinition::LoadData() {
    Table<Person>::LoadData();
    Table<DialogDefinition>::LoadData();
}
void DialogDefinition::Read(const SheetRow& cell) {
    cell("Id", DialogId);
    cell("LeftInner", LeftInner);
    cell("RightInner", RightInner);
    cell("LeftOuter", LeftOuter);
    cell("RightOuter", RightOuter);
    for (const char number : {'1', '2', '3', '4', '5', '6'}) {
        DialogContent line;
        cell(std::string("CharacterId_") + number, line.CharacterId);
        cell(std::string("Emotion_") + number, line.Emotion);
        cell(std::string("Message_") + number, line.Message);
        // Lines without a speaker are skipped, so Contents has no gaps even if the sheet does.
        if (!line.CharacterId.empty()) Contents.push_back(std::move(line));
    }
    cell("Lesson", Lesson);
    cell("Then", Then);
    cell("Rest", RestSeconds);
}

// An open event goes before NextGuest; if neither leads to a known person, Julie speaks.
std::string DialogDefinition::GetCurentEventNPCDialogName() {
    const LiveEvent* event = LiveEvent::Of(EventTypeID::Type_NpcEvnet);
    const Person* neighbour = Person::OfFigure(event ? event->banner : NextGuest());
    return neighbour ? neighbour->Name : host;
}

DialogDefinition DialogDefinition::CopyToPlay() const {
    DialogDefinition played = *this;
    const std::string name = GetCurentEventNPCDialogName();
    // If Julie stands in for the guest, the outer place stays empty, or she would be there twice.
    if (RightOuter == guest && RightInner == host) played.RightOuter = name == host ? "" : name;
    for (DialogContent& line : played.Contents)
        if (line.CharacterId == guest) line.CharacterId = name;
    return played;
}

std::optional<DateTime> DialogDefinition::GetLastPopupDialogTime(const std::string& area) const {
    return DateTime::Parse(PlayerDataPrefs::Instance().GetString(KeyOf(*this, area)));
}
void DialogDefinition::SetLastPopupDialogTime(DateTime utc, const std::string& area) const {
    PlayerDataPrefs::Instance().SetString(KeyOf(*this, area), utc.ToString());
}
