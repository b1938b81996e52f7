/*
 * Reads the kinds of things from their rows, indexes them, and answers the questions that take
 * more than one field or table. Read fills a single kind and reports values that don't fit
 * together. AfterLoad then goes over all kinds, builds the index by code, category and zoo animal
 * anew, and puts each kind into its discovery chain. Lookups other than by name depend on that
 * index, so they follow a load only once AfterLoad has run.
 */
#include "definitions/MatchObjectDefinition.h"
#include "definitions/CategoryID.h"
#include "definitions/ChestDefinition.h"
#include "definitions/DiscoveryChain.h"
#include "definitions/MatchRecipe.h"
#include "definitions/Rarity.h"
#include "foundation/Game.h"
#include "foundation/Terms.h"

// Being constinit, it is ready before any initializer that runs at startup, whatever the order of
// the source files.
constinit const SheetInfo MatchObjectDefinition::Sheet{
    .name = "Object_Definitions_Pellimar",
    .addition = "Object_Definitions_PellimarAB",
    .repeatedText = "ERROR: Found two Match Object Definitions with the same Prefab Name! --> [",
};

namespace {
std::optional<OnTapBehaviorDefinition> ReadTapBehavior(const SheetRow& cell) {
    constexpr std::string_view telling[] = {"On Tap: Create", "On Tap: Die", "On Tap: Particles", "On Tap: Audio",
                                            "On Tap: Custom Script"};
    // Only these five columns make a tap behavior. A row that fills just the recharge time, StepTo
    // or Obstacle gets none, and those cells aren't read.
    if (std::ranges::none_of(telling, [&](auto column) { return cell.Has(column); })) return {};
    OnTapBehaviorDefinition tap;
    cell("On Tap: Create", tap.CreateOnTap);
    if (!tap.CreateOnTap.empty()) cell("On Tap: Creation Count", tap.CreationCount_Range, 0, 100);
    cell("On Tap: Die", tap.DieOnTap);
    cell("On Tap: Custom Script", tap.Event_CustomTapFunction);
    if (cell.Has("On Tap: Recharge Every N Seconds")) {
        cell("On Tap: Recharge Every N Seconds", tap.RechargeTapEveryNSeconds);
        // A time of 0 or less is reported and leaves recharging off; the rest of the behavior is
        // still read.
        tap.RechargesTaps = tap.RechargeTapEveryNSeconds > 0;
        if (!tap.RechargesTaps)
            cell.Report("Found an invalid On Tap Recharge Time: " + Text::Of(tap.RechargeTapEveryNSeconds));
    }
    cell("On Tap: StepTo", tap.OnTapSetTo);
    cell("On Tap: Obstacle", tap.OnTapObstacle);
    cell("On Tap: ExtraItem", tap.OnTapExtraItem);
    if (!tap.OnTapExtraItem.empty()) cell("On Tap: ExtraRange", tap.OnTapExtraRange, 0, 100);
    return tap;
}
} // namespace

void MatchObjectDefinition::Read(const SheetRow& cell) {
    cell("Prefab", PrefabName);
    cell("Code", Code);
    if (!HasSavedCode()) cell.Report(PrefabName + " has no code from 1 to 65535, so nobody remembers its discovery");
    cell("iLvl", ItemLevel);
    cell("Key - Name", locKey_Name);
    cell("Key - Chain", locKey_Chain);
    HasChain = !locKey_Chain.empty();
    // ChainPosition stays at -1 for a kind without a chain, and "Prediscovered?" counts only for a
    // kind that has one.
    if (HasChain) {
        ChainPosition = 0;
        cell("Chain Order", ChainPosition, 0, 99);
        Prediscovered = cell.Has("Prediscovered?");
        if (Prediscovered) DiscoveryState = DiscoveryItemStateID::Discovered;
    }
    cell("W", WidthInTiles, 1, 10);
    cell("H", HeightInTiles, 1, 10);
    cell("ZPush", ZPush);
    Saves = cell.Has("Saves"); // a mark that can't be read loses nobody his things
    cell("Saves", Saves);
    cell("Can Drag", Draggable);
    cell("Can Select", Selectable);
    // Whatever can be dragged can be selected too, even if its own cell denies it, so this has to
    // follow both cells.
    Selectable |= Draggable;
    cell("Can Remove", CanRemove);
    cell("Can Collect", CanCollect);
    cell("Collect VFX", CollectVFX);
    bool offGrid = false;
    cell("Off-Grid", offGrid);
    RequiresCellPlacement = !offGrid;

    cell("Categories", Categories);
    // The cell has text but no category came out of it, which an empty cell would not show.
    if (!cell.GetString("Categories").empty() && Categories.empty())
        cell.Report("Expected a non-empty list of category strings if this method is called. Loading match object "
                    "definition for: " +
                    PrefabName);
    // The number only leads to the shared Rarity, and without a readable cell it is the one for
    // Common.
    auto rarity = RarityID::Common;
    cell("Rarity", rarity);
    Rarity = Rarity::Find(rarity);
    cell("Template", Template);
    cell("Icon", Icon);
    cell("IsIcon", IsIcon);
    cell("Is Unique?", IsUnique);

    TapBehavior = ReadTapBehavior(cell);
    cell("On Tap: Num Taps", NumTaps);
    // A largest count below 1 stands for taps without end, not for none.
    InfiniteTaps = NumTaps.Max < 1;
    cell("On Tap: Limit", OnTapLimit);
    cell("On Created: Custom Function", Event_CreatedFunction);
    cell("On Destroyed: Custom Function", Event_DestroyedFunction);

    int strength = 0;
    cell("Strength", strength);
    Strength = float(strength);
    cell("Uses Dynamic Strength", UsesDynamicStrength);
    cell("HP", StartingHP);
    *s_maxStartingHPFound = std::max(*s_maxStartingHPFound, StartingHP);
    cell("Destroyed VFX", DieVFXPrefabName);
    if (!DieVFXPrefabName.empty() && StartingHP < 1)
        cell.Report("Object Definition for " + PrefabName + " has value for Destroyed VFX, but has no HP defined.");
    cell("SFX Unique Appear", SfxUniqueAppearByMatching);
    cell("Delay", Delay);
    cell("Delay_FinishTo", DelayFinishTo);

    // A sell value makes the thing sellable in events as well, for 0 unless the row says more.
    // Without it the event's cell isn't read, and both values stay at -1, which GetSellValue turns
    // into 0.
    if (cell.Has("Sell Value")) {
        eventSellValue = 0;
        cell("Sell Value", sellValue);
        cell("Event Sell Value", eventSellValue);
    }
    cell("Dupe Chance", dupeChance);
    if (cell.Has("Dupe Chance")) cell("Dupe Cost", dupeCost);
    cell("StepReward", StepReward);
    cell("SpawnResources", SpawnResources);
    cell("ExchangePrice", ExchangePrice);
    cell("MistRewards", MistRewards);
    cell("CreateRewards1", CreateReward1);
    // The second reward is read only beside a first, so a row can't have CreateReward2 alone.
    if (cell.Has("CreateRewards1")) cell("CreateRewards2", CreateReward2);
    cell("UnlockBonus", UnlockBonus);
    cell("MK_A_EXP", MKExp);
    cell("Score", Score);
    cell("ZooFeed", CanFeedInZoo);
}

// What is looked up otherwise than by name.
struct MatchObjectDefinition::Index {
    std::unordered_map<int, const MatchObjectDefinition*> byCode;
    std::unordered_map<std::string, List> byCategory;
    std::vector<std::string> zooAnimals;
    inline static PerRun<Index> current;

    void Add(const MatchObjectDefinition& kind) {
        // When two kinds share a code, the first in the sheet's order keeps it, as emplace leaves
        // an existing key alone.
        byCode.emplace(kind.Code, &kind);
        for (const std::string& category : kind.Categories) byCategory[category].push_back(&kind);
        if (!kind.HasCategory(CategoryID::creature) || !kind.HasCategory(CategoryID::zoopack)) return;
        // Creatures of the zoo: what is left is the animal.
        for (auto animal = kind.Categories.rbegin(); animal != kind.Categories.rend(); ++animal) {
            // The search runs from the back, so the last category that is neither of these two
            // names the animal: "creature", "lion", "zoopack" gives "lion". A kind with only these
            // two adds nothing.
            if (*animal == "creature" || *animal == "zoopack") continue;
            if (!Contains(zooAnimals, *animal)) zooAnimals.push_back(*animal);
            return;
        }
    }
};

void MatchObjectDefinition::AfterLoad() {
    *Index::current = {};
    // Index and chains both start empty, as they would otherwise keep entries from the load before
    // and take up kinds twice.
    DiscoveryChain::Clear();
    for (const MatchObjectDefinition* kind : GetMap()) {
        Index::current->Add(*kind);
        // Rows are only read by everybody else; here they are still being made.
        const_cast<MatchObjectDefinition*>(kind)->ChainObj = DiscoveryChain::AddToChain(kind);
    }
}

void MatchObjectDefinition::LoadData() {
    Table<MatchObjectDefinition>::LoadData();
}
const MatchObjectDefinition* MatchObjectDefinition::GetDefinition(const std::string& prefabName) {
    return Table<MatchObjectDefinition>::Find(prefabName);
}
const MatchObjectDefinition::List& MatchObjectDefinition::GetMap() {
    return Table<MatchObjectDefinition>::All();
}
const MatchObjectDefinition* MatchObjectDefinition::GetDefinitionByCode(int code) {
    const auto found = Index::current->byCode.find(code);
    return found == Index::current->byCode.end() ? nullptr : found->second;
}
const MatchObjectDefinition::List& MatchObjectDefinition::GetDefinitionsForCategory(const std::string& category) {
    // The caller gets a reference, so the empty list has to outlive the call.
    static const List none;
    const auto found = Index::current->byCategory.find(category);
    return found == Index::current->byCategory.end() ? none : found->second;
}
const std::vector<std::string>& MatchObjectDefinition::ZooAnimalCategoryList() {
    return Index::current->zooAnimals;
}

std::string MatchObjectDefinition::Name() const {
    return Say(locKey_Name);
}
std::string MatchObjectDefinition::EnglishName() const {
    std::string name = ScriptLocalization::GetEnglish(locKey_Name);
    // Without an English text, or with "0" in its place, the term itself is shown.
    return name.empty() || name == "0" ? locKey_Name : name;
}
std::string MatchObjectDefinition::ChainName() const {
    return Say(locKey_Chain);
}

bool MatchObjectDefinition::HasCategory(CategoryID category) const {
    // NONE is ruled out before its name is looked up, so it matches no kind, whatever stands in
    // Categories.
    return category != CategoryID::NONE && HasCategory(EnumNames<CategoryID>::Of(category));
}
bool MatchObjectDefinition::HasCategory(std::string_view category) const {
    return !category.empty() && Contains(Categories, category);
}
bool MatchObjectDefinition::IsChest() const {
    // A chest with a template also needs a chest row for that template at its own ItemLevel.
    // Without a template the category is enough.
    return HasCategory(CategoryID::chest) &&
           (Template.empty() || ChestDefinition::GetDefinition(Template, ItemLevel) != nullptr);
}
bool MatchObjectDefinition::IsBuild() const {
    // The target must be a known kind. Built relies on this when it dereferences the lookup
    // without a check of its own.
    return ContainsKey(DelayFinishTo) && !HasCategory(CategoryID::booster);
}
const MatchObjectDefinition& MatchObjectDefinition::Built() const {
    // Only one step is followed: if the result is itself a site, that site is returned.
    return IsBuild() ? *GetDefinition(DelayFinishTo) : *this;
}

const MatchRecipe* MatchObjectDefinition::MatchRecipe() const {
    // The colons are needed, as inside this class the plain name means the method and not the
    // recipe's type.
    return Table<::MatchRecipe>::Find(PrefabName);
}
std::vector<std::string> MatchObjectDefinition::GetMatchOutputList() const {
    if (const auto* recipe = MatchRecipe()) return recipe->GetPrefabsOfOutputs();
    Log::Error("Trying to create a match output from an object that isn't matchable: " + PrefabName);
    return {};
}

float MatchObjectDefinition::GetDupeChance() const {
    // A kind without a chance of its own gets no bonus either, so being new never makes it come
    // twice.
    if (dupeChance <= 0) return 0;
    if (IsDiscovered()) return dupeChance;
    // For a kind not yet discovered 0.25 becomes 0.35, and 0.95 stops at 1.
    return std::min(1.f, dupeChance + k_firstTimeDupeChanceBonus);
}
int MatchObjectDefinition::GetDupeCostGems() const {
    // A price of its own goes first. Otherwise a building, or a creature while in an event area,
    // takes that of the kind whose name has "Fake" added, as "Mill" would from "MillFake". That
    // kind counts only if it has a dupe chance, and its price is taken as it stands, even 0.
    if (dupeCost > 0) return dupeCost;
    // What is built has its price on the site.
    if (HasCategory(CategoryID::building) || (HasCategory(CategoryID::creature) && Game::InAnEventArea()))
        if (const auto* site = GetDefinition(PrefabName + "Fake"); site && site->HasDupeChance()) return site->dupeCost;
    return dupeCost;
}
