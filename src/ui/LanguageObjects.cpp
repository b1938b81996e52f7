#include "ui/LanguageObjects.h"
#include "definitions/Season.h"
#include "engine/Screen.h"
#include "foundation/TimerSystem.h"
#include "ui/LanguageManager.h"

void ChangePicBySeason::OnEnable() {
    struct Flower {
        std::string_view name;
        bool flipped = false;
    };
    constexpr Flower kinds[][4] = {
        {{"FlowerSpring"}, {"FlowerSummer", true}, {"FlowerAu", true}, {"FlowerWinter"}},
        {{"FlowerSpring2"}, {"FlowerSummer"}, {"FlowerAu"}, {"FlowerWinter2"}},
    };
    const Ref<Sprite> target = GetObject().Get<Sprite>();
    if (!target) return;
    const auto isShown = [&](const Flower& one) { return one.name == target->name && one.flipped == target->flipped; };
    for (const auto& kind : kinds)
        if (std::ranges::any_of(kind, isShown)) {
            const Flower& now = kind[int(GetSeason(TimerService::UtcNow()))];
            target->name = now.name;
            target->flipped = now.flipped;
            return;
        }
}

void GameLoadingIconLocalize::Awake() {
    const bool english = LanguageManager::CurrentLanguageIsEnglish();
    name = "Logo_" + LanguageManager::CurrentLanguageCode();
    size = size * (english ? 1.5f : 1.3f);
    GetObject().SetPosition({0, (Screen::UIHeight - size.y) / 2 + (english ? 30.f : 0.f)});
}
