#include "persistence/SavedModules.h"
#include "engine/Moments.h"
#include "engine/Registry.h"

namespace {
struct Entry {
    SavedModule module;
    bool loaded = false;

    void Load() {
        PlayerDataPrefs& prefs = PlayerDataPrefs::Instance();
        if (module.load && prefs.HasKey(module.key)) LoadCustomStream(module.load, module.key);
        if (module.loadValues) try {
                module.loadValues();
            } catch (...) {
                ReportError("SavedModules.Load " + module.key);
                prefs.MakeErrorNoToSave();
            }
        loaded = true;
    }
    // False when its stream could not be made.
    bool Save() const {
        if (!loaded) return true;
        const bool made = !module.save || SaveCustomStream(module.save, module.key);
        if (module.saveValues) module.saveValues();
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
