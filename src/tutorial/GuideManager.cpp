#include "tutorial/GuideManager.h"
#include "foundation/EnumNames.h"
#include "persistence/Prefs.h"

namespace {
constexpr const char* Mirror = "mk_guide2";
std::string KeyOf(TutorStep step) {
    return "Tutor_" + std::string(EnumNames<TutorStep>::Of(step));
}
} // namespace

bool GuideManager::GetTutorState(TutorStep step) {
    return SaveUtils::GetInt(KeyOf(step), 1) > 0;
}
void GuideManager::UpdateTutorState(TutorStep step, bool toCome) {
    SaveUtils::SetInt(KeyOf(step), toCome);
    Setmmkv();
}
void GuideManager::Setmmkv() {
    Json states;
    for (int i = 0; i < TutorStepCount; ++i) states.Add(int(GetTutorState(TutorStep(i))));
    PlayerDataPrefs::Instance().SetString(Mirror, states.Write());
}
void GuideManager::Getmmkv() {
    const std::string text = PlayerDataPrefs::Instance().GetString(Mirror);
    if (text.empty()) return;
    Guarded("Getmmkv", [&] {
        const Json states = Json::Parse(text);
        for (const TutorStep step : {TutorStep::Cousin, TutorStep::Cousin1, TutorStep::Cousin2})
            if (std::size_t(step) < states.Items().size())
                SaveUtils::SetInt(KeyOf(step), states[std::size_t(step)] == Json(1));
    });
}
