/*
 * Ties each saved module to the moments "full load" and "full save". Add makes one entry that both
 * steps share, so saving knows whether loading went through. The steps report their success
 * through one flag, which Save sets before and returns after.
 */
#include "persistence/SavedModules.h"
#include "engine/Moments.h"
#include "engine/Registry.h"

namespace {
struct Entry {
    SavedModule module;
    bool loaded = false;

    void Load() {
        PlayerDataPrefs& prefs = PlayerDataPrefs::Instance();
        // An unreadable stream doesn't stop the module from counting as loaded; only an error that
        // leaves this function or comes from loadValues does.
        if (module.load && prefs.HasKey(module.key)) LoadCustomStream(module.load, module.key);
        try {
            if (module.loadValues) module.loadValues();
            loaded = true;
        } catch (...) {
            ReportError("SavedModules.Load " + module.key);
            if (module.vital) prefs.MakeErrorNoToSave();
        }
    }
    // False when its share could not be made.
    bool Save() const {
        // Skipping counts as success, since what is stored stays as it was.
        if (!loaded) return true;
        const bool made = !module.save || SaveCustomStream(module.save, module.key);
        if (module.vital && !made) throw std::runtime_error(module.key + " can't be written");
        if (module.saveValues) try {
                LocalStore::Instance().Whole(module.saveValues);
            } catch (...) {
                if (module.vital) throw;
                ReportError("SavedModules.Save " + module.key);
                return false;
            }
        return made;
    }
};
const Registry<std::shared_ptr<Entry>> modules{"saved modules"};
PerRun<bool> whole;
} // namespace

void SavedModules::Add(SavedModule module) {
    const std::string key = module.key;
    const auto entry = std::make_shared<Entry>(std::move(module));
    modules.Enter(key, entry);
    Moments::Enter("full load", key, [entry] { entry->Load(); });
    // Save stands first in the condition: the other way round, one failure would keep all later
    // modules from being saved.
    Moments::Enter("full save", key, [entry] { *whole = entry->Save() && *whole; });
}

void SavedModules::Load() {
    Moments::Run("full load");
}
bool SavedModules::Save() {
    *whole = true;
    Moments::Demand("full save");
    return *whole;
}
