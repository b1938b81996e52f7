/*
 * Lets testers change and inspect the board by typed commands. InstallBoardCommands enters the
 * handlers with DevTools; a handler reads its text, checks it against the board and then calls the
 * same methods as the game itself. Bad input is answered with an exception whose text says what
 * was wrong. Cells are written as x,y throughout and read in one place.
 */
#include "board/Commands.h"
#include "board/Board.h"
#include "board/CameraManager.h"
#include "board/DrawnObject.h"
#include "definitions/MatchObjectDefinition.h"
#include "engine/Screen.h"
#include "foundation/DevTools.h"
#include "foundation/EnumNames.h"
#include "motion/Effects.h"
#include "motion/SkeletonAnimator.h"

namespace {
// "24,6"
std::pair<int, int> ReadCell(std::string_view text) {
    const auto cell = Text::Split(text, ',');
    const auto x = Text::ToWhole<int>(cell.front()), y = Text::ToWhole<int>(cell.back());
    // The count is checked as well as the numbers, since front and back would also accept "24" as
    // 24,24 and "1,2,3" as 1,3.
    if (cell.size() != 2 || !x || !y) throw std::invalid_argument("a cell is written as 24,6");
    return {*x, *y};
}
// "PR_C1 24,6"
void PutThing(const std::string& text) {
    // The name ends at the first space, and what follows it is read as the cell.
    const std::string name = text.substr(0, text.find(' '));
    const MatchObjectDefinition* kind = MatchObjectDefinition::GetDefinition(name);
    if (!kind) throw std::invalid_argument("there is no thing \"" + name + "\"");
    const auto [x, y] = ReadCell(std::string_view(text).substr(name.size()));
    const MetaCell place(x, y, kind->WidthInTiles, kind->HeightInTiles);
    // All checks come before Create, so a refused command leaves no thing behind. The place covers
    // the full width and height of the kind, not just the cell that was typed.
    if (!place || !place.MeetsRequirements(PlaceSearch())) throw std::runtime_error("the place isn't free");
    const Ref<DrawnObject> thing = DrawnObject::Create(name);
    thing->SetRootPosition(place.Center());
    // Kinds that need no cell are only set down at that position and leave the cells free.
    if (kind->RequiresCellPlacement) thing->OccupyMetaCell(place);
}
void TakeThing(const std::string& text) {
    const auto [x, y] = ReadCell(text);
    const Ref<Cell> cell = Board::Current()->GetCell(x, y);
    if (!cell || !cell->Occupied()) throw std::runtime_error("nothing stands there");
    cell->Occupant()->DestroyDrawnObject(DeathReasonID::CheatUsed);
}
void ClearFog(const std::string& group) {
    const FogGroupID id = ToFogGroupID(group);
    // NONE stands for a name that isn't known, so it can't be cleared itself.
    if (id == FogGroupID::NONE) throw std::invalid_argument("no part of the fog is called \"" + group + "\"");
    Board::Current()->ClearFog(id);
}
// All that live do the same, or an effect is seen in the middle of the screen.
void PlayMotion(const std::string& name) {
    for (const Ref<DrawnObject>& thing : DrawnObject::GetAllDrawnObjects())
        if (const auto animator = thing->GetObject().Get<Component_SkeletonAnimator>()) animator->PlayAnimation(name);
}
void PlayEffect(const std::string& name) {
    Effects::Play(name, View::Instance().centre);
}
// "24,6 2". Areas have no such land today, so its levels come with it.
void KillLand(const std::string& text) {
    // Fills the table only while it is empty, so levels that an area brought are kept. The table
    // is shared by all cells, and what is entered here stays for later commands. Level 10 has no
    // RevivalScore and so pays nothing.
    if (Cell::DeadLevels->empty())
        *Cell::DeadLevels = {{1, {.HP = 10, .RevivalScore = 1, .saturation = 0.5f, .brightness = 0.92f}},
                             {2, {.HP = 25, .RevivalScore = 3, .saturation = 0.3f, .brightness = 0.8f}},
                             {3, {.HP = 60, .RevivalScore = 8, .saturation = 0.15f, .brightness = 0.68f}},
                             {10, {.HP = 1000, .saturation = 0, .brightness = 0.5f}}};
    const auto words = Text::Split(text, ' ');
    const auto [x, y] = ReadCell(words.front());
    const Ref<Cell> cell = Board::Current()->GetCell(x, y);
    // A cell alone means level 1; with "24,6 2" the land gets level 2 and its 25 HP. A second word
    // that isn't a whole number leaves level empty and is refused below.
    const auto level = words.size() == 2 ? Text::ToWhole<int>(words.back()) : 1;
    if (!cell || !level || !Cell::DeadLevels->contains(*level)) throw std::invalid_argument("no such land or level");
    cell->Die(*level);
}
void HealLand(const std::string& text) {
    const auto words = Text::Split(text, ' ');
    const auto [x, y] = ReadCell(words.front());
    const Ref<Cell> cell = Board::Current()->GetCell(x, y);
    const auto strength = Text::ToWhole<int>(words.back());
    // With a single word, front and back are the same, so the count of words is checked too.
    if (!cell || !cell->Dead() || words.size() != 2 || !strength) throw std::invalid_argument("there is no dead land");
    // Goes the way of a real spark: 14 on land with 25 HP leaves 11, and the display follows over
    // the next moments. More than is needed brings the land to life and leaves the surplus over.
    cell->HitByLifeParticle(*strength);
}
Json TellThings() {
    Json::List things;
    // Walks the live list whenever it is asked, so the answer shows the board at that moment.
    for (const Ref<DrawnObject>& thing : DrawnObject::GetAllDrawnObjects())
        things.push_back(Json::Object{{"name", thing->GetPrefabName()},
                                      {"cell", Json::List{thing->GetMetaCell().X(), thing->GetMetaCell().Y()}},
                                      {"state", EnumNames<MatchStateID>::Of(thing->State())}});
    return things;
}
} // namespace

void InstallBoardCommands() {
    DevTools::AddCommand("put", "a thing on a cell: PR_C1 24,6", PutThing);
    DevTools::AddCommand("take", "away what stands on a cell: 24,6", TakeThing);
    DevTools::AddCommand("fog", "a part of it goes: A4", ClearFog);
    DevTools::AddCommand("dead", "land that has to be healed, of level 1, 2, 3, or 10 for good: 24,6 2", KillLand);
    DevTools::AddCommand("heal", "dead land by so much: 24,6 14", HealLand);
    // The current board is looked up when the command runs, not when it is entered.
    DevTools::AddCommand("sort", "gathers equal things", [] { Board::Current()->DrawnObjectAutoSort(); });
    DevTools::AddCommand("play", "a motion of all that live: hop", PlayMotion);
    DevTools::AddCommand("zoom", "so many tenths of a cell are seen above the middle: 70",
                         [](int tenths) { CameraManager::SetZoom(float(tenths) / 10); });
    DevTools::AddCommand("look", "the middle of the screen goes to a cell: 24,6", [](const std::string& text) {
        const auto [x, y] = ReadCell(text);
        // Half a cell is added so that the middle of the cell, not its corner, comes to the middle
        // of the screen.
        CameraManager::SetPosition(Board::MapGridToWorld({float(x) + 0.5f, float(y) + 0.5f}));
    });
    DevTools::AddCommand("effect", "in the middle of the screen: ConfettiBlastRainbow", PlayEffect);
    DevTools::AddState("objects", TellThings);
}
