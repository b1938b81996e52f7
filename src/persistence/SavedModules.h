#pragma once
#include "persistence/Prefs.h"

// Something that is saved with the player's progress. Most keep a stream of their own:
//     SavedModules::Add({.key = "mk_page", .save = OrderPage::Save, .load = OrderPage::Load});
struct SavedModule {
    // Also its place in the moments "full load" and "full save", which name every key there is.
    std::string key;
    std::function<void(QZBinaryWriter&)> save;
    // Not called when there is nothing yet. After an error the text is set aside, and what was read before it counts.
    std::function<void(QZBinaryReader&)> load;
    // For those who keep plain values, or a record whose key changes.
    std::function<void()> saveValues, loadValues;
    // For money, and for the area with what was bought for it. When such a module fails, nothing at all is saved; when
    // any other fails, what it saved last stays.
    bool vital = false;
};

// All that is saved when Commit() puts the progress down. Features enter before the game loads.
class SavedModules {
public:
    static void Add(SavedModule module);
    // For a class of which a run has one, and whose Fields say what is saved.
    template <class T> static void Add(std::string key) {
        Add({.key = std::move(key),
             .save = [](QZBinaryWriter& writer) { writer(T::Instance()); },
             .load = [](QZBinaryReader& reader) { reader(T::Instance()); }});
    }

    // Once the tables are there.
    static void Load();
    // Into the store, staged. A module that was not loaded is not saved: its empty state would replace the progress.
    // False when somebody's share could not be made. An error of a vital one is thrown.
    static bool Save();
};
