/*
 * Tells the player at the turn of a season which crops are out and which are in, and in a second
 * panel what is cooked with now. Both take their crops from the order definitions by the current
 * season, with the special crop in front, and turn them into at most three cards a side. The first
 * compares this season with the one before and opens when both sides have enough to show.
 */
#include "orders/UIPanel_SeasonOrder.h"
#include "definitions/MatchObjectDefinition.h"
#include "definitions/OrderDefinition.h"
#include "engine/Log.h"
#include "foundation/Terms.h"
#include "orders/SeasonChange.h"
#include "ui/UIManager.h"

namespace {
constexpr std::size_t shown = 3;
using Crops = std::vector<std::string>;

// That of the season stands in front.
Crops CropsOf(Season season) {
    // Indexed by the season's number, so the entries must stand in the order of the Season values.
    constexpr const char* special[] = {"PR_L5", "PR_H5", "PR_G5", "PR_K5"};
    Crops crops = OrderDefinition::SeasonCrops(season);
    // Stable, so that the other crops keep their order: if c is the special one, {a, b, c} becomes
    // {c, a, b}.
    std::ranges::stable_partition(crops, [&](const std::string& crop) { return crop == special[int(season)]; });
    return crops;
}
struct Change {
    Crops sleep, wake;
};
Change TryGetSeasonChangeCrops() {
    // Adding 3 instead of taking away 1 keeps the number from falling below zero: season 0 gives
    // 3, season 2 gives 1.
    const Season season = GetSeason(), before = Season((int(season) + 3) % 4);
    const Crops now = CropsOf(season), then = CropsOf(before);
    const auto without = [](Crops crops, const Crops& others) {
        std::erase_if(crops, [&](const std::string& crop) { return Contains(others, crop); });
        return crops;
    };
    // Crops that both seasons have drop out: {a, b, c} before and {b, c, d} now leave a to sleep
    // and d to wake.
    return {without(then, now), without(now, then)};
}
std::vector<Goods> CardsOf(const Crops& crops, Look look) {
    std::vector<Goods> cards;
    // A crop without a definition is passed over and uses up none of the three cards.
    for (const std::string& crop : crops)
        if (const auto* kind = MatchObjectDefinition::GetDefinition(crop); kind && cards.size() < shown)
            cards.push_back({.name = kind->Name(), .picture = crop, .look = look});
    return cards;
}
} // namespace

void UIPanel_SeasonOrder::Open() {
    const Change change = TryGetSeasonChangeCrops();
    // Both sides are laid out with three places, so fewer crops on either side are logged and the
    // window stays shut.
    if (change.sleep.size() < shown || change.wake.size() < shown)
        return Log::Error("somethings error!  curSeason crop count :" + std::to_string(change.wake.size()) +
                          ";lastSeason crop count:" + std::to_string(change.sleep.size()));
    UIManager::OpenUIPanel("UIPanel_SeasonOrder");
}
void UIPanel_SeasonOrder::InitPanel() {
    constexpr float cardHeight = 250, arrow = 70, foot = 110;
    const Season season = GetSeason();
    const auto [sleep, wake] = TryGetSeasonChangeCrops();
    Rect room = AddWindow({1500, 680}, Look::Leaf, SeasonChange::TitleOf(season));
    Container()
        .Add<PushButton>("btn_OK", room.CutBottom(foot).Middle(300, 100), Look::Leaf, Say("common.button.ok"))
        .onClick = [this] { CloseBtnClickedEvent(); };
    room = room.Middle(room.Width(), room.Height() - Skin::Cards);
    Container().Add<Label>("label_Desc", room.CutTop(100), Say("window.season.desc3", SeasonChange::NameOf(season)),
                           Skin::Dark(Skin::Speech));
    room = room.Middle(room.Width(), cardHeight);
    const std::vector<Rect> sides = room.Columns(2, arrow);
    const auto lay = [&](const char* name, const Rect& side, const std::vector<Goods>& cards) {
        int i = 0;
        for (const Rect& place : side.Columns(int(shown), Skin::Tabs))
            Container().Add<GoodsCard>(name + std::to_string(i), place, cards.at(std::size_t(i))), ++i;
    };
    lay("left", sides[0], CardsOf(sleep, Look::CardOff));
    lay("right", sides[1], CardsOf(wake, Look::CardGold));
    Container().Add<Label>("arrow", room.Middle(arrow, cardHeight), "›", Skin::Dark(Skin::Prize));
}

void UIPanel_SeasonOrder_Recipe::Open() {
    UIManager::OpenUIPanel("UIPanel_SeasonOrder_Recipe");
}
void UIPanel_SeasonOrder_Recipe::InitPanel() {
    constexpr const char* pictures[] = {"SN_A8", "SN_B11", "SN_C10", "SN_D9"};
    const Season season = GetSeason();
    std::vector<Goods> crops = CardsOf(CropsOf(season), Look::Card);
    // CropsOf has put it in front, so {a, b, c} becomes {b, a, c}. A single crop has nothing to
    // trade places with.
    if (crops.size() > 1) std::swap(crops[0], crops[1]); // that of the season in the middle
    constexpr float cards = 200, seeds = 70;
    Rect room = AddMessage({.title = Say("screen.orders.new"),
                            .look = Look::Leaf,
                            .picture = pictures[int(season)],
                            .isPrize = true,
                            .more = cards + seeds});
    const std::string gift = Say("window.orders.button.convert") + "  <sprite name=" + SeasonSeeds + "> 1";
    // This strip is cut off before the cards are laid, and they get the room that is left.
    Container().Add<Label>("label_reward", room.CutBottom(seeds), gift, Skin::Dark(Skin::Value)).caption.pictureSize =
        1.8f;
    Container().Add<GoodsRow>("grid", room, std::move(crops));
    AddAnswer("btn_OK", Look::Leaf, Say("common.button.claim"));
}
