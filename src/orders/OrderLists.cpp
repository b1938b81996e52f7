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

namespace {
struct Recipe {
    const OrderDefinition* order;
    std::string closed; // why nobody asks for it now
};
std::vector<Recipe> AllRecipes() {
    std::vector<Recipe> recipes;
    const bool isSeason = SeasonProductManager::CanUseSeasonOrder();
    const int level = PlayerLevel();
    if (!isSeason)
        for (const OrderDefinition* order : OrderDefinition::GetNewBirdOrder())
            recipes.push_back({order, order->OpenLevel > level ? Say("common.message.level", order->OpenLevel) : ""});
    const Season now = GetSeason();
    for (int i = 0; i < 4; ++i) {
        const auto season = Season((int(now) + i) % 4);
        for (const OrderDefinition* order : OrderDefinition::SeasonOrderBySeason(season))
            recipes.push_back({order, isSeason && i == 0 ? "" : SeasonChange::TitleOf(season)});
    }
    return recipes;
}
void Fill(ListRow& row, const Recipe& recipe) {
    const auto& [order, closed] = recipe;
    constexpr std::size_t most = 3;
    for (std::size_t k = most; k-- > 0;) {
        const bool isNeeded = closed.empty() && k < order->PricesList.size();
        Thing& need = row.AtRight<Thing>("needRes" + std::to_string(k), 70);
        need.Show(isNeeded);
        if (!isNeeded) continue;
        need.Set(order->PricesList[k].name);
        need.count.text = std::to_string(order->PricesList[k].num);
    }
    row.Set({.name = order->Name(),
             .picture = order->PrefabName,
             .note = closed,
             .look = closed.empty() ? Look::Card : Look::CardOff});
}

// Of goods that sleep now: in which seasons they are wanted.
void TellSeasons(const MatchObjectDefinition& goods) {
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
    const std::vector<Recipe> recipes = AllRecipes();
    const auto fill = [recipes](ListRow& row, int i) { Fill(row, recipes[std::size_t(i)]); };
    page.Add<LongList<ListRow>>("recipes", room, Vec2{620, ListRow::Height}, fill).SetCount(recipes.size());
}
void OrderLists::ShowLarder(Panel& page, const Rect& room) {
    const std::vector<OrderWarehourse::WarehourseGrid> goods = OrderWarehourse::GetWarehouseList();
    auto& list = page.Add<LongList<GoodsCard>>("ingredients", room, Vec2{200, 230}, [goods](GoodsCard& card, int i) {
        const auto& [kind, count] = goods[std::size_t(i)];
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
