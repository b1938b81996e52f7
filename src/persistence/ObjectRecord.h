/*
 * Lays out what a board object keeps between runs, with one Fields per record serving both reading
 * and writing. A drawn object holds shares that may be absent and one kind record, and the archive
 * goes down into them in the order of the calls. On reading, SetKind first puts a fresh record
 * into kind, then the visit fills it. No field is named in a stream, so another order or type is
 * another format.
 */
#pragma once
#include "foundation/Geometry.h"
#include "persistence/Stream.h"
#include <variant>

// What is saved of a thing on the board. Times are seconds of a TimeStamp; 0 where nothing runs.

struct SaveData_LootBundle {
    // The reader logs this when Fields throws and then passes the error on, so a damaged nested
    // record logs its own text first and that of the record around it after.
    static constexpr const char* ReadError = "SaveData_LootBundle ReadStream error!";
    std::vector<std::string> lootPrefabNames;
    int originCount = 0; // how many there were at first
    bool HasLoot() const { return !lootPrefabNames.empty(); }
    // Two names "a" and "bc" take 17 bytes: version 4, count 4, the texts 2 and 3, originCount 4.
    template <class Archive> void Fields(Archive& archive) {
        archive.Version(2);
        archive.Array(lootPrefabNames);
        archive(originCount);
    }
};

struct SaveData_BuildObject {
    static constexpr const char* ReadError = "SaveData_BuildObject ReadStream error!";
    std::uint64_t buildAppointmentFinishTime = 0;
    int curentSourceCount = 0;
    bool isUseWorker = false;
    template <class Archive> void Fields(Archive& archive) {
        // The version that comes back is not looked at here. A further field needs a higher number
        // and a test on the result, as SaveData_DrawnObject does with limitedTaps.
        archive.Version(2);
        archive(buildAppointmentFinishTime, curentSourceCount, isUseWorker);
    }
};

struct SaveData_ObstacleObject {
    static constexpr const char* ReadError = "SaveData_ObstacleObject ReadStream error!";
    int curentIndex = 0; // the step of the clearing
    std::uint64_t clearTimer = 0;
    template <class Archive> void Fields(Archive& archive) {
        archive.Version(2);
        archive(curentIndex, clearTimer);
    }
};

struct SaveData_CastleObject {
    static constexpr const char* ReadError = "SaveData_CastleObject ReadStream error!";
    int curentLevel = 0, exp = 0;
    std::uint64_t delayToCollectTime = 0, collectTime = 0;
    template <class Archive> void Fields(Archive& archive) {
        archive.Version(2);
        archive(curentLevel, exp, delayToCollectTime, collectTime);
    }
};

struct SaveData_MineObject {
    static constexpr const char* ReadError = "SaveData_MineObject ReadStream error!";
    int loopIndex = 0, sizeIndex = 0;
    std::uint64_t delayToUpdateTimer = 0, collectTime = 0;
    bool isUseWorker = false;
    template <class Archive> void Fields(Archive& archive) {
        archive.Version(2);
        archive(loopIndex, sizeIndex, delayToUpdateTimer, collectTime, isUseWorker);
    }
};

struct SaveData_WorkerObject {
    static constexpr const char* ReadError = "SaveData_WorkerObject ReadStream error!";
    int workingTimeLeft = 0; // seconds
    template <class Archive> void Fields(Archive& archive) {
        archive.Version(2);
        archive(workingTimeLeft);
    }
};

// Carries no version of its own, so a change of its fields has to be told apart by the version of
// SaveData_DrawnObject.
struct SaveData_Taps {
    int left = 0, starting = 0;
    template <class Archive> void Fields(Archive& archive) { archive(left, starting); }
};

struct SaveData_DrawnObject {
    static constexpr const char* ReadError = "SaveData_DrawnObject ReadStream error!";
    std::uint64_t guid = 0;
    std::string prefabName;
    std::optional<Vec3> position;
    std::optional<SaveData_Taps> taps, limitedTaps;
    std::optional<SaveData_LootBundle> customLoot;
    std::optional<std::uint64_t> tapRechargeTimer, plantRechargeTime;
    bool onTapCostPaid = false;
    bool isOriginalObjectInitialized = false;
    bool hasGuideArrow = false;
    // What its kind adds. The place in this list is saved as the kind's number.
    std::variant<std::monostate, SaveData_BuildObject, SaveData_ObstacleObject, SaveData_CastleObject,
                 SaveData_MineObject, SaveData_WorkerObject>
        kind;

    bool HasLoot() const { return customLoot && customLoot->HasLoot(); }
    // Something beyond what every thing has.
    bool HasShares() const {
        // Presence counts, not the value: taps with 0 left or a loot bundle without names still
        // make this true.
        return taps || limitedTaps || customLoot || tapRechargeTimer || plantRechargeTime || onTapCostPaid ||
               hasGuideArrow || kind.index() != 0;
    }

    template <class Archive> void Fields(Archive& archive) {
        const int version = archive.Version(7);
        archive(guid, prefabName);
        // A copy, so that writing checks the position without changing the object.
        auto finite = position;
        if (finite) finite = InfinityAndNaNCheck(*finite);
        archive.Optional(finite);
        // Checked again on reading, since the stream may hold what an earlier save let through.
        if constexpr (Archive::Reads) position = finite ? InfinityAndNaNCheck(*finite) : finite;
        archive.Optional(taps);
        archive.Optional(customLoot);
        archive.Optional(tapRechargeTimer);
        archive(onTapCostPaid, isOriginalObjectInitialized);
        // Streams up to version 6 lack this flag byte; reading it there would shift everything
        // after it.
        if (version > 6) archive.Optional(limitedTaps);
        archive.Optional(plantRechargeTime);
        archive(hasGuideArrow);
        // A mine is saved as 4, the empty kind as 0. New kinds belong at the end of the variant,
        // or stored numbers would mean other records.
        auto number = int(kind.index());
        archive(number);
        if constexpr (Archive::Reads) SetKind(number);
        std::visit(
            [&](auto& record) {
                // The empty kind has no Fields and adds no bytes after its number.
                if constexpr (SavedRecord<decltype(record), Archive>) archive(record);
            },
            kind);
    }

private:
    void SetKind(int number);
};
