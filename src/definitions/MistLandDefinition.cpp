#include "definitions/MistLandDefinition.h"

void MistLandDefinition::Read(const SheetRow& cell) {
    const std::string number = cell.GetString("UID"); // "Mist12", or 12
    UID = ConvertExtensions::Int(number.starts_with("Mist") ? Text::Replace(number, "Mist", "") : number);
    const std::string place = cell.GetString("Position");
    if (const auto parts = Text::Split(place, ','); parts.size() == 2) {
        Xindex = ConvertExtensions::Int(parts[0]);
        Yindex = ConvertExtensions::Int(parts[1]);
    }
    cell("MistMana", MistMana);
}
