#include "purchases/sales/CycleGiftManager.h"
#include "definitions/EconTypes.h"
#include "definitions/ReadGoods.h"
#include "definitions/Remote.h"
#include "definitions/Rewards.h"
#include "engine/Sequence.h"
#include "foundation/Terms.h"
#include "motion/Tween.h"
#include "persistence/Player.h"
#include "ui/AdManager.h"
#include "ui/Toast.h"

namespace {
const Json& Config() {
    return RemoteConfig::Document("activity_cyclegift3");
}
const std::vector<Json>& Gifts() {
    return Config()["packages"].Items();
}
// Who has come further gets something else in its place: {"name": "A1", "num": 3, "name_10": "A2", "num_10": 1}.
std::vector<RewardItem> GoodsOf(const Json& gift) {
    const bool isFar = QZUserModel::Player::Instance().curentLevel >= 10;
    std::vector<RewardItem> goods;
    for (const Json& reward : gift["rewards"].Items()) {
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
    return QZUserModel::Player::Instance().curentLevel < Config().GetInt("open_lv", usually) ? 0 : int(Gifts().size());
}
TimeWindow CycleGiftManager::Window() const {
    return TimeWindow::Read(Config());
}
int CycleGiftManager::Ready() const {
    return bought < int(Gifts().size()) && Gifts()[std::size_t(bought)].GetString("type") != "pay";
}

// ---- What it shows

UIPanel_CycleGift::Data CycleGiftManager::Now() const {
    constexpr int shown = 6;
    UIPanel_CycleGift::Data data{.offer = {.title = ScriptLocalization::Get(Config().GetString("title")),
                                           .hero = row.picture,
                                           .isAloft = true,
                                           .scenery = row.scenery,
                                           .time = Time()},
                                 .taken = bought};
    // After the last the first ones follow, which he has.
    const int count = int(Gifts().size());
    for (int i = bought; i < bought + shown && i - count < bought; ++i) data.packs.push_back(CardOf(i % count));
    return data;
}
Pack CycleGiftManager::CardOf(int gift) const {
    using enum Pack::State;
    const Json& config = Gifts()[std::size_t(gift)];
    const std::string type = config.GetString("type"), free = ScriptLocalization::Get("common.button.free");
    Pack pack{.rewards = GoodsOf(config), .state = gift < bought ? Taken : gift == bought ? Ready : Locked};
    if (type == "pay") {
        const int payID = config.GetInt("pay_id");
        const auto* product = PremiumCurrencyPackDefinition::GetPackByPayID(payID);
        pack.product = {.SaveID = "CycleGift_card" + Text::Of(gift),
                        .OrvelID = Text::Of(payID),
                        .Cost = product ? product->Cost : config.GetFloat("cost"),
                        .BundleItems = pack.rewards};
    } else if (type == "free") {
        pack.button = free;
        pack.take = [gift] { Instance().Take(gift); };
    } else { // for a film
        pack.button = "<sprite name=icon_AD>" + free;
        pack.buttonLook = Look::Sky;
        pack.take = [gift, turn = end] {
            const auto isStill = [gift, turn] { return Instance().end == turn && Instance().CanTake(gift); };
            AdManager::PlayAd(AdManager::ADTag::CycleGift,
                              [gift, isStill] {
                                  if (isStill()) Instance().Take(gift);
                              },
                              {.gives = [gift, isStill] {
                                  return isStill() ? GoodsOf(Gifts()[std::size_t(gift)]) : std::vector<RewardItem>();
                              }});
        };
    }
    if (pack.state == Locked)
        pack.take = [] {
            Toast::ShowScreenTipFlyTip(ScriptLocalization::Get("Obj/Name/Cyclegift/Tips"), InfoTextColorID::Red);
        };
    return pack;
}

// ---- What is taken

void CycleGiftManager::Take(int gift) {
    if (!CanTake(gift)) return;
    Rewards::Grant(GoodsOf(Gifts()[std::size_t(gift)]), EnumEconEarnType::CycleGift);
    GoOn();
    Commit();
    Refresh();
}
void CycleGiftManager::Count(const PaidPack& pack) {
    if (pack.SaveID == "CycleGift_card" + Text::Of(bought)) GoOn();
}
void CycleGiftManager::GoOn() {
    QZAnalyticsHelper::AdjustEventTrack("cyclegift", {{"cardIndex", Text::Of(++bought)}});
}

// ---- The garland

void UIPanel_CycleGift::InitPanel() {
    constexpr float string = 14;
    const std::vector<Rect> rows = AddOffer(data.offer, {1500, 880}).Rows(2, Skin::Padding);
    const std::vector<Rect> above = rows[0].Columns(3, Skin::Padding), below = rows[1].Columns(3, Skin::Padding);
    places = {above[0], below[0], below[1], above[1], above[2], below[2]};
    for (std::size_t i = 1; i < places.size(); ++i) {
        const Vec2 from = places[i - 1].centre, way = places[i].centre - from;
        Container().Add<Box>("string", Rect{from + way * 0.5f, {std::abs(way.x) + string, std::abs(way.y) + string}},
                             Skin::Style(Look::Well));
    }
    shown = data.taken;
    isMoving = false;
}
void UIPanel_CycleGift::OnOpened() {
    constexpr const char* seen = "CycleGift2_IsShowedPanel";
    if (SaveUtils::HasKey(seen)) return;
    SaveUtils::SetInt(seen, 1);
    QZAnalyticsHelper::AdjustEventTrack("firstopen_cyclegiftpanel", {});
}
void UIPanel_CycleGift::OnRefresh() {
    if (isMoving) return;
    if (std::exchange(shown, data.taken) < data.taken) return StartAnimation();
    for (std::size_t i = 0; i < places.size(); ++i) {
        PackCard& card = Container().GetOrAdd<PackCard>("item_" + Text::Of(i + 1), places[i]);
        card.Show(i < data.packs.size());
        if (i < data.packs.size()) ShowPack(card, data.packs[i]);
    }
}
void UIPanel_CycleGift::StartAnimation() {
    constexpr float goes = 0.3f, moves = 0.5f;
    const auto card = [this](std::size_t i) { return Container().GetObject().Find("item_" + Text::Of(i + 1)); };
    isMoving = Container().deaf = true;
    Sequence& sequence = Tweens::New(*this).Unscaled().Append(*card(0), goes, ScaleTo({}));
    for (std::size_t i = 1; i < places.size(); ++i)
        sequence.Insert(goes, *card(i), moves, MoveTo(Vec3(places[i - 1].centre)), InOutQuad);
    sequence.Call([this, card] {
        isMoving = Container().deaf = false;
        card(0)->SetScale(1);
        Refresh();
        Tween::PunchScale(*card(places.size() - 1), "Come", 0.6f, {0.2f, 0.2f});
    });
}
