/*
 * Names the land that is sold and decides what a tap on it does. Tapped goes from bought, which
 * lifts the fog, over an offer by the shop to a mere tip; Open lifts it after a purchase.
 */
#include "fog/PremiumLand.h"
#include "definitions/FogDefinition.h"
#include "definitions/GoalManager.h"
#include "fog/Component_FogArea.h"
#include "fog/PremiumLandFogManager.h"
#include "foundation/Game.h"
#include "ui/Toast.h"

PremiumLand PremiumLand::Of(int number) {
    // The first land has no number in its name: 1 gives "premium_land", 2 gives "premium_land_2".
    // The zoo's pack has the digit at once, as in "zoo_premium_land2".
    const std::string digit = std::to_string(number), behind = number > 1 ? "_" + digit : "";
    if (Game::InAnNpcEventArea()) return {"npcEvent_premium_land", "", "npcEvent"};
    if (Game::InAnZooArea()) return {"zoo_premium_land" + behind, "zoo_premium_land" + digit, "zoo"};
    return {"premium_land" + behind, "premium_land" + behind, "camp"};
}
void PremiumLand::Open(int number) {
    for (const Ref<Component_FogArea>& area : Component_FogArea::All())
        if (area->PremiumLand() == number) return area->Unfog();
}
void PremiumLand::Tapped(Component_FogArea& area, bool onBalloon) {
    const Goal* goal = GoalManager::OfFog(area.Group());
    const bool isReady = goal && goal->TimesUpToStandard();
    // Swallowed while the second clouds hang there; a tap on the balloon still goes on.
    if (isReady && !onBalloon && PremiumLandFogManager::IsCovered(area)) return;
    if (Game::InAnNpcEventArea()) {
        if (IsIslandBought())
            area.Unfog();
        else
            OfferIsland();
        return;
    }
    const PremiumLand land = Of(area.PremiumLand());
    if (IsBought(land)) return area.Unfog();
    if (Offer(land, isReady)) return;
    const auto* row = Game::InAHomeArea() ? MainFogDefinition::GetDefinition(area.Group()) : nullptr;
    const std::string tip = row ? row->GetMainFogTouchTipContent() : "";
    if (!tip.empty()) Toast::ShowScreenFlyTip(tip);
}
