/*
 * Turns a row of the mist sheet into numbers, so "Mist12" is found under key 12.
 */
#include "definitions/MistLandDefinition.h"

void MistLandDefinition::Read(const SheetRow& cell) {
    const std::string number = cell.GetString("UID"); // "Mist12", or 12
    UID = ConvertExtensions::Int(number.starts_with("Mist") ? Text::Replace(number, "Mist", "") : number);
    cell.Pair("Position", Xindex, Yindex);
    cell("MistMana", MistMana);
}
