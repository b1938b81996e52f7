#pragma once
#include "engine/Pch.h"

class MatchObjectDefinition;

// What merging leads through: the things of one chain by their position, 1 to 18. A position may be empty.
class DiscoveryChain {
public:
    static constexpr int k_MAX_CHAIN_PLANNED_FOR = 18;
    using Definition = const MatchObjectDefinition*;
    using Members = std::vector<Definition>;

    // Puts a thing into the chain that its row names, and gives that chain; none when it names none.
    static DiscoveryChain* AddToChain(Definition definition);
    static void Clear();
    static const DiscoveryChain* Find(const std::string& chain);

    // The members of a chain in their order, without gaps; nothing for an unknown one.
    static Members GetChainListByKeyChain(const std::string& chain);
    static Definition GetFirstPosition(const std::string& chain);
    static Definition GetLastPosition(const std::string& chain);
    // Whether any member was found by the player.
    static bool IsDiscoveredBreed(const std::string& chain);

    // Found, and not yet looked at.
    inline static PerRun<Members> NewDiscoveryList;
    static void AddToNewDiscoveryList(Definition definition);

    void Add(Definition definition);
    Definition GetNextAfter(Definition definition) const;
    Definition GetPreNotNullBegin(Definition definition) const;
    Members GetDiscoveredList() const;
    int ChainSize() const { return size; }
    Definition At(int position) const { return chain[std::size_t(position - 1)]; }

    // ---- Nothing uses these yet
    // Of a thing's chain, from 1; none, and an error, outside of it.
    static Definition GetChainSiblingAtIndex(Definition definition, int position);
    // Whether any member was found and not yet looked at in the book.
    static bool IsDiscoveredAndUnlockBreed(const std::string& chain);
    std::string GetChainLocalName() const;

private:
    std::array<Definition, k_MAX_CHAIN_PLANNED_FOR> chain{};
    int size = 0;
};
