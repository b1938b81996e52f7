/*
 * Shows the chains of things, one card to a chain, with the members side by side. AllChains walks
 * the definitions and collects each chain once; BuildChainsPage then cuts every card from the
 * outside in: key and name at the left, and a row of places for the members in what is left. The
 * chains are gathered when the page is built, not in each frame.
 */
#include "definitions/ConfigService.h"
#include "definitions/DiscoveryChain.h"
#include "definitions/MatchObjectDefinition.h"
#include "devtools/Pages.h"
#include "quests/UI_TaskObjectTargetPrefabName_Item.h"
#include "ui/DevPages.h"
#include "ui/Parts.h"

namespace {
using Align = TextStyle::Align;

void AddText(Widget& in, const Rect& at, std::string text, const TextStyle& style) {
    in.Add<Label>("label", at).caption = {std::move(text), style};
}

// In the order of the sheets. One whose things have no good place in it has nothing to show.
std::vector<DiscoveryChain::Members> AllChains() {
    std::vector<DiscoveryChain::Members> chains;
    std::set<std::string_view> known;
    for (const MatchObjectDefinition* thing : MatchObjectDefinition::GetMap()) {
        // The key goes into the set with the first thing that has it, so the later members of a
        // chain are passed over, even if the chain turns out empty. The set holds views, which
        // point into the definitions and not to copies.
        if (!thing->HasChain || !known.insert(thing->locKey_Chain).second) continue;
        auto chain = DiscoveryChain::GetChainListByKeyChain(thing->locKey_Chain);
        if (!chain.empty()) chains.push_back(std::move(chain));
    }
    return chains;
}
} // namespace

void BuildChainsPage(Panel& container, Rect room) {
    const std::vector<DiscoveryChain::Members> chains = AllChains();
    AddText(container, room.CutBottom(44, 10),
            std::to_string(chains.size()) + " chains, " + std::to_string(MatchObjectDefinition::GetMap().size()) +
                " things; version " + std::to_string(ConfigService::Version()) + " of the sheets",
            Skin::Dark(Skin::Note, Align::Left, Skin::Quiet));
    Grid& grid = DevPages::AddList(container, room, 150);
    for (const DiscoveryChain::Members& chain : chains) {
        Pane& row = grid.Add<Pane>(chain.front()->locKey_Chain, grid.cell, Skin::Style(Look::Card));
        Rect inside = row.Area().Moved(0, 3).Inside(20, 10);
        Rect name = inside.CutLeft(220, 16);
        const std::string& key = chain.front()->locKey_Chain;
        // Only what follows the last dot: "a.b.Tree" gives "Tree". Without a dot rfind gives npos,
        // and npos + 1 is 0, so the whole key stays.
        AddText(row, name.CutBottom(44), key.substr(key.rfind('.') + 1),
                Skin::Dark(Skin::Tiny, Align::Left, Skin::Quiet));
        AddText(row, name, chain.front()->ChainName(), Skin::Dark(Skin::Body, Align::Left));
        // At least eight columns, so that pictures keep one size over short chains: three members
        // take three places of eight, while ten share the width among ten. There is thus a place
        // for every index in the loop below.
        const std::vector<Rect> places = inside.Columns(std::max(int(chain.size()), 8), 10);
        for (std::size_t i = 0; i < chain.size(); ++i) {
            const MatchObjectDefinition* thing = chain[i];
            Rect place = places[i];
            AddText(row, place.CutBottom(30).Inside(-5, 0), thing->PrefabName, Skin::Dark(Skin::Tiny));
            row.Add<UI_TaskObjectTargetPrefabName_Item>(thing->PrefabName, place, *thing, i == 0);
        }
    }
    grid.Reposition();
}
