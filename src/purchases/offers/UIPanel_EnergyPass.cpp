/*
 * Shows the steps of a reward track as a row of columns that scrolls sideways, with one price
 * button for the whole pass. InitPanel builds the frame and the list, OnRefresh sets the count and
 * the button, and the list calls Fill for a column's content. What is drawn comes from data, so a
 * change of the track, the level or the pass needs a refresh to be seen.
 */
#include "purchases/offers/UIPanel_EnergyPass.h"
#include "foundation/Terms.h"
#include "purchases/Billing.h"
#include "ui/GiveReward.h"
#include "ui/Toast.h"

class UIPanel_EnergyPass::Column : public Widget {
public:
    Ref<PackCard> prize;
    Ref<Step> way;
    void Awake() override {
        Rect room = Area();
        // CutBottom takes its strip out of room, so the way has to be cut before the prize gets
        // what is left.
        way = Add<Step>("step", room.CutBottom(62));
        prize = Add<PackCard>("prize", room);
    }
};

void UIPanel_EnergyPass::InitPanel() {
    const Rect room = LeaveFoot(AddOffer(data.offer, Wide));
    list = Container().Add<LongList<Column>>(
        "_ScrollView", room.Middle(room.Width(), std::min(room.Height(), 420.f)), Vec2{240, 0},
        [this](Column& column, int i) { Fill(column, i); }, ScrollView::Along::Horizontal);
}
void UIPanel_EnergyPass::OnRefresh() {
    list->SetCount(data.track.steps.size());
    PushButton& buy = ShowPrice(data.pack, data.track.hasPass);
    if (data.track.hasPass) buy.SetText("<sprite name=icon_Tick>" + Say("UI/GoldPass/Activated"));
    // The exchange runs only with a pass, so this scrolls once for a panel: at the first refresh
    // that finds it paid.
    if (data.track.hasPass && !std::exchange(wasPaid, data.track.hasPass)) OnOpened(); // all that waits for him now
}
// To the first gift that waits, or to where the player is.
void UIPanel_EnergyPass::OnOpened() {
    const RewardTrack& track = data.track;
    int next = int(track.Reached(data.level));
    // Going down leaves the lowest gift that is ready: reached 4.5 with gifts 1 and 3 waiting
    // gives 4, then 3, then 1.
    for (int i = next; i-- > 0;)
        if (track.hasPass && track.IsReady(i, RewardTrack::Pass, data.level)) next = i;
    list->Reveal(std::min(next, int(track.steps.size()) - 1));
}
void UIPanel_EnergyPass::Fill(Column& column, int i) {
    const RewardTrack& track = data.track;
    const RewardTrack::Step& step = track.steps[std::size_t(i)];
    const RewardItem& gift = step.gifts[RewardTrack::Pass];
    const bool isReached = step.need <= data.level, isTaken = track.IsTaken(i, RewardTrack::Pass),
               isReady = track.hasPass && isReached && !isTaken;
    const std::string from = Say("Obj/MiniGames/Unlock", std::to_string(step.need));
    const Look claim = track.hasPass ? Look::Leaf : Look::Grape; // before that a touch pays
    Pack pack{.name = Say("window.container.chance") + Inline(gift),
              .note = from,
              .picture = UIGlobal::GetGiftRewardShowPrefabName(gift),
              .taken = Say("window.market.item.claimed"),
              .dot = isReady ? "!" : "",
              .button = Say(isReached ? "common.button.claim" : "Obj/DuzarUdir/tips12"),
              .buttonLook = isReached ? claim : Look::Off};
    if (isTaken)
        pack.state = Pack::State::Taken;
    else if (isReached)
        pack.state = isReady ? Pack::State::Ready : Pack::State::Premium;
    column.prize->Set(std::move(pack));
    // The pass is looked up at the touch, while isReady stays as it was when the column was
    // filled.
    column.prize->onClick = column.prize->btn->onClick = [=, this, &btn = *column.prize->btn] {
        if (!data.track.hasPass) return Billing::TryMakePurchase(data.pack);
        if (isReady) return data.take(i, UIPoint(btn.GetObject().World().position.XY()));
        if (!isReached) Toast::ShowTip(from);
    };
    const int number = track.NameOf(i);
    const bool isLast = i + 1 == int(track.steps.size());
    // Reached counts in steps but the way in shown numbers, so the difference is added: number 5
    // at i = 2 turns 3.5 into 5.5. The last column, once reached, gets one more.
    const float reached = track.Reached(data.level), beyond = isLast && reached >= float(i + 1) ? 1 : 0;
    column.way->Set(number, reached + beyond + float(number - i - 1), i == 0, isLast);
}
