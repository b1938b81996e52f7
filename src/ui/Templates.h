#pragma once
#include "engine/Object.h"

// The name of a class.
template <class T> constexpr std::string_view TypeName() {
    constexpr std::string_view all = __PRETTY_FUNCTION__; // ends in "T = Name]"
    const std::size_t begin = all.find_last_of(" :") + 1;
    return all.substr(begin, all.size() - begin - 1);
}

// What is made by name: panels, rows of lists, effects, things of the board. A template is code that fills an object.
class Templates {
public:
    using Build = std::function<void(Object&)>;
    static void Add(std::string name, Build build);
    // A component, under the name of its class.
    template <class T> static void Add() {
        Add(std::string(TypeName<T>()), [](Object& object) { object.Add<T>(); });
    }
    // For names that follow from data. Asked, in the order of adding, about names that stand nowhere else; gives an
    // empty function for those that it doesn't know either.
    static void AddFamily(std::function<Build(const std::string& name)> find);

    static bool Has(const std::string& name);
    // Those that were added by a name of their own.
    static std::vector<std::string> Names();
    // Made and awake, or none: when nobody knows the name, or building it failed.
    static Ref<Object> Make(const std::string& name, Object* parent = nullptr);

private:
    static Build Find(const std::string& name);
};

// The door through which the game makes things by name.
class PrefabDB {
public:
    static constexpr std::array kPrefabNames_LifeParticles{"Life_Particle_1_Root", "Life_Particle_2_Root",
                                                           "Life_Particle_3_Root", "Life_Particle_4_Root",
                                                           "Life_Particle_5_Root"};

    // The parcel that stands for something: as large as it is, or a person.
    static const char* GetTemporaryPrefab(const std::string& name);

    // ---- Nothing uses these yet

    // Always makes something: what has no template is reported, and a parcel stands for it.
    static Object& InstantiatePrefab(const std::string& name, Object* parent = nullptr);
    static bool PrefabExists(const std::string& name) { return Templates::Has(name); }
    // The loot that healed land gives: one of these tables.
    static constexpr std::array kPrefabNames_DeathToLife{"Loot_DeathToLife_Flowers1_1x1", "Loot_DeathToLife_Trees1_1x1",
                                                         "Loot_DeathToLife_Stones1_1x1", "Loot_DeathToLife_Misc1_1x1"};
    // See Goal::OverrideStarRewardIndex.
    static constexpr std::array kPrefabNames_FallenStars{"Fallen_Star_1", "Fallen_Star_2", "Fallen_Star_3",
                                                         "Fallen_Star_4", "Fallen_Star_5", "Fallen_Star_0"};
    // By how much lies in them.
    static constexpr std::array kPrefabNames_LootOrbs{"Loot_Orb_1_Root", "Loot_Orb_2_Root", "Loot_Orb_3_Root",
                                                      "Loot_Orb_4_Root", "Loot_Orb_5_Root", "Loot_Orb_6_Root"};
};
