/*
 * Lists the things still needed to remove an obstacle, each in a row with its making, its count
 * and a search button. The panel creates the rows and then connects their buttons to data.search,
 * which decides whether the panel may close.
 */
#include "events/UIPanel_NPCEventChainTip.h"
#include "foundation/Terms.h"
#include "ui/Parts.h"

std::string Wish::Text() const {
    // Just the count is coloured: 2 of 3 gives "[D8321F]2[-]/3".
    return std::string(IsMet() ? "[2E8B3D]" : "[D8321F]") + std::to_string(count) + "[-]/" + std::to_string(needed);
}

namespace {
// How the thing is made, how many there are, and a button that leads there.
class UIPanel_NPCEventChainTipItem : public Pane {
public:
    explicit UIPanel_NPCEventChainTipItem(const UIPanel_NPCEventChainTip::Need& need)
        : Pane(Skin::Style(need.wish.IsMet() ? Look::CardGold : Look::Card)), need(need) {}
    void Awake() override {
        constexpr float button = 280, arrow = 34, widest = 104, last = 150;
        Rect room = Area().Moved(0, 3).Inside(24, 12);
        const Rect right = room.CutRight(button, 20);
        if (need.wish.IsMet())
            Add<Sprite>("finish", right.Middle(72, 72), "icon_Tick");
        else
            searchBtn = Add<PushButton>("searchBtn", right.Middle(button, 96), Look::Sky, Say("common.button.find"));
        // Shares what the main icon leaves among the steps, less an arrow each. With 850 left, 5
        // steps would get 136 and are held to 104, while 10 steps get 51. With no steps the
        // division gives infinity, the limit wins, and the loop below draws nothing.
        const float side = std::min(widest, (room.Width() - last) / float(need.from.size()) - arrow);
        for (const std::string& step : need.from) {
            Add<Thing>("other_icon", room.CutLeft(side).Middle(side, side), step);
            Add<Label>("arrow", room.CutLeft(arrow), "›",
                       Skin::Dark(Skin::Heading, TextStyle::Align::Centre, Skin::Quiet));
        }
        Add<Thing>("main_icon", room.CutLeft(last), need.wish.thing, need.wish.Text()).count.style.size = Skin::Value;
        if (need.from.empty())
            Add<Label>("tip", room.Inside(20, 0), Say("收集道具..."), Skin::Dark(Skin::Value, TextStyle::Align::Left));
    }
    // Stays empty when the wish is met, so test it before use.
    Ref<PushButton> searchBtn;

private:
    const UIPanel_NPCEventChainTip::Need need;
};
} // namespace

void UIPanel_NPCEventChainTip::InitPanel() {
    constexpr float row = 176, first = 330;
    const int count = int(data.needs.size());
    // The window is at least two rows high, even for a single need.
    Rect room = AddWindow({1480, 170 + std::max(2.f, float(count)) * (row + Skin::Cards)}, Look::Sun,
                          Say("window.navigation.isnpc.howremove"));
    Container().Add<AreaView>("simple_icon", room.CutLeft(first, Skin::Cards), data.obstacle);
    const std::vector<Rect> rows = room.Rows(count, Skin::Cards);
    for (std::size_t i = 0; i < rows.size(); ++i) {
        const Need& need = data.needs[i];
        const auto& item = Container().Add<UIPanel_NPCEventChainTipItem>("UIPanel_NPCEventChainTipItem",
                                                                         rows[i].Middle(rows[i].Width(), row), need);
        // The row's Awake has made the button by now. The name is captured as a copy, so the
        // action doesn't hang on the need.
        if (item.searchBtn)
            item.searchBtn->onClick = [this, thing = need.wish.thing] {
                // When the search finds nothing the panel stays open, and another need can be
                // tried.
                if (data.search(thing)) CloseBtnClickedEvent();
            };
    }
}
