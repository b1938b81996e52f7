/*
 * Reads one slot of the market from its row.
 */
#include "definitions/MarketDefinition.h"

void MarketDefinition::Read(const SheetRow& cell) {
    Id = int(cell.Position()); // as games have it that were saved before slots had numbers
    cell("Slot", Id);
    cell.OrNone("TabType", Tab);
    cell("GameFieldType", GameFieldType);
    cell("UnlockLevel", UnlockLevel);
    RangeI amount;
    cell("Amount", amount);
    // Equal ends mean a fixed number: 3 to 3 sets Amount to 3, while 2 to 5 leaves Amount at 0 and
    // fills MinAmout and MaxAmout.
    if (amount.Min == amount.Max)
        Amount = amount.Min;
    else
        std::tie(MinAmout, MaxAmout) = std::tie(amount.Min, amount.Max);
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
