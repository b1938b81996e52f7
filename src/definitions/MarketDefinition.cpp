#include "definitions/MarketDefinition.h"

void MarketDefinition::Read(const SheetRow& cell) {
    Id = int(cell.Position());
    cell.OrNone("TabType", Tab);
    cell("GameFieldType", GameFieldType);
    cell("UnlockLevel", UnlockLevel);
    const std::string amount = cell.GetString("Amount");
    if (const auto parts = Text::Split(amount, ','); parts.size() == 2) {
        MinAmout = ConvertExtensions::Int(parts[0]);
        MaxAmout = ConvertExtensions::Int(parts[1]);
    } else
        cell("Amount", Amount);
    cell("Prefab", Weight_Uid);
    cell("Price", Price);
    cell.OrNone("RandomType", Random);
    cell("IsPermanent", IsPermanent);
    cell("Icon", Icon);
    cell("Capacity", Capacity);
    cell("Bundle", Bundle);
    cell("Name", Name);
    cell("Description", Description);
}
