/*
 * Saves discoveries as two lists of 16-bit codes, the discovered first and then the newly
 * discovered, each led by its count. Loading walks the lists in the same order, so both loops must
 * name the same states. Codes without a definition are held in a shared map and written back at
 * the next save.
 */
#include "definitions/ObjectDefState.h"
#include "definitions/DiscoveryChain.h"
#include "definitions/MatchObjectDefinition.h"
#include "persistence/Stream.h"

using enum DiscoveryItemStateID;

namespace {
const PerRun<std::map<DiscoveryItemStateID, std::set<std::uint16_t>>> unknown; // codes
} // namespace

void ObjectDefState::WriteStream(QZBinaryWriter& writer) {
    writer.Version(std::uint8_t(1));
    for (const DiscoveryItemStateID state : {Discovered, JustDiscoveredAndUnlockable}) {
        // A copy, so the codes of present kinds never enter the unknown ones.
        std::set<std::uint16_t> codes = (*unknown)[state];
        for (const MatchObjectDefinition* kind : MatchObjectDefinition::GetMap())
            if (kind->DiscoveryState == state && kind->HasSavedCode()) codes.insert(std::uint16_t(kind->Code));
        writer(std::uint16_t(codes.size()));
        for (const std::uint16_t code : codes) writer(code);
    }
}

void ObjectDefState::ReadStream(QZBinaryReader& reader) {
    reader.Version(std::uint8_t(1));
    unknown->clear();
    for (const DiscoveryItemStateID state : {Discovered, JustDiscoveredAndUnlockable})
        for (int left = reader.Read<std::uint16_t>(); left > 0; --left) {
            // Read before anything is skipped, or the following codes would shift.
            const auto code = reader.Read<std::uint16_t>();
            const auto* kind = MatchObjectDefinition::GetDefinitionByCode(code);
            if (!kind) (*unknown)[state].insert(code);
            if (!kind || (state == JustDiscoveredAndUnlockable && !kind->HasChain)) continue;
            kind->DiscoveryState = state;
            if (state == JustDiscoveredAndUnlockable) DiscoveryChain::AddToNewDiscoveryList(kind);
        }
}
