#pragma once
#include "definitions/Rewards.h"
#include "hud/Component_UIMainPanelZooScore.h"

class MatchObjectDefinition;

// What the zoo has besides its board: the level that it reached, the food in its basket, how far the next reward for
// feeding is, and the pack, in which animals rest that were taken off the board.
//
// Whatever changes here is saved together with the board, so a move between the two is never saved by half.
class ZooSystem : public Singleton<ZooSystem> {
public:
    using Kind = MatchObjectDefinition;
    static constexpr const char *LevelID_Zoo = "Level_Zoo", *SaveKey_ZooSystem = "Save_Zoo";
    static constexpr int OpenLevel = 9; // of the player

    // ---- Its level
    static int ZooLevel();
    static int ZooExperience() { return Instance().zooExperience; }
    static Component_UIMainPanelZooScore::Standing Standing(int experience = ZooExperience());
    // Celebrates each level that this reaches. False for less than one point.
    static bool AddZooExperience(int points);
    // Each new level, one by one.
    inline static PerRun<Signal<int>> onLevelUp;

    // ---- Food, and what feeding brings
    static int FoodCount() { return Instance().foodCount; }
    static bool CollectFoodToBasket(int count);
    // There is food, and it is old enough to ask for some.
    static bool CanFeedAnimal(const Kind& animal);
    static bool FeedAnimal(const Kind& animal);
    // Points since the last reward, of those that it takes.
    static int FeedCount() { return Instance().feedCount; }
    static int feeddMax() { return Instance().firstFood ? 4 : 30; }
    static bool CanCollectFeedReward() { return FeedCount() >= feeddMax(); }
    // As many boxes as the points are worth. What the board can't hold comes by balloon.
    static bool CollectFeedReward(const Rewards::From& from);

    // ---- The pack
    static constexpr int packDefaultCapacity = 14, packMaxCapacityByLevel = 70, SlotsForSale = 4;
    static int PackItemCount();
    static int PackCapacity();
    static bool IsPackFull() { return PackItemCount() >= PackCapacity(); }
    // Of the next slots, in gems.
    static int GetZooPackPrice();
    static bool AddZooPackCapacity(int slots);
    // It is an animal of the zoo, and there is room.
    static bool CanMoveAnimalToPack(const Kind& kind);
    static bool AddAnimalToPack(const std::string& name);
    static bool RemoveAnimalFromPack(const std::string& name);
    static int GetAnimalCount(const Kind& kind);
    // What rests there: each kind once, in the order in which they came.
    static std::vector<const Kind*> GetAllAnimalInPack();
    inline static PerRun<Signal<>> OnPackChanged; // or how much room there is

    // ---- Animals
    static std::vector<const Kind*> GetAllAnimalIgnorePack(); // all that there are
    // Those on the board that are the player's: on living land, and not under fog.
    static std::vector<Ref<class DrawnObject>> GetAnimalObjectCountInScene(const Kind& kind);
    static int GetAnimalCountInScene(const Kind& kind) { return int(GetAnimalObjectCountInScene(kind).size()); }
    static bool IsMaxLevel(const Kind& kind), IsMinLevel(const Kind& kind); // the last, the first of its chain
    enum class Rarility : std::uint8_t { UnKnow, R, SR, SSR };
    static Rarility GetRarilityByAnimal(const Kind& kind);
    static const char* GetRarilityIcon(Rarility rarility);

    // ---- What comes with the zoo's growth
    static bool UnlockMarket() { return Instance().unLockMarket; }
    static void UnlockZooMarket();
    // New animals that the player hasn't been told of; and that he has been now.
    static std::vector<std::string> WillShowAnimals();
    static void RememberShown(const std::vector<std::string>& animals);
    // Soon looks again whether fogs may open.
    static void StartChecker();

    static void Install();

private:
    void Save() const;
    void Load();
    bool Read(const std::string& text);
    void ReadOldStream(class QZBinaryReader& reader);
    static void Changed();

    int foodCount = 0, buyPackCapacity = 0, feedCount = 0, zooExperience = 0;
    bool unLockMarket = false, firstFood = true;
    // Also kinds that this version of the game doesn't know: they count for nothing, and stay.
    std::vector<std::pair<std::string, int>> packItems;
    std::vector<std::string> newAnimals; // that he was told of
};
