#pragma once
#include "board/DrawnObject.h"
#include "board/SmallBoard.h"
#include "definitions/MatchObjectDefinition.h"
#include "definitions/MatchRecipe.h"
#include "engine/Files.h"
#include "engine/RunSettings.h"
#include "Frames.h"
#include "persistence/ObjectRecord.h"
#include "QuietRun.h"

// A small board with a few kinds of things on it, and a hand that drags them.
//     Egg > Chick > Hen > Queen, of which there is only one; Stone merges with nothing, Rock stays where it is;
//     Brick > House, which covers four cells; a Barn covers six; Bird > Flock, which needs no cell and is the only one.
//     A Coin may be worth more or less than others, a Vase can be hit and sold, an Orb is full of coins;
//     NPC_EN_Lily is at home NPC_Lily; NPC_EN_Rose is a visitor everywhere.
struct SmallGarden : testing::Test {
    explicit SmallGarden(const std::vector<std::string>& land = {"oooooo", "oooooo", "oooooo", "oooooo", "sooooo"})
        : land(land), board((LoadThings(), land)) {}

    static void LoadThings() {
        const Files::Path folder = testing::TempDir() + "garden" + std::to_string(getpid());
        Files::Write(folder / "areas.json", R"(["home"])");
        Files::Write(folder / "home/Combos_Pellimar.json", R"([
            {"Match Input Item": "Egg", "Default Output": "Chick"}, {"Match Input Item": "Chick", "Default Output": "Hen"},
            {"Match Input Item": "Hen", "Default Output": "Queen"}, {"Match Input Item": "Brick", "Default Output": "House"},
            {"Match Input Item": "Dream", "Default Output": ""}, {"Match Input Item": "Bird", "Default Output": "Flock"}])");
        Files::Write(folder / "home/Object_Definitions_Pellimar.json", R"([
            {"Prefab": "Egg", "Code": 1, "Key - Chain": "hen", "Chain Order": 1, "Can Drag": "x", "Saves": "x"},
            {"Prefab": "Chick", "Code": 2, "Key - Chain": "hen", "Chain Order": 2, "Can Drag": "x", "Saves": "x"},
            {"Prefab": "Hen", "Code": 3, "Key - Chain": "hen", "Chain Order": 3, "Can Drag": "x", "Saves": "x"},
            {"Prefab": "Queen", "Code": 4, "Key - Chain": "hen", "Chain Order": 4, "Can Drag": "x", "Saves": "x", "Is Unique?": "x"},
            {"Prefab": "Stone", "Code": 5, "Can Drag": "x", "Saves": "x", "Categories": "[\"stone\"]"},
            {"Prefab": "Rock", "Code": 6, "Can Select": "x", "Saves": "x"},
            {"Prefab": "Brick", "Code": 7, "Key - Chain": "house", "Chain Order": 1, "Can Drag": "x", "Saves": "x"},
            {"Prefab": "House", "Code": 8, "Key - Chain": "house", "Chain Order": 2, "Can Drag": "x", "Saves": "x", "W": 2, "H": 2, "CreateRewards1": "Coins,5"},
            {"Prefab": "Dream", "Code": 9, "Can Drag": "x"},
            {"Prefab": "Boost_CR", "Code": 10, "Key - Chain": "boost", "Chain Order": 1, "Can Drag": "x", "Saves": "x"},
            {"Prefab": "Barn", "Code": 12, "Can Drag": "x", "Saves": "x", "W": 3, "H": 2},
            {"Prefab": "Bird", "Code": 13, "Can Drag": "x", "Saves": "x", "Off-Grid": "x"},
            {"Prefab": "Flock", "Code": 14, "Can Drag": "x", "Saves": "x", "Off-Grid": "x", "Is Unique?": "x"},
            {"Prefab": "NPC_EN_Lily", "Code": 15, "Can Drag": "x", "Saves": "x"},
            {"Prefab": "NPC_EN_Rose", "Code": 16, "Can Drag": "x", "Saves": "x"},
            {"Prefab": "NPC_Lily", "Code": 17, "Can Drag": "x", "Saves": "x"},
            {"Prefab": "Coin", "Code": 18, "Can Drag": "x", "Saves": "x", "Categories": "[\"Coins\"]", "Strength": 25, "Uses Dynamic Strength": "x"},
            {"Prefab": "Vase", "Code": 19, "Can Drag": "x", "Saves": "x", "HP": 3, "Destroyed VFX": "StarBurst2D", "Sell Value": 10, "On Destroyed: Custom Function": "Shatter"},
            {"Prefab": "Orb", "Code": 20, "Can Drag": "x", "Saves": "x", "Categories": "[\"LootOrbs\"]", "On Tap: Create": "Coin", "On Tap: Creation Count": "2"},
            {"Prefab": "Temporary_Object_1x1", "Code": 11}])");
        const Files::Path content = std::exchange(RunSettings::Instance().content, folder);
        MatchRecipe::LoadData();
        MatchObjectDefinition::LoadData();
        RunSettings::Instance().content = content;
        std::filesystem::remove_all(folder);
    }

    std::string Errors() const {
        std::string texts;
        for (const auto& entry : run.errors.Entries()) texts += entry.text + "\n";
        return texts;
    }
    // Until everything that moves has come to rest.
    void Settle() { Frames(120); }

    // The level is left, and comes back from what was saved of its things.
    void Reload() {
        QZBinaryWriter writer;
        writer.Array(DrawnObject::GetSaveDataForAllDrawnObjects());
        Scene::Instance().Clear();
        run.NextLevel();
        board = SmallBoard(land);
        std::vector<SaveData_DrawnObject> records;
        QZBinaryReader(writer.Bytes()).Array(records);
        for (const auto& record : records) DrawnObject::LoadFromSave_Entity(record);
        Settle();
    }

    DrawnObject& Put(const std::string& name, int x, int y) {
        DrawnObject& made = *DrawnObject::Create(name);
        const MatchObjectDefinition& kind = *made.Definition();
        const MetaCell place(x, y, kind.WidthInTiles, kind.HeightInTiles);
        made.SetRootPosition(place.Center());
        made.OccupyMetaCell(place);
        return made;
    }
    // A row of equal things to the right of the place.
    void PutRow(const std::string& name, int x, int y, int count) {
        for (int i = 0; i < count; ++i) Put(name, x + i, y);
        Settle();
    }

    void HoldOver(DrawnObject& object, int x, int y, int frames = 20) {
        if (!object.Selected()) {
            object.Select();
            object.StartingDrag();
        }
        const MatchObjectDefinition& kind = *object.Definition();
        const WorldPoint finger =
            Board::MapGridToWorld({float(x) + float(kind.WidthInTiles) / 2, float(y) + float(kind.HeightInTiles) / 2});
        for (int i = 0; i < frames && object.Selected(); ++i) {
            const MetaCell target =
                board->InBounds(finger, true) ? board->GetForceMetaCell(finger, object) : MetaCell();
            object.UpdateDragOrClickTargetCell(target);
            object.SetUserDirectedOnGridSwoop(bool(target));
            if (!target && object.Dragging_CanBeMovedMOM())
                object.SetTargetMetaCell(board->GetForceMetaCell(finger, object));
            object.OnDrag({});
            Frames(1);
        }
    }
    void LetGo(DrawnObject& object) {
        object.PlayerDroppedFromDrag();
        object.Deselect();
    }
    void Drop(DrawnObject& object, int x, int y) {
        HoldOver(object, x, y);
        LetGo(object);
        Settle();
    }

    // "Chick 1, Egg 2": what stands on the board. Throws when a thing and its cells disagree.
    std::string Things() const {
        std::map<std::string, int> counts;
        for (const auto& object : DrawnObject::GetAllDrawnObjects()) {
            ++counts[object->GetPrefabName()];
            if (!object->GetMetaCell().IsFullyOccupiedBy(*object, true) || !object->Idle() ||
                (object->Position2D() - object->GetMetaCell().Center()).Length() > 0.001f)
                throw std::logic_error(object->ToString() + " doesn't rest on its place");
        }
        std::string text;
        for (const auto& [name, count] : counts)
            text += (text.empty() ? "" : ", ") + name + " " + std::to_string(count);
        return text;
    }
    std::string At(int x, int y) const {
        const Ref<DrawnObject> occupant = board->GetCell(x, y)->Occupant();
        return occupant ? occupant->GetPrefabName() : "";
    }

    QuietRun run;
    const std::vector<std::string> land;
    SmallBoard board;
};
