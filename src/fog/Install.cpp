/*
 * Joins the fog to the rest of the game: one call registers hooks, signal handlers, tap calls and
 * a saved module, and from then on those callbacks drive everything. Handlers that are given a fog
 * group look its area up anew and leave the work to Component_FogArea, so no reference to an area
 * outlives its level here. When a level is ready the areas are laid and the mist shown, and on
 * entering an area goals that were completed earlier are caught up on. More light leads to an
 * offer of land, through the queue of popups.
 */
#include "fog/Install.h"
#include "board/CameraManager.h"
#include "bubbles/WorkMarks.h"
#include "definitions/CategoryID.h"
#include "definitions/Currencies.h"
#include "definitions/FogDefinition.h"
#include "definitions/GoalManager.h"
#include "definitions/MatchObjectDefinition.h"
#include "definitions/ObstacleDefinition.h"
#include "engine/Moments.h"
#include "engine/RunSettings.h"
#include "fog/balloons/AirBalloonManager.h"
#include "fog/balloons/UIPanel_Tip_AirBalloon.h"
#include "fog/CloudDungeon.h"
#include "fog/Component_FogArea.h"
#include "fog/FogClouds.h"
#include "fog/MistLandManager.h"
#include "fog/PremiumLand.h"
#include "fog/PremiumLandFogManager.h"
#include "foundation/DevTools.h"
#include "foundation/Game.h"
#include "foundation/Terms.h"
#include "objects/ItemsDiscovered.h"
#include "objects/TapCalls.h"
#include "persistence/SavedModules.h"
#include "ui/Popups.h"

namespace {
// Gives null for a group without an area on this board, so callers test the result before they use
// it.
Ref<Component_FogArea> Find(FogGroupID group) {
    return Component_FogArea::Of(group);
}
// What floats over a part of the fog stands for it: a tap is one on the nearest.
void TouchNearest(const DrawnObject& marker, bool isForSale) {
    std::vector<Ref<Component_FogArea>> lands = Component_FogArea::All();
    // A balloon that stands for a sale looks among premium land alone, even if other fog is
    // nearer. A plain marker chooses among all areas, premium ones included.
    std::erase_if(lands, [&](const auto& area) { return isForSale && !area->PremiumLand(); });
    const auto away = [&](const auto& area) { return (area->Position2D() - marker.Position2D()).Length(); };
    // With no area left min_element gives the end, and the tap does nothing.
    if (const auto nearest = std::ranges::min_element(lands, {}, away); nearest != lands.end())
        (*nearest)->Tapped(isForSale);
}
Json TellAreas() {
    Json::List areas;
    for (const Ref<Component_FogArea>& area : Component_FogArea::All())
        areas.push_back(Json::Object{{"name", NameOf(area->Group())},
                                     {"visible", area->IsVisible()},
                                     {"thin", area->IsShownThin()},
                                     {"waits for", area->WaitsFor()}});
    return areas;
}
// The light has just become enough for more land: the player is led there, and asked. The lowest one comes first.
void OfferLand(CurrencyID id, int before) {
    if (id != CurrencyID::MagicWand || !Game::InAHomeArea() || !RunSettings::Instance().stories) return;
    // The amount before the change is kept, but the present one is read at each call. So the same
    // question can be put again later, when more light may have come or the land may be open.
    const auto next = [before] {
        return Component_FogArea::Next(before, Currencies::GetCurrencyAmount(CurrencyID::MagicWand));
    };
    // A question that already waits under this name is enough; several gains in a row don't pile
    // up.
    if (!next() || Popups::Waits("next land")) return;
    Popups::Ask("next land", [next] {
        // Looked up again because the popup may get its turn much later, when the area found above
        // is gone.
        const Ref<Component_FogArea> area = next();
        if (!area) return false;
        CameraManager::Instance().SwoopTo(area->Position2D(), {}, 0.045f);
        area->Tapped();
        return true;
    });
}
} // namespace

void InstallFog() {
    Currencies::OnChanged->Connect(OfferLand);
    AirBalloonManager::Install();
    Templates::Add<UIPanel_Tip_AirBalloon>();
    // He left before he lifted it.
    Moments::Enter("area entry", "goal progress", [] {
        bool isFirst = true;
        for (const Ref<Component_FogArea>& area : Component_FogArea::All()) {
            const Goal* goal = GoalManager::OfFog(area->Group());
            // The exchange stands behind the test, so areas that are skipped don't use up the
            // first place. With three completed goals the calls get true, false, false. Premium
            // land is left out, as a completed goal doesn't pay for it.
            if (goal && goal->m_completed && !area->PremiumLand()) area->GoalComplete(std::exchange(isFirst, false));
        }
    });
    Moments::Enter("level ready", "fog", [] {
        Component_FogArea::LayAll();
        MistLandManager::ShowCurrent();
        CloudDungeon::ShowKeyholes();
    });
    CloudDungeon::Install();
    MistLandManager::Install();
    SavedModules::Add<PremiumLandFogManager>("mk_LandFog");
    // A group without an area counts as not thin, and below as not premium, rather than failing on
    // a null reference.
    Board::IsShownThin.Answer([](FogGroupID group) { return Find(group) && Find(group)->IsShownThin(); });
    Board::IsPremiumLand.Answer([](FogGroupID group) { return Find(group) && Find(group)->PremiumLand() > 0; });
    ObstacleDefinition::IsGoalOpen.Answer([](FogGroupID group) { return Board::Current()->Fog().Has(group); });
    Component_BuildDelayIcon::IsBelowClouds.Answer([](const Cell& cell) {
        const Ref<FogClouds> clouds = FogClouds::Current();
        return clouds && clouds->HangsOver(cell.XIndex(), cell.YIndex());
    });
    FogMap::OnTapped->Connect([](FogGroupID group) {
        if (const Ref<Component_FogArea> area = Find(group)) area->Tapped();
    });
    DrawnObject::OnObjectSpawn->Connect([](DrawnObject& thing) { // a neighbour moved in
        // What comes from the save is no arrival. Without that test, loading a board would run the
        // goal check once for every character on it.
        if (Game::InAHomeArea() && !thing.LoadedFromSave() && thing.Definition() &&
            thing.Definition()->HasCategory(CategoryID::character))
            GoalManager::CheckMainFogUnLock();
    });
    Menu_ItemsDiscovered::onItemDiscovered->Connect([](const MatchObjectDefinition&) { // perhaps an animal
        if (Game::InAnZooArea()) GoalManager::CheckMainFogUnLock();
    });
    GoalManager::OnCheckMainFogUnLock->Connect(Component_FogArea::UpdateAll);
    ScriptLocalization::OnLanguageChanged->Connect(Component_FogArea::UpdateAll);
    GoalManager::OnCounted->Connect([](const Goal& goal) {
        const Ref<Component_FogArea> area = Find(goal.FogGroup);
        // The goal must be the very one that the fog waits for, compared by address. Another goal
        // may name the same group, and its count would redraw the lock for nothing.
        if (area && GoalManager::OfFog(goal.FogGroup) == &goal) area->Look();
    });
    GoalManager::OnComplete->Connect([](const Goal& goal) {
        if (const Ref<Component_FogArea> area = Find(goal.FogGroup)) area->GoalComplete();
    });
    TapCalls::Add("CustomCall_TouchQiQiuLand", [](DrawnObject& balloon) { TouchNearest(balloon, true); });
    TapCalls::Add("CustomCall_FogAreaTapped", [](DrawnObject& marker) { TouchNearest(marker, false); });
    DevTools::AddState("fogs", TellAreas);
}
