/*
 * Hides premium land below extra clouds and lifts them cell by cell when the player presses the
 * button over them. Cover lays the clouds and may hang the button, whose press calls Reveal, which
 * saves the choice and starts Sweep. What is covered or offered lasts for the level, while the
 * clicks are saved for good.
 */
#include "fog/PremiumLandFogManager.h"
#include "engine/Time.h"
#include "fog/Component_FogArea.h"
#include "fog/FogClouds.h"
#include "foundation/Game.h"
#include "foundation/Terms.h"
#include "motion/Effects.h"
#include "motion/Tween.h"
#include "persistence/Commit.h"
#include "ui/Parts.h"

namespace {
// "Have a look", over clouds that hide something. It makes room for the buttons at the edge of the screen.
class WorldUI_PremiumLandFog : public WorldBubble {
public:
    explicit WorldUI_PremiumLandFog(Component_FogArea& area) : area(area) {}
    void Awake() override {
        beside = {0, -0.5f};
        size = {260, 92};
        PushButton& button = Add<PushButton>("removeButton", Area(), Look::Leaf, Title());
        button.onClick = [this] {
            PremiumLandFogManager::Reveal(*area);
            Remove();
        };
        ScriptLocalization::OnLanguageChanged->Connect(button, [&button] { button.SetText(Title()); });
    }
    void LateUpdate() override {
        WorldBubble::LateUpdate();
        if (area && area->IsGoing()) Remove(); // it was bought unseen
        constexpr float seconds = 0.2f;
        const float step = Time::Delta() / seconds;
        // The button grows or shrinks by the share of 0.2 seconds that passed: a frame of 0.05
        // changes it by a quarter. The clamp keeps it between hidden and full size.
        grown = std::clamp(grown + (HasRoom() ? step : -step), 0.f, 1.f);
    }

private:
    static std::string Title() { return Say("window.navigation.help.popup.title"); }
    const Ref<Component_FogArea> area;
};
// Sets, so that Cover can be called at each update: a group enters once, and so gets its clouds
// and its button once.
PerLevel<std::set<FogGroupID>> covered, offered;

// Cloud after cloud, and what stands below hops.
Routine Sweep(Ref<Component_FogArea> area) {
    constexpr float secondsForACell = 0.1f;
    for (const auto& [x, y] : Component_FogArea::Cells(area->Covered())) {
        FogClouds::Current()->SetCovered(x, y, false);
        const WorldPoint at = Board::MapGridToWorld({float(x) + 0.5f, float(y) + 0.5f});
        Effects::Play("ParticleRoot_OpenChest2F", at);
        const Ref<Cell> cell = Board::Current()->GetCell(x, y);
        if (cell && cell->Occupied())
            Tween::PunchPosition(cell->Occupant()->LocalPositionAnimTarget(), "reveal", 0.6f, {0, 0.6f});
        co_await Seconds{secondsForACell};
    }
    // Taken out after the last cloud, so IsCovered stays true throughout the sweep. The update
    // then lets the areas look at their state again.
    covered->erase(area->Group());
    Component_FogArea::UpdateAll();
}
} // namespace

bool PremiumLandFogManager::IsCovered(const Component_FogArea& area) {
    return covered->contains(area.Group());
}
bool PremiumLandFogManager::Cover(Component_FogArea& area, bool isReady) {
    const int number = area.PremiumLand();
    // Zero is land that isn't sold and has no place in the clicks, so it must be tested first.
    // After a click this stays true while the sweep runs, then turns false.
    if (!number || Instance().IsClicked(number)) return IsCovered(area);
    if (covered->insert(area.Group()).second)
        for (const auto& [x, y] : area.Covered()) FogClouds::Current()->SetCovered(x, y, true);
    const bool isGuest = !Game::IsLoaded(); // he sees what everybody sees
    if (isReady && !isGuest && offered->insert(area.Group()).second)
        WorldBubble::Over<WorldUI_PremiumLandFog>(Board::InWorldNearUI(), area, "WorldUI_PremiumLandFog", area);
    return true;
}
void PremiumLandFogManager::Reveal(Component_FogArea& area) {
    // Land number 1 has place 0. The exchange sets the click and tells whether it was set before,
    // so a second press can't start a second sweep. Land that is going leaves the click alone.
    if (area.IsGoing() || std::exchange(Instance().clicked[std::size_t(area.PremiumLand() - 1)], true)) return;
    area.ShowThin();
    // Saved before the sweep begins. Leaving halfway doesn't bring the clouds back, as Cover then
    // finds the click.
    Commit();
    area.StartRoutine(Sweep(area));
}
