/*
 * Builds the energy window and the scratch card's window from the current state of the shelf and
 * the lottery. For each, Now() gathers everything into Data, InitPanel lays out the frame, and
 * OnRefresh fills it and can run again and again. In the shop, what is sold, its order and the
 * arrow depend on how far the player is with the free energy at home. On the scratch card a tap
 * scratches first and refreshes next, and the foil is then drawn back over the result to be wiped
 * away.
 */
#include "energy_ads/EnergyShop.h"
#include "definitions/LotteryDefinition.h"
#include "definitions/Remote.h"
#include "energy_ads/LotteryManager.h"
#include "engine/Quiet.h"
#include "engine/Random.h"
#include "engine/Sequence.h"
#include "foundation/Terms.h"
#include "ui/AdManager.h"
#include "ui/AudioManager.h"
#include "ui/PointerArrows.h"
#include "ui/UIManager.h"

using Kind = EnergyShelf::Kind;
using State = Pack::State;

namespace {
// Followed by a number from 1; OnRefresh finds the cards again by this name.
constexpr const char* CardName = "UI_EnergyShop_CardItem_";

struct Pictures {
    const char *paid, *coins, *film;
};
// Indexed by Kind, so the rows follow the order of that enum.
constexpr Pictures pictures[] = {{"icon_Energy_ShopPack", "icon_Energy2", "icon_Energy4"},
                                 {"icon_Energy_ENPack", "icon_BlueEnergy2", "icon_BlueEnergy1"},
                                 {"icon_Energy_NPCPack", "icon_PurpleEnergy2", "icon_PurpleEnergy1"}};
Countdown::How Until(DateTime end) {
    return {.end = end, .atEnd = OfferPanel::ShowWhatIsTrue<UIPanel_EnergyShop>};
}

Pack ScratchCard() {
    Pack card{.name = Say("common.button.free"), .picture = "icon_Energy1"};
    // The countdown is set whether the card is ready or locked, but left out while the second free
    // energy is waiting.
    if (!LotteryManager::Get_SecondEnergy()) card.time = Until(ScratchCards::GetNextTimePoint());
    if (ScratchCards::IsCanFlop()) {
        card.state = State::Ready;
        card.button = Say("common.button.showme");
        card.take = [] { UIManager::OpenUIPanel("UIPanel_ScratchCard", UILayer::Popup); };
    } else {
        card.state = State::Locked;
        card.note = Say("window.shop.energy.item1");
    }
    return card;
}
Pack FilmGift(const char* picture, bool isLocked) {
    Pack gift{.name = Say("window.shop.energy.item.ad"),
              .note = Say("window.shop.energy.item4"),
              .picture = picture,
              .rewards = {{EnergyShelf::EnergyOf(EnergyShelf::Here()), EnergyShelf::FilmEnergy}}};
    const DateTime next = EnergyShelf::NextFilm();
    // isLocked means that something free must be taken first. That comes before the waiting time:
    // the note then says so, and no countdown is shown.
    if (!isLocked && next <= TimerService::UtcNow()) {
        gift.button = "<sprite name=icon_AD>" + Say("common.button.ad");
        gift.buttonLook = Look::Sky;
        gift.takeFrom = EnergyShelf::WatchFilm;
    } else {
        gift.state = State::Locked;
        if (isLocked)
            gift.note = Say("screen.energy.freeFirst");
        else
            gift.time = Until(next);
    }
    return gift;
}
} // namespace

UIPanel_EnergyShop::Data UIPanel_EnergyShop::Now() {
    const Kind kind = EnergyShelf::Here();
    const Pictures& look = pictures[std::size_t(kind)];
    // These three hold at home alone, so the islands go straight to the ordinary list.
    const bool isHome = kind == Kind::Home, isFirst = isHome && LotteryManager::Get_FirstEnergy(),
               isSecond = isHome && LotteryManager::Get_SecondEnergy();
    // His first scratch card isn't there yet.
    const bool isHeldBack = isHome && !isFirst && LotteryManager::Get_LockSecondEnergy();
    Data data;
    // Called from two places whose conditions exclude each other through isHeldBack, so the paid
    // pack is added at most once. Without one on offer, no card appears.
    const auto addPaid = [&] {
        if (const auto paid = EnergyShelf::GetPackDefinitionPayEnergy())
            data.packs.push_back(
                {.name = Say(paid->title.c_str()),
                 .note = Say("window.offer.limitTip", std::to_string(paid->left) + "/" + std::to_string(paid->of)),
                 .picture = look.paid,
                 .state = State::Premium,
                 .product = paid->pack});
    };
    if (!isFirst && !isSecond && !isHeldBack) addPaid();
    // With a dirty remote time the card is left out, except for the second free energy.
    if (isHome && !isFirst && !isHeldBack && (isSecond || !TimerService::IsRemoteTimeDirty()))
        data.packs.push_back(ScratchCard());
    constexpr int bonus = 10; // of the pack
    Pack coins{.name = Say("window.shop.energy.item3"),
               .picture = look.coins,
               .rewards = {{EnergyShelf::EnergyOf(kind), EnergyShelf::PackSize() - bonus}},
               .value = "+" + std::to_string(bonus)};
    if (isFirst) {
        coins.state = State::Ready;
        coins.button = Say("common.button.claim");
        coins.takeFrom = LotteryManager::TakeFirstEnergy;
    } else {
        coins.price = {"Coins", EnergyShelf::getCost()};
        coins.takeFrom = EnergyShelf::TryBuyEnegy;
    }
    data.packs.push_back(std::move(coins));
    if (isHeldBack && RemoteConfig::Document("open_pack").GetBool("open_pack_energy")) addPaid();
    if (AdManager::EnableAllWatchAD()) data.packs.push_back(FilmGift(look.film, isFirst || isSecond));
    // Tomorrow matters just when the price has risen, as the day's count then starts over.
    // Otherwise refresh stays empty and OnRefresh hides the clock.
    if (!isFirst && EnergyShelf::IsCostRaised()) data.refresh = TimerService::Tomorrow();
    // True counts as card 1, false as no card. That fits the order above: at the first energy the
    // paid and scratch cards are left out, so the free pack leads; at the second the paid one is
    // left out, so the scratch card leads.
    data.pointAt = isFirst || (isSecond && !isHeldBack);
    return data;
}

void UIPanel_EnergyShop::InitPanel() {
    constexpr float card = 340;
    // Remembered so that OnRefresh notices when the number of cards no longer fits the frame. A
    // single card still gets a frame for two.
    laid = data.packs.size();
    const float count = float(std::max<std::size_t>(2, laid));
    room = AddFrame({(card + Skin::Cards) * count + 60, 710}, Look::Coral, Say("screen.energy.title"));
    room.CutTop(76);
    room = room.Inside(16, 8);
}
void UIPanel_EnergyShop::OnRefresh() {
    if (laid != data.packs.size()) { // the window is as wide as what is sold
        for (Object* part : Container().GetObject().Children()) Scene::Instance().Destroy(*part);
        InitPanel();
    }
    // A copy, because CutBottom shortens what it is called on; cutting room itself would make the
    // cards lower with each refresh.
    Rect rest = room;
    const bool isDear = data.refresh != DateTime();
    Label& time =
        Container().GetOrAdd<Label>("TimeLabel", isDear ? rest.CutBottom(60) : Rect(), "", Skin::Dark(Skin::Value));
    time.Show(isDear);
    if (isDear)
        Countdown::On(time, {.end = data.refresh,
                             .form =
                                 [](double seconds) {
                                     return "<sprite name=icon_Clock>" + Say("window.event.workshop.button.refresh",
                                                                             TimeText::GetFormatCountDownTime(seconds));
                                 },
                             .atEnd = ShowWhatIsTrue<UIPanel_EnergyShop>});
    ShowPacks(rest, data.packs, CardName);
    for (std::size_t i = 1; i <= laid; ++i) {
        const Ref<Object> card = Container().GetObject().Find(CardName + std::to_string(i));
        PackCard& pack = *card->Get<PackCard>();
        // Taken off first on every card, so an arrow from an earlier refresh doesn't stay behind.
        // As i starts at 1, a pointAt of 0 matches none.
        UI_ArrowAlways::Hide(pack);
        if (int(i) != data.pointAt) continue;
        Object& arrow = UI_ArrowAlways::Show(pack).GetObject();
        // The free pack carries its +10, so its arrow moves 80 to the left; the scratch card has
        // no mark and its arrow stays.
        const float beside = data.packs[i - 1].value.empty() ? 0 : 80; // the mark on its edge
        arrow.SetPosition(arrow.Local().position - Vec3(beside, 0));
    }
}
void UIPanel_EnergyShop::OnOpened() {
    if (EnergyShelf::Here() != Kind::Home && EnergyShelf::IsCostHighest()) OnDear->Raise();
}

// ---- The scratch card

namespace {
// A cell below its foil. While it can be scratched, the star on it stretches now and then, or swings.
class UI_EnergyShop_Scratch_Item : public Button {
public:
    float cover = 1; // how much of the foil is left
    // Energy of 0 means still covered. Another value takes the foil off, and the number is written
    // if it is above 0. A cell that need no longer wait has its running motion brought to its end.
    void Set(int energy, bool isWaiting) {
        caption = {energy > 0 ? "<sprite name=icon_Energy>" + std::to_string(energy) : "", Skin::Dark(Skin::Heading)};
        cover = energy == 0 ? 1.f : 0.f;
        waits = isWaiting && energy == 0;
        if (!waits && moving) moving->Complete();
    }
    void Update() override {
        // Quiet::Liveliness() scales the countdown; at 0 it stands still and no new motion begins.
        if (!waits || (untilNext -= Time::UnscaledDelta() * Quiet::Liveliness()) > 0) return;
        constexpr float seconds = 4;
        // 0 stretches, 1 swings and 2 rests. After the first pick the upper bound falls to 1, so a
        // rest can't come again.
        const int motion = Random::Looks().Range(0, isFirst ? 2 : 1);
        isFirst = false;
        // At a liveliness of 1, waiting at least 4 seconds lets the motion of 4 seconds finish
        // before another starts.
        untilNext = Random::Looks().Range(4.f, 7.f);
        if (motion == 2) return; // it rests
        moving = Tweens::New(*this).Unscaled().Append(
            *this, seconds,
            [motion](UI_EnergyShop_Scratch_Item& cell, float t) {
                // The negative half of the punch is halved: t = -0.4 becomes -0.2, which makes the
                // star 0.9 wide and 0.76 high instead of 0.8 and 0.52.
                const float grown = t < 0 ? t / 2 : t; // it doesn't shrivel
                if (motion == 0)
                    cell.stretch = {1 + 0.5f * grown, 1 + 1.2f * grown};
                else
                    cell.tilt = 50 * t;
            },
            Punch);
    }
    void Draw(const Brush& brush) override {
        brush.Box(Skin::Style(Look::CardGold), Area());
        if (cover < 1) caption.Draw(brush, Area().Inside(10));
        if (cover <= 0) return;
        BoxStyle foil = Skin::Style(Look::Grape);
        foil.radius = Skin::Style(Look::CardGold).radius;
        // The foil goes from left to right, as the clip keeps the right part. In a cell 100 wide
        // with cover at 0.5, that is 70 of 140. The 20 on each side leave room for a star that
        // stretches past the cell.
        const Brush::Clip clip(brush, Area().Inside(-20).AtRight((size.x + 40) * cover));
        brush.Box(foil, Area());
        brush.canvas.DrawPicture("icon_Level", brush.ToPixels(Vec2{0, 8}), size.y * 0.62f * brush.Scale(), {},
                                 brush.Alpha(), tilt, false, stretch);
    }

private:
    bool waits = false, isFirst = true;
    // A random start keeps the cells from moving in step.
    float untilNext = Random::Looks().Range(0.f, 4.f), tilt = 0;
    Vec2 stretch{1, 1};
    Ref<Sequence> moving;
};
} // namespace

namespace {
constexpr Vec2 Outside{600, 0}; // so far his picture is out of sight
}
UIPanel_ScratchCard::Data UIPanel_ScratchCard::Now() {
    int most = 0;
    // The largest prize is named in the invitation; without prizes it stays 0.
    for (const LotteryDefinition* prize : LotteryDefinition::Lotterys()) most = std::max(most, prize->Reward.Num);
    const bool isUsed = !ScratchCards::IsCanFlop();
    Data data{.offer = {.title = Say("screen.scratch.title"),
                        .text = isUsed
                                    ? Say("window.shop.energy.item1")
                                    : Say("window.lottery.message", "<sprite name=icon_Energy>" + std::to_string(most)),
                        .hero = "NPC_B_Dialog",
                        .scenery = Scenery::Harvest},
              .cells = std::vector<int>(Cells),
              .isUsed = isUsed,
              .scratch = ScratchCards::Scratch};
    for (const ScratchCards::Scratched& one : ScratchCards::ScratchedToday()) {
        const LotteryDefinition* prize = LotteryDefinition::GetDefinition(one.uid);
        // A position outside the cells is skipped. A uid without a definition still opens its
        // cell, as Unknown. Cells not listed keep their 0, which means covered.
        if (one.pos >= 0 && one.pos < Cells) data.cells[std::size_t(one.pos)] = prize ? prize->Reward.Num : Unknown;
    }
    return data;
}
void UIPanel_ScratchCard::InitPanel() {
    room = AddOffer(data.offer, Wide);
    hero = Container().GetObject().Find("BG/CharaIcon");
    // Kept as the resting place, since Slide moves the picture itself. Showing and hiding both
    // measure from here.
    place = hero->Local().position;
}
// Who brings it comes from the left, and goes there.
void UIPanel_ScratchCard::Slide(Vec3 from, Vec3 to, float seconds) {
    // An earlier slide must end first, or closing during the arrival would leave two motions
    // pulling at the picture.
    Tweens::Instance().KillOf(*hero);
    hero->SetPosition(from);
    Tweens::New(*hero).Unscaled().Append(*hero, seconds, MoveTo(to));
}
void UIPanel_ScratchCard::OnShowBegin() {
    Slide(place - Vec3(Outside), place, 1);
}
Routine UIPanel_ScratchCard::HidePopupTween() {
    constexpr float seconds = 0.5f;
    Slide(place, place - Vec3(Outside), seconds);
    // Waits as long as the slide takes, in real time like the unscaled motion, so he is out of
    // sight before hiding goes on.
    co_await RealSeconds{seconds};
}
// Its hours end under his eyes.
void UIPanel_ScratchCard::Update() {
    OfferPanel::Update();
    // Refresh reads isUsed anew, so this happens once when the card runs out and not on each
    // frame.
    if (!data.isUsed && !ScratchCards::IsCanFlop()) Refresh();
}
void UIPanel_ScratchCard::OnRefresh() {
    ShowText(data.offer);
    constexpr int columns = 3;
    const int count = int(data.cells.size());
    int next = 0;
    // Rounds up to whole rows: 9 cells make 3, 10 would make 4. The return below then leaves the
    // rest of the last row empty.
    for (const Rect& row : room.Rows((count + columns - 1) / columns, Skin::Cards))
        for (const Rect& place : row.Columns(columns, Skin::Cards)) {
            if (next == count) return;
            // Taken before next moves on, so position 0 is named cell_1. The click needs this
            // fixed copy, as next has changed by then.
            const int pos = next++;
            auto& cell = Container().GetOrAdd<UI_EnergyShop_Scratch_Item>("cell_" + std::to_string(next), place);
            cell.Set(data.cells[std::size_t(pos)], !data.isUsed);
            cell.onClick = [this, pos, &cell] {
                if (data.isUsed || data.cells[std::size_t(pos)] != 0) return;
                data.scratch(pos, UIPoint(cell.GetObject().World().position.XY()));
                // Reads the result back into data, which is how the next line learns whether a
                // prize came. It also sets the cell's cover to 0.
                Refresh();
                if (data.cells[std::size_t(pos)] == 0) return; // nothing was to be had
                AudioManager::Play(AudioPlayID::Collect);
                // Puts the foil back over the number that Refresh has just laid open, so that it
                // can be wiped off within a second.
                cell.cover = 1;
                Tweens::New(cell).Unscaled().Append(
                    cell, 1, [](UI_EnergyShop_Scratch_Item& item, float t) { item.cover = 1 - t; });
            };
        }
}
