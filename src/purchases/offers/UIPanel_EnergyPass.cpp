#include "purchases/offers/UIPanel_EnergyPass.h"
#include "foundation/Terms.h"
#include "purchases/Billing.h"
#include "purchases/PrizeCard.h"
#include "ui/Toast.h"

class UIPanel_EnergyPass::Column : public Widget {
public:
    Ref<PrizeCard> prize;
    Ref<Step> way;
    void Awake() override {
        Rect room = Area();
        way = Add<Step>("step", room.CutBottom(62));
        prize = Add<PrizeCard>("prize", room);
    }
};

void UIPanel_EnergyPass::InitPanel() {
    const Rect room = LeaveFoot(AddOffer(data.offer, Wide));
    list = Container().Add<LongList<Column>>(
        "_ScrollView", room.Middle(room.Width(), std::min(room.Height(), 420.f)), Vec2{172, 0},
        [this](Column& column, int i) { Fill(column, i); }, ScrollView::Along::Horizontal);
}
void UIPanel_EnergyPass::OnRefresh() {
    list->SetCount(data.track.steps.size());
    PushButton& buy = ShowPrice(data.pack, data.track.hasPass);
    if (data.track.hasPass) buy.SetText("<sprite name=icon_Tick>" + Say("UI/GoldPass/Activated"));
}
// To the first gift that waits, or to where the player is.
void UIPanel_EnergyPass::OnOpened() {
    const RewardTrack& track = data.track;
    int next = int(track.Reached(data.level));
    for (int i = next; i-- > 0;)
        if (track.hasPass && track.IsReady(i, RewardTrack::Pass, data.level)) next = i;
    list->Reveal(std::min(next, int(track.steps.size()) - 1));
}
void UIPanel_EnergyPass::Fill(Column& column, int i) {
    using State = PrizeCard::State;
    const RewardTrack& track = data.track;
    const bool isReady = track.IsReady(i, RewardTrack::Pass, data.level);
    const State other = track.IsTaken(i, RewardTrack::Pass) ? State::Taken : State::Ahead;
    column.prize->Set(track.steps[std::size_t(i)].gifts[RewardTrack::Pass], isReady ? State::Ready : other, false,
                      !track.hasPass);
    column.prize->onClick = column.prize->btn->onClick = [this, i, isReady, &btn = *column.prize->btn] {
        if (!data.track.hasPass) return Billing::TryMakePurchase(data.pack);
        if (isReady) return data.take(i, UIPoint(btn.GetObject().World().position.XY()));
        const int level = data.track.steps[std::size_t(i)].need;
        if (level > data.level) Toast::ShowTip(Say("Obj/MiniGames/Unlock", std::to_string(level)));
    };
    const int number = track.NameOf(i);
    const bool isLast = i + 1 == int(track.steps.size());
    const float reached = track.Reached(data.level), beyond = isLast && reached >= float(i + 1) ? 1 : 0;
    column.way->Set(number, reached + beyond + float(number - i - 1), i == 0, isLast);
}
