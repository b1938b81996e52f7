/*
 * Reads a chain of gifts from a server document and keeps the player's place in it: bought is the
 * index of the next gift. Gifts builds a Garland anew at each call, with callbacks that come back
 * here; Now makes cards from it and Count hands it paid orders. A gift that is taken ends in GoOn,
 * which moves bought.
 */
#include "purchases/sales/CycleGiftManager.h"
#include "definitions/ReadGoods.h"
#include "definitions/Remote.h"
#include "foundation/Terms.h"
#include "persistence/Player.h"

namespace {
const Json& Config() {
    return RemoteConfig::Document("activity_cyclegift3");
}
const std::vector<Json>& Packages() {
    return Config()["packages"].Items();
}
// Who has come further gets something else in its place: {"name": "A1", "num": 3, "name_10": "A2", "num_10": 1}.
std::vector<RewardItem> GoodsOf(const Json& gift) {
    const bool isFar = PlayerLevel() >= 10;
    std::vector<RewardItem> goods;
    for (const Json& reward : gift["rewards"].Items()) {
        // A copy, since the document is const. At level 10 the example gives one A2, at level 9
        // three A1; without a positive num_10 the entry stays as it is.
        Json chosen = reward;
        if (isFar && reward.GetInt("num_10") > 0)
            for (const char* member : {"name", "num", "target"})
                chosen.Set(member, reward[std::string(member) + "_10"]);
        for (RewardItem& item : ReadGoods(chosen)) goods.push_back(std::move(item));
    }
    return goods;
}
} // namespace

int CycleGiftManager::Limit() const {
    constexpr int usually = 7;
    const bool isFarEnough = PlayerLevel() >= Config().GetInt("open_lv", usually);
    // One bad gift closes the whole chain, as the player would have to pass it to reach the next.
    // The plain rewards are judged, before GoodsOf looks at the level.
    const auto isSpoiled = [](const Json& gift) {
        const CyclePack pack{.type = gift.GetString("type"), .rewards = ReadGoods(gift["rewards"])};
        if (!pack.IsKnown()) Log::Error("[UIPanel_CycleGiftSlot][ClickBuyBtnEvent] cyclePack.type:" + pack.type);
        return pack.IsSpoiled();
    };
    return isFarEnough && std::ranges::none_of(Packages(), isSpoiled) ? int(Packages().size()) : 0;
}
TimeWindow CycleGiftManager::Window() const {
    return TimeWindow::Read(Config());
}
int CycleGiftManager::Ready() const {
    // The bound comes first: after the last gift, bought equals the size. Gifts for a film count
    // as free too.
    return bought < int(Packages().size()) &&
           CyclePack{.type = Packages()[std::size_t(bought)].GetString("type")}.IsFree();
}

Garland CycleGiftManager::Gifts() const {
    // The turn's end is caught by value, so a film begun in one turn can't take a gift of the
    // next. Comparing with bought refuses a gift that is already taken.
    Garland garland{
        .taken = bought,
        .saveID = "CycleGift_card",
        .end = end,
        .canTake = [turn = end](int gift) { return IsOpen() && Instance().end == turn && gift == Instance().bought; },
        .goOn = [] { Instance().GoOn(); },
        .refresh = Refresh};
    for (const Json& gift : Packages())
        garland.gifts.push_back({.type = gift.GetString("type"),
                                 .payID = gift.GetInt("pay_id"),
                                 .cost = gift.GetInt("cost"),
                                 .rewards = GoodsOf(gift)});
    return garland;
}
UIPanel_CycleGift::Data CycleGiftManager::Now() const {
    return {.offer = {.title = Say(Config().GetString("title")),
                      .hero = row.picture,
                      .isAloft = true,
                      .scenery = row.scenery,
                      .time = Time()},
            .packs = Gifts().NextPacks(),
            .taken = bought};
}

void CycleGiftManager::Count(const PaidPack& pack) {
    Gifts().Paid(pack);
}
void CycleGiftManager::GoOn() {
    // The index before the step is reported: the first gift as 0.
    QZAnalyticsHelper::Track_Event_CycleGift(bought++);
}

void UIPanel_CycleGift::OnOpened() {
    constexpr const char* seen = "CycleGift2_IsShowedPanel";
    if (SaveUtils::HasKey(seen)) return;
    SaveUtils::SetInt(seen, 1);
    QZAnalyticsHelper::Track_Event_FirstOpenPanel("firstopen_cyclegiftpanel");
}
