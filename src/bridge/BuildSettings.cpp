/*
 * Answers from build.json, read at the first question; a failed read isn't tried again in the run.
 */
#include "bridge/BuildSettings.h"
#include "engine/ContentFiles.h"

std::string BuildSettings::Get(const std::string& name) {
    static const PerRun<std::optional<Json>> all;
    if (!*all) {
        all->emplace();
        Guarded("BuildSettings", [] { *all = ContentFiles::Read("build.json"); });
    }
    return (**all)[name].ToText();
}
