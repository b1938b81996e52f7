/*
 * Turns the old garden, kept as Base64 text in the player's prefs, into a level record and saves
 * that under the level's name. Open decodes a text into a stream, Convert walks through it from
 * front to back, and Thing and Kind read one object each. Because nothing marks where a record
 * ends, every field must be read in its old order and width, even if its value is dropped; one
 * wrong read shifts all that follows. Trouble on the way is thrown and ends as false in
 * CheckOldHomeDataConvert.
 */
#include "levels/OldHome.h"
#include "definitions/CategoryID.h"
#include "definitions/MatchObjectDefinition.h"
#include "definitions/ObstacleDefinition.h"
#include "definitions/PieceDefinitions.h"
#include "foundation/Base64.h"
#include "persistence/LevelRecord.h"
#include "persistence/Prefs.h"

namespace {
// In these streams numbers are as short as they could be, and no record says how long it is.
struct OldStream : QZBinaryReader {
    using QZBinaryReader::QZBinaryReader;
    using Byte = std::uint8_t;
    using Stamp = std::uint64_t;

    SaveData_LootBundle Loot() {
        SaveData_LootBundle bundle;
        Read<Byte>();
        for (int left = Read<std::uint16_t>(); left > 0; --left) bundle.lootPrefabNames.push_back(Read<std::string>());
        bundle.originCount = Read<std::uint16_t>();
        return bundle;
    }

    // What a thing's kind adds. Only its row tells which kind that is.
    void Kind(SaveData_DrawnObject& thing) {
        // The definitions decide which bytes are expected here, so a change to a row's categories
        // or Template also changes how old gardens are read. The order of the branches matters
        // too: the first that fits wins.
        const MatchObjectDefinition* row = MatchObjectDefinition::GetDefinition(thing.prefabName);
        if (!row) return;
        const bool building = row->HasCategory(CategoryID::building);
        if (row->IsBoostWR()) {
            Read<Byte>();
            thing.kind = SaveData_WorkerObject{Read<int>()};
        } else if (building && thing.prefabName.ends_with("Fake")) {
            auto& build = thing.kind.emplace<SaveData_BuildObject>();
            const int version = Read<Byte>();
            // Version 0 ends after its version byte, so the new build object keeps its defaults.
            if (version == 0) return;
            build.buildAppointmentFinishTime = Read<Stamp>();
            build.curentSourceCount = Read<Byte>();
            Read<bool>();
            // Only versions from 2 on have this flag; reading it for version 1 would eat the first
            // byte of what comes next.
            if (version > 1) build.isUseWorker = Read<bool>();
        } else if (building && row->Template == "MK_A") {
            auto& castle = thing.kind.emplace<SaveData_CastleObject>();
            Read<Byte>();
            // A stored 0 becomes level 1.
            castle.curentLevel = std::max<int>(1, Read<Byte>());
            (*this)(castle.exp, castle.delayToCollectTime, castle.collectTime);
        } else if (row->HasCategory(CategoryID::mine) &&
                   PiecesMineDefinition::GetDefinition(row->Template + std::to_string(row->ItemLevel))) {
            auto& mine = thing.kind.emplace<SaveData_MineObject>();
            const int version = Read<Byte>();
            if (version == 0) return;
            mine.loopIndex = Read<Byte>();
            mine.sizeIndex = Read<Byte>();
            (*this)(mine.delayToUpdateTimer, mine.collectTime);
            Read<bool>();
            if (version > 1) mine.isUseWorker = Read<bool>();
        } else if (!row->Template.empty() && ObstacleDefinition::HasKey(row->Template)) {
            auto& obstacle = thing.kind.emplace<SaveData_ObstacleObject>();
            Read<Byte>();
            obstacle.curentIndex = Read<Byte>();
            obstacle.clearTimer = Read<Stamp>();
        }
    }

    SaveData_DrawnObject Thing() {
        SaveData_DrawnObject thing;
        thing.prefabName = Read<std::string>();
        const int version = Read<Byte>();
        (*this)(thing.guid, thing.isOriginalObjectInitialized, thing.position.emplace());
        if (version < 3) { // since then ten columns came in before the land
            thing.position->x += 12.395749f;
            thing.position->y += 7.18335f;
        }
        // The order from here on is that of the stream. The limit below is read in any case, but
        // kept only if it starts above 0.
        Optional(thing.taps);
        Read(thing.onTapCostPaid);
        if (Read<bool>()) thing.customLoot = Loot();
        const auto limit = Read<SaveData_Taps>();
        if (limit.starting > 0) thing.limitedTaps = limit;
        if (const Stamp time = Read<Stamp>()) {
            thing.tapRechargeTimer = time;
            // Versions 2 and 3 had one stamp for both timers, so it is copied to the plant as
            // well. From version 4 on the plant has a stamp of its own, read just below.
            if (version == 2 || version == 3) thing.plantRechargeTime = time;
        }
        if (version > 3)
            if (const Stamp time = Read<Stamp>()) thing.plantRechargeTime = time;
        // This needs the prefab name read above, and must come before the guide arrow, which
        // follows the kind's own bytes.
        Kind(thing);
        if (version > 1) Read(thing.hasGuideArrow);
        return thing;
    }
    SaveData_Board Board() {
        if (auto board = SaveData_Board::ReadOldStream(*this)) return std::move(*board);
        throw StreamError("the board can't be read");
    }
};

constexpr const char *Garden = "mk_home", *Land = "mk_homeborad";

// No text gives an empty result, which callers take as nothing to convert. A text that can't be
// decoded throws instead, so that a damaged garden isn't mistaken for none.
std::optional<OldStream> Open(const char* key) {
    const std::string text = PlayerDataPrefs::Instance().GetString(key);
    if (text.empty()) return {};
    auto bytes = Base64::Decode(text);
    if (!bytes) throw StreamError("no Base64");
    return OldStream(std::move(*bytes));
}

// A first byte of 1 means that the board lies in this same stream, between the header and the
// things. Otherwise it is looked for under the Land key, and if that is empty too, the record
// keeps its default board.
SaveData_Level Convert(OldStream old) {
    SaveData_Level record;
    const bool hasBoard = old.Read<std::uint8_t>() == 1;
    old.Read(record.mapVersion);
    old.Read<int>();
    if (hasBoard)
        record.board = old.Board();
    else if (auto board = Open(Land))
        record.board = board->Board();
    for (int left = old.Read<int>(); left > 0; --left) record.drawnObjects.push_back(old.Thing());
    old.Read(record.camera);
    for (int left = old.Read<int>(); left > 0; --left) {
        SaveData_Goal& goal = record.goals.emplace_back();
        old.Read(goal.localID);
        old.Read<std::uint8_t>();
        old(goal.timesDoneSoFar, goal.completed, goal.everViewed);
    }
    return record;
}
} // namespace

// True also when there is no old garden. The whole conversion is done before SaveCustomStream is
// called, so a stream that breaks off halfway saves nothing.
bool OldHome::CheckOldHomeDataConvert(const std::string& level) {
    try {
        auto old = Open(Garden);
        return !old || SaveCustomStream(Convert(std::move(*old)), level);
    } catch (...) {
        ReportError("CheckOldHomeDataConvert");
        return false;
    }
}
void OldHome::Clear() {
    PlayerDataPrefs& prefs = PlayerDataPrefs::Instance();
    for (const char* key : {Garden, Land}) {
        // Set aside before the key is cleared, while the text is still there.
        LocalStore::Instance().SetAside(prefs.Combine(key));
        prefs.ClearKey(key);
    }
}
