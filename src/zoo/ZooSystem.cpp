/*
 * Holds the zoo's progress in one saved instance: experience, food, feeding points, the pack of
 * resting animals and the market's flag. The level is never stored but worked out from experience,
 * and the pack's size follows from the level and from bought slots. Methods that change something
 * check their input first, then change the instance, ask for a save and refresh the main screen;
 * pack changes also raise OnPackChanged. Install() connects all this to saving, rewards, fog,
 * balloons and the market, which ask the zoo through answers set there.
 */
#include "zoo/ZooSystem.h"
#include "board/Board.h"
#include "board/DrawnObject.h"
#include "definitions/CategoryID.h"
#include "definitions/DiscoveryChain.h"
#include "definitions/EconTypes.h"
#include "definitions/Extensions.h"
#include "definitions/FogDefinition.h"
#include "definitions/GameActionHandler.h"
#include "definitions/GoalManager.h"
#include "definitions/MatchObjectDefinition.h"
#include "definitions/Rarity.h"
#include "definitions/Remote.h"
#include "engine/Routine.h"
#include "fog/balloons/AirBalloonManager.h"
#include "foundation/DevTools.h"
#include "foundation/Game.h"
#include "foundation/Sum.h"
#include "hud/MainScreen.h"
#include "hud/UIPanel_LevelUP.h"
#include "objects/Component_Makings.h"
#include "persistence/Commit.h"
#include "persistence/SavedModules.h"
#include "purchases/market/MarketManager.h"

namespace {
// The key of the older binary save. Load() turns to it only when the new key holds no text, and
// Save() removes it.
constexpr const char* OldKey = "Save_ZooSystem";
// An animal can be fed from item level 3 on, and each piece of food gives 2 points towards the
// feeding reward.
constexpr int FeedingAge = 3, PointsForFeeding = 2;

// The pointer leads into the vector itself, so callers can change the count through it. It is no
// longer valid once an item is added or erased. Null means that the name isn't there.
int* CountOf(std::vector<std::pair<std::string, int>>& items, const std::string& name) {
    const auto found = std::ranges::find(items, name, &std::pair<std::string, int>::first);
    return found == items.end() ? nullptr : &found->second;
}
// A name without a definition, or one whose kind has no chain, is no animal here. Such entries can
// still lie in packItems after loading: they are saved again, but neither counted nor listed.
const MatchObjectDefinition* AnimalNamed(const std::string& name) {
    const MatchObjectDefinition* kind = MatchObjectDefinition::GetDefinition(name);
    return kind && kind->HasChain ? kind : nullptr;
}
// Not while a panel is open or a lesson runs: the view goes where a fog opens.
Routine LookAtFogs() {
    co_await Seconds{0.5f};
    co_await Until{[] { return !Game::IsSimulationPaused(); }};
    GoalManager::CheckMainFogUnLock();
}
PerLevel<Ref<RunningRoutine>> checker;
} // namespace

// The save is only asked for, not made at once, so several changes in a row can share it. Call it
// after the fields are changed, as the main screen is refreshed from them.
void ZooSystem::Changed() {
    AutoCommit::Soon();
    MainScreen::Refresh();
}

// ---- Its level

Component_UIMainPanelZooScore::Standing ZooSystem::Standing(int experience) {
    std::vector<int> spans;
    for (int level = 1; level <= ZooExperienceDefinition::MaxLevel(); ++level) {
        const ZooExperienceDefinition* row = ZooExperienceDefinition::GetDefinition(level);
        // A level without a row still gets an entry, with 0, so that the place in the list goes on
        // matching the level.
        spans.push_back(row ? row->experience : 0);
    }
    auto standing = Component_UIMainPanelZooScore::Of(experience, spans);
    // The level is at least 1, even without experience. PackCapacity() counts on this when it
    // takes 1 away.
    standing.level = std::max(1, standing.level);
    return standing;
}
int ZooSystem::ZooLevel() {
    return Standing().level;
}
bool ZooSystem::AddZooExperience(int points) {
    if (points < 1) return false;
    // The level must be taken before the points are added, as it is worked out from them and the
    // old one couldn't be known afterwards.
    const int before = ZooLevel();
    int& experience = Instance().zooExperience;
    const bool hasBegun = experience > 0;
    experience = Sum(experience, points);
    // Balloons may not deliver to the zoo while its experience is 0, so what they owe is asked for
    // only after the sum has been stored, and only with the very first points.
    if (!hasBegun && Game::InAnZooArea()) AirBalloonManager::DeliverOwed();
    StartChecker();
    // One gain can pass several levels, and each gets its turn: from level 2 to level 4 the loop
    // runs for 3 and 4. A level without a row has no celebration, but onLevelUp is still raised
    // for it.
    for (int level = before + 1; level <= ZooLevel(); ++level) {
        if (const auto* row = ZooExperienceDefinition::GetDefinition(level))
            UIPanel_LevelUP::Celebrate(level, {{"Coins", row->rewards_Coins}, {"Crystals", row->rewards_Crystals}},
                                       true);
        onLevelUp->Raise(level);
    }
    Changed();
    // A higher level can bring more slots, so whoever shows the pack must hear of it although no
    // animal has moved.
    if (ZooLevel() > before) OnPackChanged->Raise();
    return true;
}
// At most one look at the fogs is waiting. Every call stops the earlier one and begins the half
// second anew, so several animals created at once lead to a single check after the last. Outside
// the zoo, or without a board, the old one is stopped and none follows.
void ZooSystem::StartChecker() {
    if (*checker) (*checker)->Stop();
    if (Game::InAnZooArea() && Board::Current()) *checker = Routines::Instance().Start(*Board::Current(), LookAtFogs());
}

// ---- Food

bool ZooSystem::CollectFoodToBasket(int count) {
    if (count < 1) return false;
    Instance().foodCount = Sum(FoodCount(), count);
    Changed();
    return true;
}
bool ZooSystem::CanFeedAnimal(const Kind& animal) {
    return FoodCount() > 0 && animal.ItemLevel >= FeedingAge;
}
// Costs one piece of food and adds the points. With no food left, or an animal too young, it
// returns false and nothing has changed.
bool ZooSystem::FeedAnimal(const Kind& animal) {
    if (!CanFeedAnimal(animal)) return false;
    --Instance().foodCount;
    Instance().feedCount = Sum(FeedCount(), PointsForFeeding);
    GameActionHandler::RegisterAction({.type = GameActionTypeID::ZooFeed});
    Changed();
    return true;
}
bool ZooSystem::CollectFeedReward(const Rewards::From& from) {
    if (!CanCollectFeedReward()) return false;
    int& points = Instance().feedCount;
    int boxes = 0;
    // The first box is paid with what feeddMax() asks while firstFood is still set; only then is
    // the flag cleared, and the division below asks feeddMax() again.
    if (Instance().firstFood) { // the first one comes early
        points -= feeddMax();
        ++boxes;
        Instance().firstFood = false;
    }
    // As many boxes as the points allow, and the rest is kept. If feeddMax() were 10 and 23 points
    // were left, that would be 2 boxes, with 3 points staying for the next time.
    boxes += points / feeddMax();
    points %= feeddMax();
    Rewards::Send({{"BOX_Feed", boxes, RewardTargetType::Zoo}}, EnumEconEarnType::REWARDED, from);
    // Commits directly instead of through Changed(), so that the spent points and the boxes just
    // sent are saved together.
    Commit();
    MainScreen::Refresh();
    return true;
}

// ---- The pack

int ZooSystem::PackItemCount() {
    int all = 0;
    for (const auto& [name, count] : Instance().packItems)
        if (AnimalNamed(name)) all = Sum(all, count);
    return all;
}
int ZooSystem::PackCapacity() {
    // At level 1 only the default counts, and each further level adds SlotsForSale. The upper
    // limit holds for this part alone: bought slots come on top of it and are never cut.
    const int byLevel = packDefaultCapacity + SlotsForSale * (ZooLevel() - 1);
    return Sum(Instance().buyPackCapacity, std::min(packMaxCapacityByLevel, byLevel));
}
int ZooSystem::GetZooPackPrice() {
    // The price follows from the slots bought so far, in whole bundles of SlotsForSale. Bundles 1
    // to 10 cost 100 each, the next five 150, the five after those 200, and so on, as the division
    // drops the remainder.
    const int purchases = Instance().buyPackCapacity / SlotsForSale;
    return purchases < 10 ? 100 : 150 + 50 * ((purchases - 10) / 5);
}
// Takes no payment itself. Slots added here count as bought, so they also raise what
// GetZooPackPrice() asks later.
bool ZooSystem::AddZooPackCapacity(int slots) {
    if (slots < 1) return false;
    Instance().buyPackCapacity = Sum(Instance().buyPackCapacity, slots);
    Changed();
    OnPackChanged->Raise();
    return true;
}
bool ZooSystem::CanMoveAnimalToPack(const Kind& kind) {
    return kind.HasChain && kind.HasCategory(CategoryID::zoopack) && !IsPackFull();
}
// False means the pack is unchanged. The caller that takes an animal off the land relies on this
// and destroys it only after true.
bool ZooSystem::AddAnimalToPack(const std::string& name) {
    const Kind* kind = AnimalNamed(name);
    if (!kind || !CanMoveAnimalToPack(*kind)) return false;
    auto& items = Instance().packItems;
    // Each name has one entry: a second animal of the kind raises its count, and only a new kind
    // is appended.
    if (int* count = CountOf(items, name))
        ++*count;
    else
        items.push_back({name, 1});
    Changed();
    OnPackChanged->Raise();
    return true;
}
bool ZooSystem::RemoveAnimalFromPack(const std::string& name) {
    auto& items = Instance().packItems;
    int* count = AnimalNamed(name) ? CountOf(items, name) : nullptr;
    if (!count) return false;
    --*count;
    // An entry that falls to 0 is erased, so a listed kind always has somebody resting. The
    // pointer count must not be used after this line.
    std::erase_if(items, [](const auto& item) { return item.second < 1; });
    Changed();
    OnPackChanged->Raise();
    return true;
}
int ZooSystem::GetAnimalCount(const Kind& kind) {
    const int* count = CountOf(Instance().packItems, kind.PrefabName);
    return count ? *count : 0;
}
// Gives each kind once, however many of it rest; GetAnimalCount() tells the number.
std::vector<const MatchObjectDefinition*> ZooSystem::GetAllAnimalInPack() {
    std::vector<const Kind*> all;
    for (const auto& [name, count] : Instance().packItems)
        if (const Kind* kind = AnimalNamed(name)) all.push_back(kind);
    return all;
}

// ---- Animals

std::vector<const MatchObjectDefinition*> ZooSystem::GetAllAnimalIgnorePack() {
    // The category is only the start: what isn't a creature as well, or isn't taken for an animal,
    // is dropped. Whether one rests in the pack plays no part.
    std::vector<const Kind*> all = Kind::GetDefinitionsForCategory("zoopack");
    std::erase_if(
        all, [](const Kind* kind) { return !kind->HasCategory(CategoryID::creature) || !Extensions::IsAnimal(kind); });
    return all;
}
std::vector<Ref<DrawnObject>> ZooSystem::GetAnimalObjectCountInScene(const Kind& kind) {
    std::vector<Ref<DrawnObject>> all = DrawnObject::GetDefObject(&kind);
    // Leaves out references that have become empty and animals that don't stand on living land.
    std::erase_if(all, [](const Ref<DrawnObject>& animal) { return !animal || !animal->OnLivingLand(); });
    return all;
}
// Compares the definitions themselves, by address, with the end of the chain. A kind without a
// chain is neither the highest nor the lowest.
bool ZooSystem::IsMaxLevel(const Kind& kind) {
    return kind.HasChain && DiscoveryChain::GetLastPosition(kind.locKey_Chain) == &kind;
}
bool ZooSystem::IsMinLevel(const Kind& kind) {
    return kind.HasChain && DiscoveryChain::GetFirstPosition(kind.locKey_Chain) == &kind;
}
ZooSystem::Rarility ZooSystem::GetRarilityByAnimal(const Kind& kind) {
    // Without a chain or a rarity the kind falls to NONE, and so to UnKnow, as does any rareness
    // not named below.
    switch (kind.HasChain && kind.Rarity ? kind.Rarity->Rareness : RarityID::NONE) {
    case RarityID::Common:
        return Rarility::R;
    case RarityID::Rare:
        return Rarility::SR;
    case RarityID::Legendary:
        return Rarility::SSR;
    default:
        return Rarility::UnKnow;
    }
}
const char* ZooSystem::GetRarilityIcon(Rarility rarility) {
    // The value of the enum is the index, so the order of the icons must stay that of Rarility.
    constexpr const char* icons[] = {"icon_ZooUnknow", "icon_ZooCommon", "icon_ZooRare", "icon_ZooLegendary"};
    return icons[std::size_t(rarility)];
}

// ---- What comes with its growth

void ZooSystem::UnlockZooMarket() {
    // The flag is set before the tab is refreshed, so that the refresh already finds the market
    // open.
    Instance().unLockMarket = true;
    MarketManager::Instance().RefreshTab(TabType::Zoo);
    Changed();
}
std::vector<std::string> ZooSystem::WillShowAnimals() {
    std::vector<std::string> animals;
    // At level 1 nobody is announced yet, and the sheets aren't even read.
    if (ZooLevel() <= 1) return animals;
    const auto files = Sheets::Read("NeedShowNewAnimals", false);
    if (std::ranges::all_of(files, [](const Sheets::File& file) { return file.rows.Items().empty(); }))
        Log::Warning("需要展示新增动物列表为空!");
    for (const Sheets::File& file : files)
        for (const Json& row : file.rows.Items()) {
            const std::string name = row.ToText();
            if (!Contains(Instance().newAnimals, name)) animals.push_back(name);
        }
    return animals;
}
// Names already known are skipped, so newAnimals holds none twice through here, and
// WillShowAnimals() leaves them out from now on.
void ZooSystem::RememberShown(const std::vector<std::string>& animals) {
    auto& shown = Instance().newAnimals;
    for (const std::string& name : animals)
        if (!Contains(shown, name)) shown.push_back(name);
    Changed();
}

// ---- What is saved

void ZooSystem::Save() const {
    Json::Object animals;
    // The pack is saved as it is, with names that have no definition now, so that they aren't
    // lost.
    for (const auto& [name, count] : packItems) animals.emplace_back(name, count);
    PlayerDataPrefs& prefs = PlayerDataPrefs::Instance();
    prefs.SetCustomObject(SaveKey_ZooSystem, Json::Object{{"dataVersion", 5},
                                                          {"foodCount", foodCount},
                                                          {"buyPackCapacity", buyPackCapacity},
                                                          {"packItems", std::move(animals)},
                                                          {"feedCount", feedCount},
                                                          {"zooExperience", zooExperience},
                                                          {"unLockMarket", unLockMarket},
                                                          {"firstFood", firstFood},
                                                          {"newAnimals", Json(newAnimals)}});
    if (prefs.HasKey(OldKey)) prefs.ClearKey(OldKey); // in the same commit
}
// There are three ways: no text under the new key leads to the old stream, readable text is taken
// as it is, and text that Read() refuses goes to Repair together with the same reader.
void ZooSystem::Load() {
    PlayerDataPrefs& prefs = PlayerDataPrefs::Instance();
    const std::string text = prefs.GetString(SaveKey_ZooSystem);
    const auto read = [this](const std::string& saved) { return Read(saved); };
    if (text.empty())
        LoadCustomStream([this](QZBinaryReader& reader) { ReadOldStream(reader); }, OldKey);
    else if (!read(text))
        prefs.Repair(SaveKey_ZooSystem, read);
}
// False, and nothing has changed, for what the zoo never saved.
bool ZooSystem::Read(const std::string& text) {
    Json saved;
    if (!ConvertExtensions::TryDeserializeObject(text, saved) || !saved.IsObject()) return false;
    const Json &animals = saved["packItems"], &shown = saved["newAnimals"];
    // Both containers are checked before the first field is written, which is what keeps the old
    // state whole on false. A missing or empty one is accepted and leaves its list empty.
    if (!(animals.IsObject() || animals.IsNullOrEmpty()) || !(shown.IsList() || shown.IsNullOrEmpty())) return false;
    const auto count = [&](std::string_view name) { return std::max(0, saved.GetInt(name)); };
    foodCount = count("foodCount");
    buyPackCapacity = count("buyPackCapacity");
    feedCount = count("feedCount");
    zooExperience = count("zooExperience");
    unLockMarket = saved.GetBool("unLockMarket");
    // A save without this field counts as one whose first reward is still to come.
    firstFood = saved.GetBool("firstFood", true);
    packItems.clear();
    for (const auto& [name, number] : animals.Members())
        if (const int many = ConvertExtensions::Int(number.ToText()); many > 0 && !name.empty())
            packItems.push_back({name, many});
    newAnimals.clear();
    for (const Json& name : shown.Items()) newAnimals.push_back(name.ToText());
    return true;
}
// As it was saved once. What stands in front of an error counts.
void ZooSystem::ReadOldStream(QZBinaryReader& reader) {
    // The fields have no names, so the order of reading is the format. Each version added one at
    // the end: a save of version 3 has feedCount and zooExperience, while unLockMarket and
    // firstFood keep the values they had.
    const int version = reader.Read<std::int32_t>();
    reader(foodCount, buyPackCapacity);
    std::map<std::string, int> animals;
    reader.Array(animals);
    packItems.clear();
    for (const auto& [name, count] : animals)
        if (count > 0 && !name.empty()) packItems.push_back({name, count});
    if (version >= 2) reader(feedCount);
    if (version >= 3) reader(zooExperience);
    if (version >= 4) reader(unLockMarket);
    if (version >= 5) reader(firstFood);
    for (int* count : {&foodCount, &buyPackCapacity, &feedCount, &zooExperience}) *count = std::max(0, *count);
}

void ZooSystem::Install() {
    SavedModules::Add(
        {.key = SaveKey_ZooSystem, .saveValues = [] { Instance().Save(); }, .loadValues = [] { Instance().Load(); }});
    // Experience from a reward is accepted only in the zoo; elsewhere the receiver answers false
    // and nothing is added.
    Rewards::SetReceiver("zooexperience", [](const RewardItem& reward, const Rewards::From&) {
        return Game::InAnZooArea() && AddZooExperience(reward.Num);
    });
    // In the zoo this keeper puts the food into the basket, whatever its name; elsewhere it
    // declines.
    Component_Makings::Keepers->push_back(
        [](const std::string&, int count) { return Game::InAnZooArea() && CollectFoodToBasket(count); });
    ZooFogDefinition::ZooLevel.Answer(ZooLevel);
    ZooFogDefinition::ZooFogUnLockLimit.Answer([] { return GameNetConfig::Least("open_zoofog_limit", 125); });
    MarketManager::HasZooMarket.Answer(UnlockMarket);
    MarketManager::HasZooNuts.Answer([] {
        const MatchObjectDefinition* tree = MatchObjectDefinition::GetDefinition("Z_PR_A4");
        return UnlockMarket() && tree && tree->IsDiscovered();
    });
    // Whoever begins there finds what lies on the land first.
    AirBalloonManager::MayDeliver.Answer(
        [](RewardTargetType area) { return area != RewardTargetType::Zoo || ZooExperience() > 0; });
    // A new animal may be what a fog waits for, so its arrival in the zoo starts the check again.
    DrawnObject::OnCreated->Connect([](DrawnObject& thing) {
        if (Game::InAnZooArea() && Extensions::IsAnimal(thing.Definition())) StartChecker();
    });

    DevTools::AddPlace("zoo", "the zoo as it is found", {"home", "level 9", "area Level_Zoo"});
    DevTools::AddCommand("zooexperience", "the zoo gets so much more", [](int points) {
        *UIPanel_LevelUP::IsHurried = true;
        AddZooExperience(points);
        *UIPanel_LevelUP::IsHurried = false;
    });
    DevTools::AddCommand("zoomarket", "the zoo has its market", UnlockZooMarket);
    DevTools::AddCommand("food", "so much more lies in the zoo's basket",
                         [](int count) { CollectFoodToBasket(count); });
    // A refusal, from a full pack or an unsuitable name, is thrown, so that the command doesn't
    // seem to have worked.
    DevTools::AddCommand("rest", "an animal of this kind rests in the zoo's pack", [](const std::string& name) {
        if (!AddAnimalToPack(name)) throw std::invalid_argument(name + " can't go there");
    });
    DevTools::AddState("zoo", [] {
        Json::Object pack;
        for (const auto& [name, count] : Instance().packItems) pack.emplace_back(name, count);
        return Json(Json::Object{{"level", ZooLevel()},
                                 {"experience", ZooExperience()},
                                 {"food", FoodCount()},
                                 {"fed", FeedCount()},
                                 {"capacity", PackCapacity()},
                                 {"pack", std::move(pack)}});
    });
}
