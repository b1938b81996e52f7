/*
 * Asks before something is taken, sold, exchanged, removed or tapped for good. Three of the
 * questions hang on events that InstallTapQuestions connects; TouchRemove and AskToConfirmTap are
 * called directly with the object. What an answer does happens some time after the asking, so
 * those that act on an object hold a Ref and test it again first.
 */
#include "bubbles/TapQuestions.h"
#include "bubbles/ActionPopup.h"
#include "definitions/MatchObjectDefinition.h"
#include "foundation/Terms.h"
#include "motion/Effects.h"
#include "objects/Belongings.h"
#include "objects/CurrencyPieces.h"
#include "objects/MistBalloon.h"

namespace {
void AskToTake(DrawnObject& money, const PrefabItem& worth, const std::function<void()>& take) {
    ActionPopup::Ask(money, "WorldUI_CollectCurrency",
                     {.title = Say("gameboard.bubble.message.castle"),
                      .answers = {{.name = "collectButton",
                                   .text = Say("gameboard.bubble.message.production",
                                               "<sprite name=" + worth.name + "> " + std::to_string(worth.num)),
                                   .act = take}}});
}
// Shared by selling and exchanging, which differ in the picture, the count and the function. The
// count is for the text only: trade gets just the building and isn't told what was shown.
void AskToTrade(DrawnObject& building, const std::string& picture, int count, void (*trade)(DrawnObject&)) {
    ActionPopup::Ask(building, "WorldUI_SpawnResource",
                     {.title = building.OriginalDefinition()->Name(),
                      .pictures = {building.GetPrefabName()},
                      .note = Say("common.message.tradeFor", "<sprite name=" + picture + ">" + std::to_string(count)),
                      .answers = {{.name = "button",
                                   .text = Say("common.button.sell"),
                                   .act = [building = Ref<DrawnObject>(building), trade] {
                                       // The building may have gone while the bubble was open.
                                       if (building) trade(*building);
                                   }}}});
}
void AskToSell(DrawnObject& building) {
    AskToTrade(building, "icon_MistMana", building.OriginalDefinition()->MistRewards.num, MistBalloon::Sell);
}
void AskToExchange(DrawnObject& house) {
    const PrefabItem worth = Belongings::WorthOf(*house.OriginalDefinition());
    AskToTrade(house, worth.name, worth.num, Belongings::Exchange);
}
} // namespace

void TouchRemove(DrawnObject& thing) {
    if (!thing.CanRemove()) return;
    const auto remove = [thing = Ref<DrawnObject>(thing)] {
        constexpr float seconds = 0.5f;
        // The object is tested again, and it may refuse to die now although CanRemove held when
        // the question came up. The flash and the particles follow only if the dying has begun.
        if (!thing || !thing->TrySetToSetToDying(DeathReasonID::Clear, seconds)) return;
        thing->FillColor({}, 0.8f); // a white flash
        Effects::Play(ParticleSystemConfig::CurrencyTounched, thing->Position2D());
    };
    ActionPopup::Ask(
        thing, "WorldUI_Remove",
        {.title = Say("window.remove.title"),
         .answers = {{.name = "removeButton", .text = Say("screen.remove.yes"), .look = Look::Coral, .act = remove}}});
}
void AskToConfirmTap(DrawnObject& thing) {
    ActionPopup::Ask(
        thing, "Component_ConfirmButton",
        {.answers = {
             {.name = "Text", .text = Say("Dialogs/TapConfirm_Label"), .act = [thing = Ref<DrawnObject>(thing)] {
                  // The tap that was held back is carried out here, if the object is still there.
                  if (thing) thing->TriggerTapBehavior();
              }}}});
}

void InstallTapQuestions() {
    CurrencyPieces::OnAsk->Connect(AskToTake);
    MistBalloon::OnAsk->Connect(AskToSell);
    Belongings::OnAsk->Connect(AskToExchange);
}
