/*
 * Turns what building sites, obstacles, plants, workers, mines and castles ask into bubbles.
 * InstallQuestions connects each of their events to a function that gathers titles, counts and
 * answers in ActionPopup::Data and hands them to ActionPopup::Ask. The work itself starts in an
 * answer's act, which runs later than the function that made it; that is why the acts capture a
 * Ref and not the plain reference.
 */
#include "bubbles/Questions.h"
#include "bubbles/ActionPopup.h"
#include "definitions/Currencies.h"
#include "definitions/DiscoveryChain.h"
#include "definitions/MatchObjectDefinition.h"
#include "definitions/ObstacleDefinition.h"
#include "definitions/PieceDefinitions.h"
#include "foundation/Game.h"
#include "foundation/Terms.h"
#include "foundation/TimeText.h"
#include "objects/BuildSite.h"
#include "objects/CastleObject.h"
#include "objects/MineObject.h"
#include "objects/ObstacleObject.h"
#include "objects/OnTapBehavior.h"
#include "objects/Plant.h"
#include "objects/WorkerObject.h"

namespace {
using Answer = ActionPopup::Answer;

// There can be two answers, one or none. With neither a price nor a helper, the bubble just tells
// what comes and how long it takes. The helper's answer shows the smaller of his working time and
// the building time: with 300 seconds left to him and 120 to build, it takes off 120.
void AskToBuild(BuildSite& site) {
    ActionPopup::Data data{.title = Say("gameboard.bubble.message.piece"),
                           .kind = &site.WhatComes(),
                           .seconds = site.BuildSeconds(),
                           .movesAside = true}; // it comes by itself, and he goes on merging
    // No price at all means no such button. A price that is there but empty still gives one, with
    // a text that names no price.
    if (const std::optional<PrefabItem> price = site.Price())
        data.answers.push_back({.name = "sendButton",
                                .text = *price
                                            ? Say("gameboard.bubble.button.eventobject", ActionPopup::PriceText(*price))
                                            : Say("gameboard.bubble.button.creature.send"),
                                .act = [site = Ref<BuildSite>(site)] { site->Send(); }});
    // He takes so much off the time.
    if (const Ref<WorkerObject> helper = BuildSite::FindHelper())
        data.answers.push_back(
            {.name = "sendRedButton",
             .text = "<sprite name=Boost_WR>-" +
                     TimeText::GetFormatCountDownTime(std::min(helper->WorkingTimeLeft(), site.BuildSeconds())),
             .look = Look::Sky,
             .act = [site = Ref<BuildSite>(site), helper] { site->SendHelper(*helper); },
             // The view may have moved since, and another one be nearer.
             .can = [helper] { return helper && helper->IsCanWorker(); }});
    ActionPopup::Ask(site.Thing(), "WorldUI_BuildDelayModal", std::move(data));
}

void AskToClear(ObstacleObject& obstacle) {
    const MatchObjectDefinition& kind = *obstacle.Thing().OriginalDefinition();
    const bool isNpc = Game::InAnNpcEventArea();
    const int done = obstacle.CurentIndex(), steps = obstacle.Steps();
    const ObstacleDefinition* row = obstacle.NextStep();
    // Without a next step there is nothing left to clear, so nothing is asked.
    if (!row || obstacle.IsSpecial()) return; // that one says itself what it wants
    const char* title = kind.HasCategory("find") ? "window.SSS.title" : "gameboard.bubble.message.obstacle";
    ActionPopup::Data data{.title = Say(isNpc ? "window.chest.chance" : title), .kind = isNpc ? nullptr : &kind};
    if (isNpc) {
        constexpr std::size_t most = 4;
        data.pictures = row->PossibleDrops(kind);
        // Cuts only a longer list, since resize would fill up a shorter one with empty pictures.
        if (data.pictures.size() > most) data.pictures.resize(most);
    } else {
        data.steps = steps;
        // With 5 steps and 2 done, 3 are left.
        data.stepsLeft = steps - done;
        // The time is given for the last step only, and not if that is also the first: with 3
        // steps it shows at 2 done, with a single step not at all.
        if (done > 0 && done == steps - 1) data.seconds = obstacle.StepSeconds();
    }
    data.answers.push_back({.name = "FreeButton",
                            .text = Say("gameboard.bubble.button.obstacle",
                                        row->Price ? ActionPopup::PriceText(row->Price) : std::string()),
                            .act = [obstacle = Ref<ObstacleObject>(obstacle)] { obstacle->Clear(); }});
    ActionPopup::Ask(obstacle.Thing(), isNpc ? "WorldUI_NpcObstacleClear" : "WorldUI_ObstacleClear", std::move(data));
}

void TellHarvest(Plant& plant) {
    const MatchObjectDefinition& kind = *plant.Thing().OriginalDefinition();
    // The plant must have a Component_OnTapBehavior, as its counters are read below.
    const auto taps = plant.Thing().Part<Component_OnTapBehavior>();
    const auto* goods = DiscoveryChain::GetLastPosition(kind.EnglishChainName());
    // Shows the last thing of the chain, or the plant's own kind if there is none. The larger
    // count is taken as the whole, so that the rest can't exceed it: 5 taps left with a starting
    // limit of 3 give 5 of 5.
    ActionPopup::Data data{.kind = goods ? goods : &kind,
                           .steps = std::max(taps->tapsLimitLeft, taps->startingLimitTaps),
                           .stepsLeft = taps->tapsLimitLeft,
                           .clock = {.end = plant.job.End()}};
    data.answers.push_back({.name = "imReceiveButton",
                            .text = "<sprite name=icon_Clock>" + Say("window.daily.quest.task.button.done"),
                            .look = Look::Sky,
                            .act = [plant = Ref<Plant>(plant)] { plant->job.Tapped(); }});
    ActionPopup::Ask(plant.Thing(), "WorldUI_PlantSecondsLeft", std::move(data));
}
void TellWorkLeft(WorkerObject& worker) {
    // Read once, so that the bar and its text agree. With 30 of 120 seconds left the bar is at
    // 0.25; the max with 1 keeps a whole time of 0 from dividing by zero. There are no answers
    // here, just a note.
    const int left = worker.WorkingTimeLeft();
    ActionPopup::Ask(worker.Thing(), "WorldUI_RedProgressWork",
                     {.title = worker.Thing().OriginalDefinition()->Name(),
                      .bar = {{float(left) / float(std::max(1, worker.WholeTime())),
                               TimeText::GetFormatCountDownTime(left), Look::Coral}},
                      .note = Say("window.Boost_WR.Helptips")});
}
// How much is left in a mine before it has to be built anew, and what a castle has.
void AskToWork(MineObject& mine) {
    const PiecesMineDefinition& row = *mine.GetPieceMineDefinition();
    // The steps left are what the size still allows: with a size of 10 and a CurentSize of 3, it
    // is 7.
    ActionPopup::Ask(mine.Thing(), "WorldUI_MineCollect",
                     {.title = Say("gameboard.bubble.message.mine"),
                      .kind = mine.Thing().OriginalDefinition(),
                      .steps = row.Size,
                      .stepsLeft = row.Size - mine.CurentSize(),
                      .answers = {{.name = "FreeButton",
                                   .text = Say("gameboard.bubble.button.mine", ActionPopup::PriceText(row.Price)),
                                   .act = [mine = Ref<MineObject>(mine)] { mine->ClickToCollect(); }}}});
}
void AskToCollect(CastleObject& castle) {
    const PiecesMakingDefinition* row = castle.GetPieceDefinition();
    // A castle without a row has no price to name, so it doesn't ask.
    if (!row) return;
    ActionPopup::Data data{.title = Say("gameboard.bubble.message.castle.work"),
                           .kind = castle.Thing().OriginalDefinition(),
                           .answers = {{.name = "FreeButton",
                                        .text = Say("common.button.craft") + ActionPopup::PriceText(row->Price),
                                        .act = [castle = Ref<CastleObject>(castle)] { castle->ClickToCollect(); }}}};
    // The bar compares energy, so it makes no sense for another currency or while energy is free.
    const bool costsEnergy = row->Price.name == "Energy" && !Currencies::IsFree(CurrencyID::Energy);
    // A price above 0 is also needed because it divides the share below.
    if (const int price = row->Price.num; price > 0 && costsEnergy) {
        // Capped at the price, so the bar ends at full: at a price of 5, having 2 gives "2/5" and
        // 0.4, and having 12 gives "5/5" and 1.
        const int has = std::min(price, Currencies::GetCurrencyAmount(CurrencyID::Energy));
        data.bar = {float(has) / float(price), std::to_string(has) + "/" + std::to_string(price)};
    }
    ActionPopup::Ask(castle.Thing(), "WorldUI_CastleCollect", std::move(data));
}
} // namespace

void InstallQuestions() {
    BuildSite::OnAsk->Connect(AskToBuild);
    ObstacleObject::OnAsk->Connect(AskToClear);
    Plant::OnAsk->Connect(TellHarvest);
    WorkerObject::OnAsk->Connect(TellWorkLeft);
    MineObject::OnAskToWork->Connect(AskToWork);
    CastleObject::OnAsk->Connect(AskToCollect);
}
