#include "bubbles/TapQuestions.h"
#include "bubbles/ActionPopup.h"
#include "definitions/MatchObjectDefinition.h"
#include "foundation/Terms.h"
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
void AskToTrade(DrawnObject& building, const std::string& picture, int count, void (*trade)(DrawnObject&)) {
    ActionPopup::Ask(building, "WorldUI_SpawnResource",
                     {.title = building.OriginalDefinition()->Name(),
                      .pictures = {building.GetPrefabName()},
                      .note = Say("common.message.tradeFor", "<sprite name=" + picture + ">" + std::to_string(count)),
                      .answers = {{.name = "button",
                                   .text = Say("common.button.sell"),
                                   .act = [building = Ref<DrawnObject>(building), trade] {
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

void InstallTapQuestions() {
    CurrencyPieces::OnAsk->Connect(AskToTake);
    MistBalloon::OnAsk->Connect(AskToSell);
    Belongings::OnAsk->Connect(AskToExchange);
}
