/*
 * Turns a pattern such as "Chest_A2" into the name of a real thing. TryGetParsePrefabName returns
 * known names at once; otherwise it splits the name into a word of the table and a number. With a
 * source of two categories it searches the source's own family, and without a source it asks the
 * rule that was entered for the word. Such rules must be entered before names are parsed, or the
 * result is empty.
 */
#include "definitions/ComplexDefinition.h"
#include "definitions/BranchDefinition.h"
#include "definitions/CategoryID.h"
#include "definitions/MatchObjectDefinition.h"
#include "engine/Registry.h"
#include "foundation/Game.h"

namespace {
using Definition = ComplexDefinition::Definition;

// A word without a category is never looked up in a family.
struct Pattern {
    std::string_view word, category = {};
    bool premise = false; // first comes what the chain before needs
};
// The first word that begins a name counts, so the order matters.
constexpr Pattern patterns[] = {
    {"Main_A", "building"},
    {"Chest_A", "chest"},
    {"Garden_A", "product"},
    {"Dynamic_A", "building", true},
    {"Holder_A", "holder"},
    {"config_object_CH", "chest"},
    {"building", "building"},
    {"character", "character"},
    {"config_lv_resource"},
    {"Seasonal_A"},
    {"Spawn_A", "spawnA"},
    {"Spawn_B", "spawnB"},
    {"Spawn_C", "spawnC"},
    {"Spawn_D", "spawnD"},
    {"EChest_A", "chest"},
    {"EChest_B", "chest"},
    {"Event_A", "creature"},
    {"SN_CH_Free"},
    {"SN_CH_Rich"},
    {"SN_CH_"},
    {"SN_Main"},
    {"E_creature"},
    {"N_creature"},
    {"Product_", "product"},
    {"NPC_Spawn_A"},
    {"NPC_Spawn_B"},
    {"NPC_Spawn_C"},
    {"EN_NPCM_"},
};
const Registry<std::function<Definition(int)>> rules{"patterns"};
// Asked in lower case, so words must be entered that way.
const Registry<std::function<std::vector<std::string>(int)>> listRules{"patterns of several things"};

const Pattern* PatternOf(std::string_view name) {
    const auto found = std::ranges::find_if(patterns, [&](const Pattern& p) { return name.starts_with(p.word); });
    return found == std::end(patterns) ? nullptr : found;
}

Definition ByRule(std::string_view word, int number) {
    const auto* rule = rules.Find(word);
    return rule ? (*rule)(number) : nullptr;
}

Definition AtPosition(const MatchObjectDefinition::List& list, int position) {
    const auto found = std::ranges::find(list, position, &MatchObjectDefinition::ChainPosition);
    return found == list.end() ? nullptr : *found;
}

// The thing of the chain before, as long as the best of that one doesn't stand on the board.
Definition OfPremise(const MatchObjectDefinition& candidate, int number) {
    // Null lets the candidate itself drop: no chain comes before, the last thing of that chain is
    // on the board already, or it has nothing at this position.
    const auto chain =
        DiscoveryChain::GetChainListByKeyChain(BranchDefinition::TryGetCurentLevelPremiseKeyChain(&candidate));
    return chain.empty() || ComplexDefinition::IsOnBoard(chain.back()) ? nullptr : AtPosition(chain, number);
}

// Chests of an event are those of the obstacle's letter: "E_OB_B" drops "E_CH_B".
std::string WantedTemplate(const Pattern& pattern, const MatchObjectDefinition& source) {
    // "E_OB_B_New" loses its ending and becomes "E_CH_B". An empty result means that any template
    // will do.
    if (!pattern.word.starts_with("EChest_")) return {};
    return Text::Replace(Text::Replace(source.Template, "_New", ""), "_OB_", "_CH_");
}

std::string OfFamily(const Pattern& pattern, int number, const std::string& name, const MatchObjectDefinition& source) {
    // For a source that is no building the entered rule goes first; when it finds nothing, the
    // steps below still get their turn.
    if (pattern.word == "building" && !source.HasCategory(CategoryID::building))
        if (Definition next = ByRule(pattern.word, number)) return next->PrefabName;
    if (source.Template == "E_PR_OB") {
        std::string product = ComplexDefinition::DropLvProduct();
        // Puts the number of the pattern in place of the drawn one: "Garden_A2" turns a crop
        // ending in 1 into the same name ending in 2. Only the last character changes.
        if (!product.empty()) product.back() = name.back();
        return product;
    }
    const std::string wanted = WantedTemplate(pattern, source);
    // Categories[1] exists, because the caller admits only sources with two categories. The first
    // candidate that fits, in the order of the list, is taken.
    for (Definition candidate : MatchObjectDefinition::GetDefinitionsForCategory(source.Categories[1])) {
        const bool ofZoo = candidate->HasCategory(CategoryID::zoopack) || candidate->HasCategory(CategoryID::zoo);
        if (ofZoo && !Game::InAnZooArea()) continue;
        if (candidate->ChainPosition != number || !candidate->HasCategory(pattern.category)) continue;
        if (pattern.premise)
            if (Definition before = OfPremise(*candidate, number))
                return ComplexDefinition::InSeason(before->PrefabName);
        if (wanted.empty() || candidate->Template == wanted) return candidate->PrefabName;
    }
    return {};
}

// What drops a thing of the season belongs to one itself, or to none.
Definition OfSeason(int number, const MatchObjectDefinition& source) {
    // A source with a season that has nothing at this position gives null; the rule is asked only
    // for a source without a season.
    for (const char* season : {"spring", "summer", "fall", "winter"})
        if (source.HasCategory(season))
            return AtPosition(MatchObjectDefinition::GetDefinitionsForCategory(season), number);
    return ByRule("Seasonal_A", number);
}
} // namespace

std::string ComplexDefinition::TryGetParsePrefabName(const std::string& name, Definition source) {
    if (name.empty() || MatchObjectDefinition::ContainsKey(name)) return name;
    const Pattern* pattern = PatternOf(name);
    if (!pattern) return {};
    const int number = ConvertExtensions::Int(std::string_view(name).substr(pattern->word.size()));
    if (source && source->Categories.size() == 2 && !pattern->category.empty())
        return OfFamily(*pattern, number, name, *source);
    // From here on a known source finds something only for "Seasonal_A"; for other words the rule
    // is asked only when there is no source.
    Definition found = nullptr;
    if (!source)
        found = ByRule(pattern->word, number);
    else if (pattern->word == "Seasonal_A")
        found = OfSeason(number, *source);
    return found ? found->PrefabName : "";
}

std::string ComplexDefinition::TryGetParsePrefabNameSafe(const std::string& name, Definition source) {
    const std::string parsed = TryGetParsePrefabName(name, source);
    return parsed.empty() ? name : parsed;
}

std::vector<std::string> ComplexDefinition::TryGetParsePrefabNameList(const std::string& name) {
    // "EventNpcFakeM_2" asks the rule "eventnpcfakem" with 2; a second underscore gives an empty
    // list.
    const auto parts = Text::Split(name, '_');
    if (parts.size() != 2) return {};
    const auto* rule = listRules.Find(Text::Lower(Text::Trim(parts[0])));
    return rule ? (*rule)(ConvertExtensions::Int(parts[1])) : std::vector<std::string>();
}

// Looks at the beginning only: true doesn't mean that a thing will be found.
bool ComplexDefinition::HasKey(std::string_view name) {
    return PatternOf(name) != nullptr;
}

void ComplexDefinition::SetRule(const std::string& word, std::function<Definition(int)> rule) {
    // Rules are looked up by the exact word of a pattern, so one entered under another word would
    // never be asked.
    if (!Contains(patterns, word, &Pattern::word)) throw std::logic_error("no pattern begins with " + word);
    rules.Enter(word, std::move(rule));
}
void ComplexDefinition::SetListRule(const std::string& word, std::function<std::vector<std::string>(int)> rule) {
    listRules.Enter(word, std::move(rule));
}
