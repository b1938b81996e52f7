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
    // For those who keep plain values, or a record whose key changes. An error in loading them ends all saving.
    std::function<void()> saveValues, loadValues;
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
    // Into the store, staged. What was never loaded is not saved: it would write its beginnings over the progress.
    // False when a stream could not be made: its text from before stays, all others are new. An error in plain values
    // is thrown, as money without the board it was spent on must not be saved.
    static bool Save();
};
