#include "bubbles/TapQuestions.h"
#include "bubbles/ActionPopup.h"
#include "definitions/MatchObjectDefinition.h"
#include "foundation/Terms.h"
#include "objects/CurrencyPieces.h"
#include "objects/MistBalloon.h"

namespace {
void AskToTake(DrawnObject& money, const PrefabItem& worth, const std::function<void()>& take) {
    ActionPopup::Ask(
        money, "WorldUI_CollectCurrency",
        {.title = ScriptLocalization::Get("gameboard.bubble.message.castle"),
         .answers = {{.name = "collectButton",
                      .text = ScriptLocalization::Get("gameboard.bubble.message.production",
                                                      "<sprite name=" + worth.name + "> " + std::to_string(worth.num)),
                      .act = take}}});
}
void AskToSell(DrawnObject& building) {
    const int dew = building.OriginalDefinition()->MistRewards.num;
    ActionPopup::Ask(building, "WorldUI_SpawnResource",
                     {.title = ScriptLocalization::Get("common.message.tradeFor"),
                      .note = "<sprite name=icon_MistMana>" + std::to_string(dew),
                      .answers = {{.name = "button",
                                   .text = ScriptLocalization::Get("common.button.sell"),
                                   .act = [building = Ref<DrawnObject>(building)] {
                                       if (building) MistBalloon::Sell(*building);
                                   }}}});
}
} // namespace

void InstallTapQuestions() {
    CurrencyPieces::OnAsk->Connect(AskToTake);
    MistBalloon::OnAsk->Connect(AskToSell);
}
