#pragma once
#include "definitions/Price.h"
#include "definitions/RewardItem.h"
#include "foundation/Range.h"

class DiscoveryChain;
class MatchRecipe;
class SheetRow;
struct Rarity;
struct SheetInfo;
enum class CategoryID : std::int32_t;

// Whether the player has met a kind of thing: found things wait to be looked at in the book.
enum class DiscoveryItemStateID : std::int32_t { Undiscovered, JustDiscoveredAndUnlockable, Discovered };

// What a tap on a thing does, as far as its row says. Functions are kept by their names.
struct OnTapBehaviorDefinition {
    std::string CreateOnTap; // the loot table that each tap drops from
    RangeI CreationCount_Range;
    bool DieOnTap = false;
    std::string Event_CustomTapFunction;
    bool RechargesTaps = false;
    float RechargeTapEveryNSeconds = 0;
    std::string OnTapSetTo;     // shown over a plant while it grows again
    std::string OnTapObstacle;  // what is left of a plant after its last harvest
    std::string OnTapExtraItem; // the loot table of what a harvest gives besides
    RangeI OnTapExtraRange;
};

// One kind of thing on the board: all that its row says, and the questions that the rest of the game asks of it.
// Things made by the name PrefabName are of this kind.
class MatchObjectDefinition {
public:
    using List = std::vector<const MatchObjectDefinition*>;
    static constexpr float k_firstTimeDupeChanceBonus = 0.1f;

    std::string PrefabName;
    int Code = 0; // saved for ever, in 16 bits
    bool HasSavedCode() const { return Code > 0 && Code <= UINT16_MAX; }
    int ItemLevel = 0;
    std::string locKey_Name, locKey_Chain; // terms; the second is also the key of the chain
    int WidthInTiles = 1, HeightInTiles = 1;
    float ZPush = 0;
    int ChainPosition = -1; // from 1
    bool HasChain = false, Prediscovered = false, Saves = false;
    const ::Rarity* Rarity = nullptr;
    std::string Template, Icon;
    bool IsIcon = false, IsUnique = false;
    bool Draggable = false, Selectable = false, CanRemove = false, CanCollect = false, CollectVFX = false;
    bool RequiresCellPlacement = true;
    float Strength = 0;               // of a coin or a spark: how much it is worth
    bool UsesDynamicStrength = false; // each has a strength of its own
    int StartingHP = -1;              // hit points; without any it can't be hit
    std::string DieVFXPrefabName;     // what is seen when it is destroyed
    std::string SfxUniqueAppearByMatching;
    std::optional<OnTapBehaviorDefinition> TapBehavior;
    RangeI NumTaps, OnTapLimit;
    bool InfiniteTaps = true;
    std::string Event_CreatedFunction, Event_DestroyedFunction;
    std::vector<std::string> Categories;
    float Delay = 0; // seconds of building, or of a worker's time
    std::string DelayFinishTo;
    RewardItem StepReward;
    PrefabItem SpawnResources, ExchangePrice, MistRewards;
    RewardItem CreateReward1, CreateReward2, UnlockBonus;
    int MKExp = 0; // what a castle gains from eating it
    int Score = 0;
    bool CanFeedInZoo = false;
    // The one thing that changes while the game runs.
    mutable DiscoveryItemStateID DiscoveryState = DiscoveryItemStateID::Undiscovered;
    bool IsDiscovered() const { return DiscoveryState != DiscoveryItemStateID::Undiscovered; }
    const DiscoveryChain* ChainObj = nullptr;

    // ---- The table.
    static void LoadData();
    // None for an unknown or empty name.
    static const MatchObjectDefinition* GetDefinition(const std::string& prefabName);
    static bool ContainsKey(const std::string& prefabName) { return GetDefinition(prefabName) != nullptr; }
    static const MatchObjectDefinition* GetDefinitionByCode(int code);
    static const List& GetMap(); // all, in the order of the sheet
    static const List& GetDefinitionsForCategory(const std::string& category);
    // The categories by which the zoo knows its animals, each once.
    static const std::vector<std::string>& ZooAnimalCategoryList();

    // ---- One kind.
    std::string Name() const;
    std::string NamePlural() const { return Name(); }
    std::string EnglishName() const;
    std::string ChainName() const;
    const std::string& ChainLocID() const { return locKey_Chain; }
    const std::string& EnglishChainName() const { return locKey_Chain; }

    bool HasCategory(CategoryID category) const;
    bool HasCategory(std::string_view category) const;
    bool IsChest() const;
    bool IsBuild() const;                       // a site that becomes something else
    const MatchObjectDefinition& Built() const; // that; whatever is no site is itself
    bool IsCantRemove() const { return Template == "Immovable_OB"; }
    bool IsSpecialObstacle() const { return Template == "Condition_OB"; }
    bool IsBoostCR() const { return PrefabName == "Boost_CR"; }
    bool IsBoostWR() const { return PrefabName == "Boost_WR"; }
    bool IsAirBalloon() const { return PrefabName == "Air_Balloon"; }

    int AreaInTiles() const { return WidthInTiles * HeightInTiles; }
    bool IsSameSize(const MatchObjectDefinition& other) const {
        return WidthInTiles == other.WidthInTiles && HeightInTiles == other.HeightInTiles;
    }
    // The other one takes at least as much room.
    bool IsRepaceSize(const MatchObjectDefinition& other) const { return other.AreaInTiles() >= AreaInTiles(); }

    // None: it doesn't merge.
    const ::MatchRecipe* MatchRecipe() const;
    bool Matchable() const { return MatchRecipe() != nullptr; }
    // What one step of merging gives, drawn anew each time. Nothing, and an error, for what doesn't merge.
    std::vector<std::string> GetMatchOutputList() const;

    bool HasMistRewards() const { return bool(MistRewards); }
    // The chance of a second one when it comes out of a merge; better for a kind that is new to the player.
    bool HasDupeChance() const { return dupeChance > 0; }
    float GetDupeChance() const;
    int GetDupeCostGems() const;

    // ---- Nothing uses these yet
    int GetSellValue(bool inEvent) const { return std::max(0, inEvent ? eventSellValue : sellValue); } // in coins
    inline static PerRun<int> s_maxStartingHPFound{[] { return 1; }};

    // ---- For its table.
    static const SheetInfo Sheet;
    const std::string& Key() const { return PrefabName; }
    void Read(const SheetRow& cell);
    static void AfterLoad();

private:
    struct Index;
    float dupeChance = 0;
    int dupeCost = 0;
    int sellValue = -1, eventSellValue = -1; // below 0: nobody buys it
};
