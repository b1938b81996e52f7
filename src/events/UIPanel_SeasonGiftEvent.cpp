/*
 * Shows the season's pieces as a row that can be scrolled, each above its present, and a second
 * panel that explains the event. LongList asks for a view by index, SlotView::Set dresses it from
 * data.slots, and a tap passes the same index to data.take. OnRefresh sets the number of slots,
 * and OnOpened starts the closing timer and scrolls to a present that is waiting.
 */
#include "events/UIPanel_SeasonGiftEvent.h"
#include "foundation/Terms.h"
#include "foundation/TimerSystem.h"
#include "ui/UIManager.h"

// The decoration, and below it its present; what isn't found yet is only an outline.
class UIPanel_SeasonGiftEvent::SlotView : public Widget {
public:
    void Awake() override {
        constexpr Vec2 arrow{40, 60};
        Rect room = Area();
        gift = Add<PrizeCard>("gift", room.CutBottom(room.Height() * 0.52f, 6));
        icon = Add<Thing>("icon", room.Inside(10, 4));
        // Centred half a card gap beyond the right edge, so that the arrow stands between this
        // slot and the next.
        next = Add<Label>("arrow", room.AtRight(0).Moved(Skin::Cards / 2, 0).Middle(arrow.x, arrow.y), "›",
                          Skin::Dark(Skin::Heading, TextStyle::Align::Centre, Skin::Quiet));
    }
    // Sets both outcomes of each condition, so a view that showed another slot before keeps
    // nothing of it.
    void Set(const Slot& slot, bool isLast) {
        icon->Set(slot.piece);
        icon->hasGlow = slot.isFound;
        icon->tint.look = slot.isFound ? Tint::Look::Plain : Tint::Look::Outline;
        using State = PrizeCard::State;
        // Taken is tested first, because a taken slot is found as well and would otherwise look
        // ready.
        gift->Set(slot.reward, slot.isTaken ? State::Taken : slot.isFound ? State::Ready : State::Ahead);
        next->Show(!isLast);
    }
    Ref<PrizeCard> gift;

private:
    Ref<Thing> icon;
    Ref<Label> next;
};

void UIPanel_SeasonGiftEvent::InitPanel() {
    Rect room = AddWindow({1760, 900}, Look::Grape, data.title);
    Container().Add<EventHead>("head", room.CutTop(EventHead::Height, 30), data.head);
    list = Container().Add<LongList<SlotView>>(
        "grid", room, Vec2{190, 0},
        [this](SlotView& view, int i) {
            view.Set(data.slots[std::size_t(i)], i + 1 == int(data.slots.size()));
            // The click is set along with the slot, so that its index matches what the view shows.
            view.gift->btn->onClick = [this, i, &gift = *view.gift] {
                // The present starts from the place of its card on the screen. The refresh follows
                // the taking, so that it can show the new state.
                data.take(i, UIPoint(gift.GetObject().World().position.XY()));
                Refresh();
            };
        },
        ScrollView::Along::Horizontal);
}
void UIPanel_SeasonGiftEvent::OnRefresh() {
    list->SetCount(data.slots.size());
}
void UIPanel_SeasonGiftEvent::OnOpened() {
    TimerSystem::Instance().AddTimer(*this, data.head.end, [this] { UIManager::CloseUIPanel(*this); });
    const auto ready = std::ranges::find_if(data.slots, [](const Slot& slot) { return slot.isFound && !slot.isTaken; });
    // Goes to the first piece that is found but not taken; without one the list stays where it is.
    if (ready != data.slots.end()) list->Reveal(int(ready - data.slots.begin()));
}

void UIPanel_Tip_SeasonGiftEvent::InitPanel() {
    Rect room = AddWindow({1500, 800}, Look::Sun, Say("window.event.howToPlay"));
    // The button takes its strip from the bottom first, and the steps get what is left.
    Container()
        .Add<PushButton>("btn_Find", room.CutBottom(92, 20).Middle(400, 92), Look::Leaf, Say("common.button.find"))
        .onClick = data.find;
    Container().Add<TipSteps>("steps", room, data.steps);
}
