/*
 * Groups the definitions of match objects into chains by their chain key and answers what comes
 * before, after, first or last, and what of it is discovered. AddToChain fills the shared chains
 * one definition at a time, and the lookups by key read from them. Positions count from 1, while
 * the slots of the array count from 0.
 */
#include "definitions/DiscoveryChain.h"
#include "definitions/MatchObjectDefinition.h"
#include "foundation/UberDictionary.h"

namespace {
const PerRun<UberDictionary<std::string, DiscoveryChain>> chains;
} // namespace

// The chain comes back even if Add refused the definition. The pointer leads to the entry in
// chains, so it must not be kept beyond Clear.
DiscoveryChain* DiscoveryChain::AddToChain(Definition definition) {
    if (!definition->HasChain) return nullptr;
    DiscoveryChain* chain = chains->Find(definition->locKey_Chain);
    if (!chain) chain = &chains->Set(definition->locKey_Chain, {});
    chain->Add(definition);
    return chain;
}

void DiscoveryChain::Clear() {
    chains->Clear();
    NewDiscoveryList->clear();
}

const DiscoveryChain* DiscoveryChain::Find(const std::string& chain) {
    return chains->Find(chain);
}

// A position out of range or already taken is logged and left out; whoever came first keeps the
// slot.
void DiscoveryChain::Add(Definition definition) {
    const int position = definition->ChainPosition;
    if (position < 1 || position > k_MAX_CHAIN_PLANNED_FOR)
        return Log::Error("An object index error in a discovery chain as another object: " + definition->PrefabName +
                          ". Fix this error in Object Definition data!");
    Definition& slot = chain[std::size_t(position - 1)];
    if (slot)
        return Log::Error(definition->locKey_Chain + "该匹配链位置和匹配链中的其他物体相同：" + definition->PrefabName +
                          ". 请修改配表!");
    slot = definition;
    // Counts the filled slots. GetNextAfter and GetChainSiblingAtIndex take it for the last
    // position, so a chain has to be filled from 1 without gaps.
    ++size;
}

// Ordered by position, but empty slots are dropped: with positions 1 and 3 filled, the second
// entry is position 3. An unknown key gives an empty list.
DiscoveryChain::Members DiscoveryChain::GetChainListByKeyChain(const std::string& key) {
    Members members;
    members.reserve(k_MAX_CHAIN_PLANNED_FOR);
    if (const DiscoveryChain* chain = Find(key))
        std::ranges::copy_if(chain->chain, std::back_inserter(members), [](Definition d) { return d != nullptr; });
    return members;
}

// The lowest position that is filled, which needn't be 1.
DiscoveryChain::Definition DiscoveryChain::GetFirstPosition(const std::string& key) {
    const Members members = GetChainListByKeyChain(key);
    if (!members.empty()) return members.front();
    Log::Error("[GetFirstPosition]error,englishName:" + key);
    return nullptr;
}
DiscoveryChain::Definition DiscoveryChain::GetLastPosition(const std::string& key) {
    const Members members = GetChainListByKeyChain(key);
    if (!members.empty()) return members.back();
    Log::Error("[GetLastPosition]error,englishName:" + key);
    return nullptr;
}

// One discovered member is enough; an unknown chain counts as undiscovered.
bool DiscoveryChain::IsDiscoveredBreed(const std::string& key) {
    const DiscoveryChain* known = Find(key);
    return known && std::ranges::any_of(known->chain, [](Definition kind) { return kind && kind->IsDiscovered(); });
}

// Doesn't look for duplicates: a definition added twice stands in the list twice.
void DiscoveryChain::AddToNewDiscoveryList(Definition definition) {
    if (definition->HasChain) NewDiscoveryList->push_back(definition);
}

// In a chain of 5, position 4 leads to the fifth and position 5 to nullptr. Position 0 leads to
// the first.
DiscoveryChain::Definition DiscoveryChain::GetNextAfter(Definition definition) const {
    const int position = definition->ChainPosition;
    return position >= 0 && position < size ? At(position + 1) : nullptr;
}
DiscoveryChain::Definition DiscoveryChain::GetPreNotNullBegin(Definition definition) const {
    // Steps back over empty slots: from position 4 with nothing at 3 it gives 2. The limit keeps a
    // position beyond the array from reading outside of it.
    for (int position = std::min(definition->ChainPosition, k_MAX_CHAIN_PLANNED_FOR) - 1; position >= 1; --position)
        if (At(position)) return At(position);
    return nullptr;
}
DiscoveryChain::Members DiscoveryChain::GetDiscoveredList() const {
    Members found;
    for (Definition definition : chain)
        if (definition && definition->IsDiscovered()) found.push_back(definition);
    return found;
}

// No definition or an unknown chain gives nullptr silently; only a position outside of the chain
// is logged.
DiscoveryChain::Definition DiscoveryChain::GetChainSiblingAtIndex(Definition definition, int position) {
    const DiscoveryChain* chain = definition ? Find(definition->locKey_Chain) : nullptr;
    if (!chain) return nullptr;
    if (position >= 1 && position <= chain->size) return chain->At(position);
    Log::Error(position < 1 ? "DiscoveryChain::GetChainSiblingAtIndex() was given a chainOrder1Based that was 0, which "
                              "is not allowed. These are 1-based. In chain: " +
                                  definition->locKey_Chain
                            : "DiscoveryChain::GetChainSiblingAtIndex() was given a chainOrder1Based that was greater "
                              "than the size of the chain: " +
                                  std::to_string(position) + " in chain: " + definition->locKey_Chain);
    return nullptr;
}
bool DiscoveryChain::IsDiscoveredAndUnlockBreed(const std::string& key) {
    const DiscoveryChain* known = Find(key);
    return known && std::ranges::any_of(known->chain, [](Definition kind) {
               return kind && kind->DiscoveryState == DiscoveryItemStateID::JustDiscoveredAndUnlockable;
           });
}
// Named after the first member there is, as position 1 may be empty; a chain without members has
// an empty name.
std::string DiscoveryChain::GetChainLocalName() const {
    const auto first = std::ranges::find_if(chain, [](Definition kind) { return kind != nullptr; });
    return first == chain.end() ? "" : (*first)->ChainName();
}
