#include "definitions/ChestDefinition.h"

void ChestDefinition::Read(const SheetRow& cell) {
    cell("Uid", templateId);
    cell("Index", index);
    cell("Score", Score);
    cell("ProductionAmount", ProductionAmount);
    cell("ResourcesAmount", ResourcesAmount);
    cell("CharactersAmount", CharactersAmount);
    if (cell.Has("EventnpcAmount")) {
        const std::string text = cell.GetString("EventnpcAmount");
        const auto parts = Text::Split(text, ',');
        EventNpcAmout.emplace();
        if (parts.size() == 2) EventNpcAmout = {ConvertExtensions::Int(parts[0]), ConvertExtensions::Int(parts[1])};
    }
    cell("PieceAmount", PieceAmount);
    cell.Numbered("PieceWeights", 10, PieceWeights);
}
