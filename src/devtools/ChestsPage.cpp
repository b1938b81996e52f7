/*
 * Tests the chances of chests by opening many of them and setting what came out beside what the
 * rows lead one to expect. BuildChestsPage makes a ChestRow for each thing that has a chest
 * definition. A row takes its lots and their average once, lays out a label for each expected
 * thing, and then draws a batch in each frame, so that the page stays usable while the numbers
 * settle.
 */
#include "definitions/ChestDefinition.h"
#include "definitions/MatchObjectDefinition.h"
#include "devtools/Pages.h"
#include "ui/DevPages.h"
#include "ui/Parts.h"

namespace {
// The first must be a multiple of the second, because Update stops only when the count is exactly
// met: 10000 / 200 makes 50 frames.
constexpr int wanted = 10000, atOnce = 200;

// One kind of chest. It opens some in each frame, until it has opened enough.
class ChestRow : public Pane {
public:
    // The chest must have a definition, since the pointer is followed unchecked; BuildChestsPage
    // asks first. The average is worked out from the lots, so that member has to stay declared
    // after them.
    explicit ChestRow(const MatchObjectDefinition& chest)
        : Pane(Skin::Style(Look::Card)),
          chest(chest),
          lots(ChestDefinition::GetDefinition(chest)->GetLots()),
          average(lots.Average(chest)) {}

    void Awake() override {
        Rect inside = Area().Moved(0, 3).Inside(20, 10);
        Rect left = inside.CutLeft(150, 16);
        Add<Label>("name", left.CutBottom(30)).caption = {chest.PrefabName, Skin::Dark(Skin::Tiny)};
        Add<Sprite>(chest.PrefabName, left, chest.PrefabName);
        std::vector<Rect> places = inside.Columns(12, 8);
        std::size_t i = 0;
        for (const auto& [name, expected] : average) {
            // There is room for twelve things. Further ones get no label, though they are still
            // drawn and counted.
            if (i == places.size()) break;
            Rect& place = places[i++];
            shares[name] = Add<Label>("share_" + name, place.CutBottom(56));
            Add<Sprite>(name, place, name);
        }
    }
    void Update() override {
        if (opened == wanted) return;
        for (int i = 0; i < atOnce; ++i)
            for (const std::string& name : lots.Draw(chest)) ++drawn[name];
        opened += atOnce;
        // Every name here came from the average, so at() finds it. A thing that was never drawn
        // gets a count of 0 from drawn[name].
        for (const auto& [name, share] : shares) {
            // What may be off by chance is a few times the root of the number.
            const float expected = average.at(name) * float(opened), off = std::abs(float(drawn[name]) - expected);
            // With 10000 expected the root is 100, so red begins beyond 501 off; with 100
            // expected, beyond 51. The 1 leaves room where hardly any are expected.
            const Colour colour = off > 5 * std::sqrt(expected) + 1 ? Rgb(0xD8362A) : Skin::Ink;
            share->caption = {PerChest(float(drawn[name])) + "\n" + PerChest(expected),
                              Skin::Dark(Skin::Tiny, TextStyle::Align::Centre, colour)};
        }
    }

private:
    // Rounded to hundredths: 1234 out of 10000 chests gives 0.12. It divides by the number opened,
    // so Update raises that before it calls this.
    std::string PerChest(float count) const { return Text::Of(std::round(count / float(opened) * 100) / 100); }
    const MatchObjectDefinition& chest;
    Lots lots;
    std::map<std::string, float> average;
    std::map<std::string, int> drawn;
    std::map<std::string, Ref<Label>> shares;
    int opened = 0;
};
} // namespace

void BuildChestsPage(Panel& container, Rect room) {
    container.Add<Label>("label", room.CutBottom(44, 10)).caption = {
        "What came out of " + Text::Of(wanted) +
            " chests of each kind, per chest; and below it what their rows promise",
        Skin::Dark(Skin::Note, TextStyle::Align::Left, Skin::Quiet)};
    Grid& grid = DevPages::AddList(container, room, 160);
    for (const MatchObjectDefinition* kind : MatchObjectDefinition::GetMap())
        if (ChestDefinition::GetDefinition(*kind)) grid.Add<ChestRow>(kind->PrefabName, grid.cell, *kind);
    grid.Reposition();
}
