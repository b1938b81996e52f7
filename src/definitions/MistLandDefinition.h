#pragma once
#include "definitions/Table.h"

// A cell of the home garden under mist: where it lies, and how much dew lifts the mist. They open by their numbers.
class MistLandDefinition {
public:
    int UID = 0, Xindex = 0, Yindex = 0, MistMana = 0;

    static void LoadData() { Table<MistLandDefinition>::LoadData(); }
    static const MistLandDefinition* GetDefinition(int number) { return Table<MistLandDefinition>::Find(number); }
    static const std::vector<const MistLandDefinition*>& GetMistAreaValue() { return Table<MistLandDefinition>::All(); }

    static constexpr SheetInfo Sheet{
        .name = "Main_Mists",
        .repeatedText = "ERROR:MistLandDefinition Found two Match Object Definitions with the same Prefab Name! --> [",
    };
    int Key() const { return UID; }
    void Read(const SheetRow& cell);
};
