/*
 * Describes each record once, in Fields, for both ways: the same template runs with an archive
 * that writes and with one that reads, and Archive::Reads tells them apart where it matters.
 * SaveData_Level is the outermost; its Fields goes down through board, cells, fog, camera, goals
 * and drawn objects. The order in which Fields names the members is their order in the stream, so
 * swapping two of them makes saved records unreadable or wrong. The ReadOldStream functions are
 * for an older layout with an order and sizes of its own.
 */
#pragma once
#include "engine/Run.h"
#include "foundation/FogGroupID.h"
#include "persistence/ObjectRecord.h"

// What is saved of an area: its board, its things, the view and the goals. The record stands under the area's id.

struct SaveData_DeathComponent {
    static constexpr const char* ReadError = "SaveData_DeathComponent ReadStream error!";
    int deadLevel = 0, HP_Target = 0, maxHP = 0, revivalPoints = 0;
    template <class Archive> void Fields(Archive& archive) {
        archive.Version(1);
        archive(deadLevel, HP_Target, maxHP, revivalPoints);
    }
};

// It has no version of its own, so a change of these fields has to go by the version of the cell
// around it.
struct SaveData_Keyhole {
    bool isUnlocked = false;
    FogGroupID keyedFogGroupId = FogGroupID::NONE;
    std::string keyObjectPrefabName;
    template <class Archive> void Fields(Archive& archive) {
        archive(isUnlocked, keyedFogGroupId, keyObjectPrefabName);
    }
};

struct SaveData_Cell {
    static constexpr const char* ReadError = "SaveData_Cell ReadStream error!";
    int xIndex = 0, yIndex = 0;
    std::optional<SaveData_DeathComponent> death;
    std::optional<SaveData_Keyhole> keyhole;

    // The line between keeps places apart: 1, 11 is "1_11" and 11, 1 is "11_1".
    static std::string GetGuidForIndex(int x, int y) { return std::to_string(x) + "_" + std::to_string(y); }

    template <class Archive> void Fields(Archive& archive) {
        const int version = archive.Version(2);
        archive(xIndex, yIndex);
        archive.Optional(death);
        // A cell of version 1 ends before the keyhole. Asking for one there would take the bytes
        // of whatever comes next.
        if (version > 1) archive.Optional(keyhole);
    }
    // Without its place, which stood before it.
    static SaveData_Cell ReadOldStream(QZBinaryReader& reader, int x, int y);

    // ---- Nothing uses it yet
    std::string GUID() const { return GetGuidForIndex(xIndex, yIndex); }
};

struct SaveData_FogMap {
    static constexpr const char* ReadError = "SaveData_FogMap ReadStream error!";
    int width = 0, height = 0;
    std::vector<FogGroupID> groups; // column by column, a byte each
    template <class Archive> void Fields(Archive& archive) {
        archive.Version(1);
        archive(width, height);
        // When writing, this is what goes out. When reading, Bytes puts the saved text in its
        // place, and CreateFogMapFromIDList tests it against width and height, which therefore
        // have to come first: 50 by 38 needs 1900 bytes.
        std::string ids = GetByteListOfFogMapIDs();
        archive.Bytes(ids);
        if constexpr (Archive::Reads) CreateFogMapFromIDList(ids);
    }
    std::string GetByteListOfFogMapIDs() const;
    void CreateFogMapFromIDList(std::string_view ids);
    static SaveData_FogMap ReadOldStream(QZBinaryReader& reader);
};

struct SaveData_Board {
    static constexpr const char* ReadError = "[SaveData_Board] ReadStream error!";
    std::vector<SaveData_Cell> cells; // only those without fog
    SaveData_FogMap fogMap;
    template <class Archive> void Fields(Archive& archive) {
        archive.Version(1);
        // Cells first, then the fog; the old layout has them the other way round.
        archive.Array(cells);
        archive(fogMap);
    }
    // The garden as it was saved once. None when it can't be read.
    static std::optional<SaveData_Board> ReadOldStream(QZBinaryReader& reader);
};

struct SaveData_Camera {
    static constexpr const char* ReadError = "SaveData_Camera ReadStream error!";
    Vec3 position;
    float orthographicSize = 0;
    template <class Archive> void Fields(Archive& archive) {
        archive.Version(std::uint8_t(1));
        archive(position, orthographicSize);
    }
};

// Events keep their goals in this type as well, but SaveData_Event writes those as JSON under
// names of its own. A new member has to be added there, too, or events lose it.
struct SaveData_Goal {
    static constexpr const char* ReadError = "SaveData_Goal ReadStream error!";
    std::string localID;
    int timesDoneSoFar = 0;
    bool completed = false, everViewed = false;
    template <class Archive> void Fields(Archive& archive) {
        archive.Version(2);
        archive(localID, timesDoneSoFar, completed, everViewed);
    }
};

struct SaveData_Level {
    static constexpr const char* ReadError = "[SaveData_Level] ReadStream error!";
    // The record of the area that is being built; none on a first visit.
    inline static PerLevel<std::optional<SaveData_Level>> CurrentLoadedData;

    SaveData_Board board;
    SaveData_Camera camera;
    // Stays at -1 until a record or the game sets it.
    int mapVersion = -1;
    std::vector<SaveData_Goal> goals;
    std::vector<SaveData_DrawnObject> drawnObjects;
    template <class Archive> void Fields(Archive& archive) {
        // What Version returns isn't used here. A member that is added needs a higher number and a
        // test of the one that was read, as SaveData_Cell does for its keyhole.
        archive.Version(8);
        // Board and camera bring versions of their own, so they can grow without a new number
        // here.
        archive(board, camera, mapVersion);
        archive.Array(goals);
        archive.Array(drawnObjects);
    }
};
