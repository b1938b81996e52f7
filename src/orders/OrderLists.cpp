/*
 * Fills two long lists of the orders panel: the recipes, and the goods in the larder. AllRecipes
 * flattens the orders into lines, each a heading or up to two recipes, and RecipeLine draws
 * whichever it is given. Both lists work on a copy taken when they are built, so later changes
 * don't show until they are built anew. Whether season orders can be used decides what is open,
 * asleep or left out.
 */
#include "orders/OrderLists.h"
#include "definitions/MatchObjectDefinition.h"
#include "definitions/OrderDefinition.h"
#include "definitions/SeasonProductManager.h"
#include "foundation/NumberText.h"
#include "foundation/Terms.h"
#include "orders/OrderWarehourse.h"
#include "orders/SeasonChange.h"
#include "persistence/Player.h"
#include "ui/Messages.h"
#include "ui/Toast.h"

namespace {
// What stands side by side in the list of recipes, or the heading of those that follow.
struct Recipes {
    std::string heading;
    // Empty for a heading; ShowRecipes takes the height of the line from that.
    std::vector<const OrderDefinition*> orders;
    bool isNow = true; // the neighbours ask for them in this season
};
// Used both for cutting the orders into lines and for the columns that show them, so the two
// always agree.
constexpr int Across = 2;

std::vector<Recipes> AllRecipes() {
    std::vector<Recipes> lines;
    const auto add = [&](std::string heading, const OrderDefinition::List& orders, bool isNow) {
        // Five orders give a heading and lines of 2, 2 and 1; none give no heading either. Index 0
        // opens a new line, so no order lands on the line of the heading.
        if (!orders.empty()) lines.push_back({.heading = std::move(heading)});
        for (std::size_t i = 0; i < orders.size(); ++i) {
            if (i % Across == 0) lines.push_back({.isNow = isNow});
            lines.back().orders.push_back(orders[i]);
        }
    };
    // Without season orders the first group is the one that can be asked for now, and all four
    // seasons follow as a preview. With them that group is left out, and the present season takes
    // its part.
    const bool isSeason = SeasonProductManager::CanUseSeasonOrder();
    if (!isSeason) add(Say("window.season.desc5"), OrderDefinition::GetNewBirdOrder(), true);
    const Season now = GetSeason();
    add(SeasonChange::TitleOf(now), OrderDefinition::SeasonOrderBySeason(now), isSeason);
    for (int i = 0; i < 4; ++i)
        if (const auto other = Season(i); other != now)
            add(SeasonChange::TitleOf(other), OrderDefinition::SeasonOrderBySeason(other), false);
    return lines;
}
// With what it takes, if the player can use that now or later on.
void Fill(ListRow& row, const OrderDefinition& order, bool isNow) {
    constexpr std::size_t most = 3;
    // The level counts only as long as season orders can't be used. An order of level 12 is then
    // closed to a player of level 10, and its note names the 12.
    const bool isOpen = isNow && (SeasonProductManager::CanUseSeasonOrder() || order.OpenLevel <= PlayerLevel());
    // The test comes before the step down, so the body sees 2, 1 and 0, and the unsigned k does no
    // harm by wrapping afterwards.
    for (std::size_t k = most; k-- > 0;) {
        const bool isNeeded = isNow && k < order.PricesList.size();
        Thing& need = row.AtRight<Thing>("needRes" + std::to_string(k), 70);
        // Set both ways, so that a row filled a second time doesn't keep the needs of the order
        // before; the click below is emptied for the same reason.
        need.Show(isNeeded);
        if (!isNeeded) continue;
        need.Set(order.PricesList[k].name);
        need.count.text = std::to_string(order.PricesList[k].num);
    }
    row.Set({.name = order.Name(),
             .picture = order.PrefabName,
             .note = isNow && !isOpen ? Say("common.message.level", order.OpenLevel) : "",
             .look = isOpen ? Look::Card : Look::CardOff});
    row.onClick = isNow ? std::function<void()>() : [] { Toast::ShowTip(Say("window.season.desc6")); };
}
class RecipeLine : public Widget {
public:
    static constexpr float Heading = 56;
    void Set(const Recipes& line) {
        GetOrAdd<Label>("heading", Area().Inside(14, 0)).caption = {
            line.heading, Skin::Dark(Skin::Speech, TextStyle::Align::Left, Skin::Quiet)};
        const std::vector<Rect> places = Area().Columns(Across, Skin::Cards);
        for (std::size_t i = 0; i < places.size(); ++i) {
            ListRow& row = GetOrAdd<ListRow>("recipe" + std::to_string(i), places[i]);
            // A heading hides both places, and an odd last recipe hides the second.
            row.Show(i < line.orders.size());
            if (i < line.orders.size()) Fill(row, *line.orders[i], line.isNow);
        }
    }
};

// Of goods that sleep now: in which seasons they are wanted.
void TellSeasons(const MatchObjectDefinition& goods) {
    // The text names two seasons at most; goods that no season order wants open nothing.
    const std::vector<Season> seasons = OrderDefinition::SeasonOrderCropssByName(goods.PrefabName);
    if (seasons.empty()) return;
    const std::string first = SeasonChange::NameOf(seasons[0]);
    UIPanel_EasyWhithPicPopup::Open({.title = Say("window.season.title"),
                                     .texture = goods.PrefabName,
                                     .content = seasons.size() == 1 ? Say("window.season.desc4", goods.Name(), first)
                                                                    : Say("window.season.desc1", goods.Name(), first,
                                                                          SeasonChange::NameOf(seasons[1]))});
}
} // namespace

void OrderLists::ShowRecipes(Panel& page, const Rect& room) {
    const std::vector<Recipes> lines = AllRecipes();
    std::vector<float> heights;
    // One height for each line and in the same order, since the list asks for its lines by index.
    for (const Recipes& line : lines) heights.push_back(line.orders.empty() ? RecipeLine::Heading : ListRow::Height);
    page.Add<LongList<RecipeLine>>("recipes", room, Vec2{0, ListRow::Height},
                                   [lines](RecipeLine& line, int i) { line.Set(lines[std::size_t(i)]); })
        .SetLengths(std::move(heights));
}
void OrderLists::ShowLarder(Panel& page, const Rect& room) {
    const std::vector<OrderWarehourse::WarehourseGrid> goods = OrderWarehourse::GetWarehouseList();
    auto& list = page.Add<LongList<GoodsCard>>("ingredients", room, Vec2{200, 230}, [goods](GoodsCard& card, int i) {
        const auto& [kind, count] = goods[std::size_t(i)];
        // Goods sleep only when season orders can be used; before that every card is bright and
        // can't be clicked.
        const bool sleeps =
            SeasonProductManager::CanUseSeasonOrder() && !SeasonProductManager::IsCurSeasonProduct(*kind);
        card.Set({.name = kind->Name(),
                  .picture = kind->PrefabName,
                  .note = NumberText::Whole(count),
                  .look = sleeps ? Look::CardOff : Look::Card,
                  .dot = sleeps ? "?" : ""});
        card.onClick = sleeps ? std::function<void()>([kind] { TellSeasons(*kind); }) : nullptr;
    });
    list.empty.text = Say("window.market.description.ingredients");
    list.SetCount(goods.size());
}
