/*
 * Lists what a chest or a crate can bring and how likely each thing is. SortsOf() lets OfChest()
 * or OfCrate() turn a definition row into titled lists of weighted names and drops the empty ones;
 * ChancesOf() makes percentages of the weights. InitPanel() keeps the sorts in the panel, because
 * the rows of the list read them when they are filled, and measures the window by them. Both
 * static methods work without an open panel.
 */
#include "objects/UIPanel_ChestTip.h"
#include "definitions/ChestDefinition.h"
#include "definitions/ComplexDefinition.h"
#include "definitions/LvDefinition.h"
#include "definitions/MatchObjectDefinition.h"
#include "definitions/ZooChestDefinition.h"
#include "foundation/NumberText.h"
#include "foundation/Terms.h"
#include "ui/Parts.h"
#include "ui/UIManager.h"

namespace {
using Sort = UIPanel_ChestTip::Sort;
// Both ends are written even when they are equal, so 2 to 2 gives "2-2".
std::string ToText(const RangeI& range) {
    return std::to_string(range.Min) + "-" + std::to_string(range.Max);
}

// Names in the sheet may stand for several things; they share its weight.
WeightDefinitionList PiecesOf(const MatchObjectDefinition& chest, const WeightDefinitionList& written) {
    WeightDefinitionList pieces;
    for (const auto& [name, weight] : written.Elements()) {
        // What is skipped here takes its weight along, so the shares of the others grow.
        if (name.starts_with("Match_")) continue;
        const std::vector<std::string> meant = ComplexDefinition::TryGetParsePrefabNameList(name);
        // A weight of 10 for four things gives each 10 / 4 = 2, as whole numbers round down. A
        // weight of 2 for four would give 0, which ChancesOf() leaves out, so each gets at least
        // 1.
        for (const std::string& one : meant) pieces.Add(one, std::max(1, weight / int(meant.size())), true);
        // A name that stands for no list is read as a single one, with the chest as context, and
        // keeps its whole weight.
        if (meant.empty()) pieces.Add(ComplexDefinition::TryGetParsePrefabName(name, &chest), weight);
    }
    return pieces;
}

std::vector<Sort> OfChest(const MatchObjectDefinition& chest) {
    std::vector<Sort> sorts;
    const ChestDefinition* row = ChestDefinition::GetDefinition(chest);
    if (!row) return sorts;
    // The row only says how many come; which pieces and resources they are is asked of
    // LvDefinition, not of the chest.
    if (row->ProductionAmount.Max > 0 && !LvDefinition::LvPieces().IsNullOrEmpty())
        sorts.push_back(
            {Say("window.market.hint.production", ToText(row->ProductionAmount)), LvDefinition::GetWeightList()});
    if (row->ResourcesAmount.Max > 0 && !LvDefinition::LvResources().IsNullOrEmpty())
        sorts.push_back({Say("window.market.hint.ingredient", ToText(row->ResourcesAmount)), LvDefinition::GetGoods()});
    // Event characters count only if the row has no ordinary ones, so there is at most one sort of
    // characters.
    if (row->CharactersAmount.Max > 0)
        sorts.push_back({Say("window.market.hint.characters", ToText(row->CharactersAmount)),
                         ChestDefinition::GetCharactersAmountRandomList(row->templateId)});
    else if (row->EventNpcAmout > 0)
        sorts.push_back({Say("window.market.hint.characters", row->EventNpcAmout), row->GetEventNpcPiecesRewardList()});
    if (row->PieceAmount > 0 && !row->PieceWeights.IsNullOrEmpty()) {
        // The names are split first, because the title tells how many entries came out of that.
        // PieceAmount only decides whether the sort is there.
        WeightDefinitionList pieces = PiecesOf(chest, row->PieceWeights);
        sorts.push_back({Say("window.market.hint.other", pieces.Count()), pieces});
    }
    return sorts;
}

std::vector<Sort> OfCrate(const MatchObjectDefinition& crate) {
    std::vector<Sort> sorts;
    const ZooChestDefinition* row = ZooChestDefinition::GetDefinition(crate.PrefabName);
    if (!row) return sorts;
    // The ranges are references into the row, and the order here is the order of the sorts in the
    // window.
    const std::tuple<const char*, RarityID, const RangeI&> rarities[] = {
        {"common", RarityID::Common, row->CommonAmount},
        {"rare", RarityID::Rare, row->RareAmount},
        {"legendary", RarityID::Legendary, row->LegendaryAmount}};
    for (const auto& [word, rarity, amount] : rarities) {
        if (amount.Max < 1) continue;
        Sort sort;
        // The same weight for each animal makes them equally likely within their rarity.
        for (const std::string& animal : ZooChestDefinition::AnimalsOf(rarity)) sort.names.Add(animal, 1);
        const std::string term = std::string(".") + word + ".description";
        // A fixed amount and a range have texts of their own: 1 to 1 takes
        // "window.container.a.rare.description" with one number, 1 to 3 the "b" text with both.
        sort.title = amount.Min == amount.Max ? Say("window.container.a" + term, amount.Min)
                                              : Say("window.container.b" + term, amount.Min, amount.Max);
        sorts.push_back(std::move(sort));
    }
    return sorts;
}

// A sort with its things side by side.
class UI_ChestTip_Item : public Widget {
public:
    static constexpr float Height = 196, Cell = 140;
    void Set(const Sort& sort) {
        Rect room = Rect(size).Inside(Skin::Cards, Skin::Pair);
        GetOrAdd<Label>("label_Title", room.CutTop(44)).caption = {sort.title,
                                                                   Skin::Dark(Skin::Body, TextStyle::Align::Left)};
        const auto chances = UIPanel_ChestTip::ChancesOf(sort.names);
        // A row may be filled again with another sort, so its things are used anew. After six
        // things a sort with four hides the last two, and missing ones are added.
        for (std::size_t i = 0; i < std::max(chances.size(), things.size()); ++i) {
            if (i >= things.size()) things.push_back(Add<Thing>("Icon", Rect()));
            things[i]->Show(i < chances.size());
            if (i >= chances.size()) continue;
            // Each cut moves the next thing to the right. Ten things in a width of 1120 get 112
            // each instead of 140.
            things[i]->Put(room.CutLeft(std::min(Cell, (size.x - 2 * Skin::Cards) / float(chances.size()))));
            things[i]->scale = 1.2f;
            things[i]->Set(chances[i].name);
            things[i]->count.text = chances[i].text;
        }
    }

private:
    std::vector<Ref<Thing>> things;
};
} // namespace

void UIPanel_ChestTip::Open(Data data) {
    UIManager::OpenUIPanel<UIPanel_ChestTip>(data, UILayer::PopupNear, ShowUIType::AddFirst, false);
}
std::vector<Sort> UIPanel_ChestTip::SortsOf(const Data& about) {
    std::vector<Sort> sorts = about.isCrate ? OfCrate(*about.chest) : OfChest(*about.chest);
    std::erase_if(sorts, [](const Sort& sort) { return sort.names.IsNullOrEmpty(); }); // nothing of it can come now
    return sorts;
}
std::vector<UIPanel_ChestTip::Chance> UIPanel_ChestTip::ChancesOf(const WeightDefinitionList& names) {
    constexpr int whole = 10000; // hundredths of a per cent
    std::vector<std::pair<std::string, int>> shares;
    int left = whole;
    for (const auto& [name, weight] : names.Elements()) {
        if (weight < 1) continue;
        // Three equal weights give 3333 each and leave 1, so the last one gets 3334. Six give 1667
        // each, which is 2 too many, and the last one goes down to 1665.
        shares.emplace_back(name, int(std::nearbyint(float(weight) * whole / names.GetSumOfWeights())));
        left -= shares.back().second;
    }
    // There is no last one if no weight reached 1.
    if (!shares.empty()) shares.back().second += left;
    std::vector<Chance> chances;
    for (const auto& [name, share] : shares) chances.push_back({name, NumberText::PercentExact(share)});
    return chances;
}

void UIPanel_ChestTip::InitPanel() {
    if (!data.chest) return;
    sorts = SortsOf(data);
    constexpr float around = 280, line = UI_ChestTip_Item::Height + Skin::Cards, most = 940; // four sorts are scrolled
    // Four sorts would need 280 + 4 * 196 = 1064 even without the gaps, so the window stops at
    // 940.
    const float height = std::min(most, around + float(sorts.size()) * line);
    std::size_t longest = 0;
    // Counted after ChancesOf(), as that leaves out what can't come.
    for (const Sort& sort : sorts) longest = std::max(longest, ChancesOf(sort.names).size());
    // Up to four things keep the least width of 860, five need 880, eight reach 1300. Beyond that
    // the row makes its cells narrower.
    const float width = std::clamp(float(longest) * UI_ChestTip_Item::Cell + 180, 860.f, 1300.f);
    Rect room = AddWindow({width, height}, Look::Sun, data.chest->Name());
    Container().Add<Label>("label_Desc", room.CutTop(60, Skin::Pair),
                           Say("window.market.hint.message", "<sprite name=" + data.chest->PrefabName + ">"),
                           Skin::Dark(Skin::Value));
    // Cut off before the list is added, which takes all the room that remains.
    Container().Add<Label>("label_tip", room.CutBottom(40), Say("window.market.hint"),
                           Skin::Dark(Skin::Note, TextStyle::Align::Centre, Skin::Quiet));
    Container()
        .Add<LongList<UI_ChestTip_Item>>("scrollView", room, Vec2{0, UI_ChestTip_Item::Height},
                                         [this](UI_ChestTip_Item& row, int i) { row.Set(sorts[std::size_t(i)]); })
        .SetCount(sorts.size());
}
