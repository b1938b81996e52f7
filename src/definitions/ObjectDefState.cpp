#include "definitions/ObjectDefState.h"
#include "definitions/DiscoveryChain.h"
#include "definitions/MatchObjectDefinition.h"
#include "persistence/Stream.h"

using enum DiscoveryItemStateID;

void ObjectDefState::WriteStream(QZBinaryWriter& writer) {
    writer.Version(std::uint8_t(1));
    for (const DiscoveryItemStateID state : {Discovered, JustDiscoveredAndUnlockable}) {
        std::vector<std::uint16_t> codes;
        for (const MatchObjectDefinition* kind : MatchObjectDefinition::GetMap())
            if (kind->DiscoveryState == state && kind->HasSavedCode()) codes.push_back(std::uint16_t(kind->Code));
        writer(std::uint16_t(codes.size()));
        for (const std::uint16_t code : codes) writer(code);
    }
}

void ObjectDefState::ReadStream(QZBinaryReader& reader) {
    reader.Version(std::uint8_t(1));
    for (const DiscoveryItemStateID state : {Discovered, JustDiscoveredAndUnlockable})
        for (int left = reader.Read<std::uint16_t>(); left > 0; --left) {
            const auto* kind = MatchObjectDefinition::GetDefinitionByCode(reader.Read<std::uint16_t>());
            if (!kind || (state == JustDiscoveredAndUnlockable && !kind->HasChain)) continue;
            kind->DiscoveryState = state;
            if (state == JustDiscoveredAndUnlockable) DiscoveryChain::AddToNewDiscoveryList(kind);
        }
}
