#pragma once
#include "definitions/Table.h"

// Somebody who speaks in the talks of the story, by the name that they have for him: "Mayor Annika".
struct Person {
    std::string Name;
    std::string NameTerm;     // what the player reads
    std::string Figure;       // a picture: "NPC_A_Dialog"
    std::uint32_t Colour = 0; // of the tag with his name

    static constexpr SheetInfo Sheet{.name = "People"};
    const std::string& Key() const { return Name; }
    void Read(const SheetRow& cell) {
        cell("Name", Name);
        cell("Key - Name", NameTerm);
        cell("Figure", Figure);
        Colour = std::uint32_t(std::stoul("0" + cell.GetString("Colour"), nullptr, 16));
    }
    static const Person* OfFigure(std::string_view figure) {
        const auto& all = Table<Person>::All();
        const auto found = std::ranges::find(all, figure, &Person::Figure);
        return found == all.end() ? nullptr : *found;
    }
};
