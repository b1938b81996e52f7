#include "persistence/SavedModules.h"

void SavedModules::Add(SavedModule module) {
    Instance().entries.push_back({std::move(module)});
}

void SavedModules::Load() {
    PlayerDataPrefs& prefs = PlayerDataPrefs::Instance();
    for (Entry& entry : Instance().entries) {
        const SavedModule& module = entry.module;
        if (module.load && prefs.HasKey(module.key)) LoadCustomStream(module.load, module.key);
        if (module.loadValues) try {
                module.loadValues();
            } catch (...) {
                ReportError("SavedModules.Load " + module.key);
                prefs.MakeErrorNoToSave();
            }
        entry.loaded = true;
    }
}
bool SavedModules::Save() {
    bool whole = true;
    for (const Entry& entry : Instance().entries) {
        if (!entry.loaded) continue;
        if (entry.module.save && !SaveCustomStream(entry.module.save, entry.module.key)) whole = false;
        if (entry.module.saveValues) entry.module.saveValues();
    }
    return whole;
}
