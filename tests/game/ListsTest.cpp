/*
 * Enters the same thing twice in each of several registries: the first entry must be taken, and
 * the second must throw a logic_error, so that a clash shows at once.
 */
#include "board/ObjectPart.h"
#include "definitions/ComplexDefinition.h"
#include "definitions/LootTable.h"
#include "definitions/Rewards.h"
#include "engine/Moments.h"
#include "objects/TapCalls.h"
#include "persistence/SavedModules.h"
#include "ui/GuideGate.h"
#include "ui/Templates.h"

namespace {
// An empty part, as only a type is needed to enter one.
struct Nest : ObjectPart {};

// Whatever features enter at the start: of two that want the same place, one would be lost without a word.
TEST(Lists, TakeNoSecondEntryForAName) {
    // The names have to be free in a fresh run, otherwise the first entry would throw already. The
    // lambdas only run in the loop below, when the run exists.
    const std::pair<const char*, std::function<void()>> entries[] = {
        {"an order", [] { Moments::Define("noon", {}); }},
        {"what is saved", [] { SavedModules::Add({.key = "mk_page"}); }},
        {"an answer", [] { GuideGate::IsTutoring.Answer([] { return true; }); }},
        {"a reward's receiver", [] { Rewards::SetReceiver("Hats", [](auto&, auto&) { return true; }); }},
        {"a source of loot", [] { LootTable::SetSource("#LvProduct", [] { return WeightDefinitionList(); }); }},
        {"a pattern", [] { ComplexDefinition::SetRule("building", [](int) { return nullptr; }); }},
        {"a pattern of several",
         [] { ComplexDefinition::SetListRule("guests", [](int) { return std::vector<std::string>(); }); }},
        {"a part of things", [] { ObjectParts::Enter<Nest>("nest"); }},
        {"a tap call", [] { TapCalls::Add("CustomCall_Wave", [](auto&) {}); }},
        {"a template", [] { Templates::Add("UIPanel_Hats", [](auto&) {}); }},
    };
    GameRun run;
    for (const auto& [what, enter] : entries) {
        EXPECT_NO_THROW(enter()) << what;
        // The same lambda runs again, so even an identical entry is refused.
        EXPECT_THROW(enter(), std::logic_error) << what;
    }
}
} // namespace
