/*
 * Loads the game's real definitions and follows the names in them to pictures, terms and things.
 * The loading comes first; then small helpers look up one name each and note in a shared list what
 * they don't find, together with who named it. The tables are walked one after the other, and the
 * list has to be empty at the end. Errors reported during the run fail the test too.
 */
#include "definitions/BranchDefinition.h"
#include "definitions/ChestDefinition.h"
#include "definitions/ComplexDefinition.h"
#include "definitions/Currencies.h"
#include "definitions/Install.h"
#include "definitions/LootTable.h"
#include "definitions/MatchObjectDefinition.h"
#include "definitions/MatchRecipe.h"
#include "definitions/Rarity.h"
#include "engine/Moments.h"
#include "engine/Studio.h"
#include "foundation/Terms.h"
#include "QuietRun.h"

namespace {
// Everything that the sheets and the code name exists: things, pictures, terms. What only concerns the content itself
// is looked at by its own check.
TEST(Content, HasAllThatIsNamed) {
    QuietRun run;
    Moments::Define("load", {"DialogDefinition", "MistLandDefinition", "LvDefinition", "LootTables", "MatchRecipes",
                             "BranchDefinition", "MatchObjectDefinitions", "OrderDefinition", "ChestDefinition",
                             "ObstacleDefinition", "PiecesMakingDefinition", "PiecesMineDefinition", "LevelData",
                             "ProfileDefinition", "DailyGoalDefinition", "MarketDefinition", "LotteryDefinition",
                             "PieceSpawnDefinition", "ZooChestDefinition"});
    InstallDefinitions();
    // Has to come before the loops: over empty tables they would find nothing missing and the test
    // would pass for nothing.
    Moments::Demand("load");

    // Gathers instead of failing at once, so one run names everything that is missing.
    std::vector<std::string> missing;
    const auto& pictures = Studio::Current()->Pictures().All();
    // An empty name means that there is no picture, which is allowed. The same holds for terms and
    // things below.
    const auto picture = [&](std::string_view name, std::string_view of) {
        if (!name.empty() && !pictures.contains(std::string(name)))
            missing.push_back("picture " + std::string(name) + " of " + std::string(of));
    };
    const auto term = [&](std::string_view name, std::string_view of) {
        if (!name.empty() && !ScriptLocalization::Has(name))
            missing.push_back("term " + std::string(name) + " of " + std::string(of));
    };
    // A thing may be a match object, a complex one or a currency; it is missing if none of the
    // three knows it.
    const auto thing = [&](const std::string& name, std::string_view of) {
        if (!name.empty() && !MatchObjectDefinition::ContainsKey(name) && !ComplexDefinition::HasKey(name) &&
            UIHelper::GetCurrencyIDByString(name) == CurrencyID::NONE)
            missing.push_back("thing " + name + " of " + std::string(of));
    };

    for (const MatchObjectDefinition* kind : MatchObjectDefinition::GetMap()) {
        picture(kind->PrefabName, kind->PrefabName);
        picture(kind->Icon, kind->PrefabName);
        term(kind->locKey_Name, kind->PrefabName);
        term(kind->locKey_Chain, kind->PrefabName);
        thing(kind->DelayFinishTo, kind->PrefabName);
        for (const std::string& name :
             {kind->ExchangePrice.name, kind->SpawnResources.name, kind->StepReward.PrefabName})
            thing(name, kind->PrefabName);
        if (kind->TapBehavior) {
            // What a tap creates may also be the key of a loot table or begin with "#". Those are
            // no things, and looking them up as such would report them wrongly.
            if (!Table<LootTable>::Find(kind->TapBehavior->CreateOnTap) &&
                !kind->TapBehavior->CreateOnTap.starts_with("#"))
                thing(kind->TapBehavior->CreateOnTap, kind->PrefabName);
            picture(kind->TapBehavior->OnTapSetTo, kind->PrefabName);
            thing(kind->TapBehavior->OnTapObstacle, kind->PrefabName);
        }
    }
    for (const MatchRecipe* recipe : Table<MatchRecipe>::All()) {
        thing(recipe->Key(), "a recipe");
        thing(recipe->GetOutputName(), "the recipe of " + recipe->Key());
    }
    for (const BranchDefinition* row : Table<BranchDefinition>::All())
        if (DiscoveryChain::GetChainListByKeyChain(row->KeyChain).empty())
            missing.push_back("things of the chain " + row->KeyChain);
    for (const ChestDefinition* chest : Table<ChestDefinition>::All())
        for (const std::string& piece : chest->PieceWeights.GetTotalItem()) thing(piece, chest->Key());
    // One range of ids serves for currencies and rarities. Ids without a rarity are passed over,
    // as are currencies whose picture name is empty.
    for (int id = 0; id < 10; ++id) {
        picture(UIHelper::GetPrefabNameByCurrencyID(CurrencyID(id)), "a currency");
        picture(UIGlobal::GetCurrencyPrefabByCurrencyID(CurrencyID(id)), "a currency");
        if (const Rarity* rarity = Rarity::Find(RarityID(id))) term(rarity->nameTerm, "a rarity");
    }
    EXPECT_THAT(missing, testing::IsEmpty());
    // Each error becomes a failure of its own, with its text.
    for (const auto& error : run.errors.Entries()) ADD_FAILURE() << error.text;
}
} // namespace
