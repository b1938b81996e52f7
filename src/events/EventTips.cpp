/*
 * Builds the windows that explain an event: how creatures and tokens are made, the two-page
 * version for a neighbour, and one that shows a piece with the neighbours it concerns. The token
 * page is drawn by AddPoints for both event windows. In the two-page window the flag named right
 * says which page is in view, and the arrows and the slide both follow it. Each window is laid out
 * by cutting strips from a rectangle, so the order of the cuts is the layout.
 */
#include "events/EventTips.h"
#include "foundation/Terms.h"
#include "motion/Sparkle.h"

namespace {
constexpr Vec2 Size{1300, 880};
// What brings three of a kind, what they become, and what comes with that.
void AddPoints(Panel& on, Rect room, const UIPanel_Tip_Tiger::Data& data) {
    // The title takes the top and the hint the bottom; the steps get whatever is left. The room is
    // passed by value, so the caller's rectangle stays whole.
    on.Add<Label>("label_title", room.CutTop(110, Skin::Tabs), data.message, Skin::Dark(Skin::Value))
        .caption.leastShare = 1;
    on.Add<Label>("label_desc0", room.CutBottom(90), Say("bubble.MagicWorkshop.hint", data.token),
                  Skin::Dark(Skin::Speech));
    if (data.creatures.empty()) return; // the event has just ended
    const std::string& small = data.creatures.front();
    // The picture reads from left to right: three of the first creature, then one of the last with
    // the token. With a lure, three lures go in front, which makes three steps instead of two.
    std::vector<TipSteps::Step> steps{{{small, small, small}}, {{data.creatures.back()}, "", data.token}};
    if (!data.lure.empty()) steps.insert(steps.begin(), {{data.lure, data.lure, data.lure}});
    on.Add<TipSteps>("steps", room.Inside(0, 10), std::move(steps));
}
} // namespace

void UIPanel_Tip_Tiger::InitPanel() {
    AddPoints(Container(), AddWindow(Size, Look::Sun, Say("window.event.howToPlay")), data);
}

void UIPanel_Tip_EventNpc::InitPanel() {
    constexpr float arrow = 100;
    const Rect room = AddWindow(Size, Look::Sun, Say("window.event.howToPlay"));
    Panel& pages = Container().Add<Panel>("pages", room.Inside(-Skin::Pair, 0));
    // The second page lies beside the first, so without clipping it would stick out of the window.
    pages.clips = true;
    const auto page = [&](const char* name, float at) -> Panel& {
        // The offset counts in page widths: -1 is one page to the left, 0 in view, 1 one page to
        // the right.
        return pages.Add<Panel>(name, pages.Area().Moved(at * pages.size.x, 0));
    };
    Pic1Container = page("Pic1Container", right ? -1 : 0);
    Pic2Container = page("Pic2Container", right ? 0 : 1);
    // Only the size of the room is used, not its position, since the rows are placed inside the
    // page.
    const std::vector<Rect> rows = Rect(room.Size()).Rows(2, Skin::Cards);
    const auto add = [&](const char* name, Rect row, const std::string& text,
                         const std::vector<TipSteps::Step>& steps) {
        Pic1Container->Add<Label>(name, row.CutTop(84), text, Skin::Dark(Skin::Value));
        Pic1Container->Add<TipSteps>("steps", row, steps);
    };
    add("label_title", rows[0], data.find, data.findSteps);
    add("label_desc0", rows[1], data.build, data.buildSteps);
    AddPoints(*Pic2Container, room.Size(), data.points);
    const auto turn = [&](const char* name, float side, const char* sign) {
        const Vec2 at{room.centre.x + side * (room.Width() / 2 + Skin::Padding), room.centre.y};
        PushButton& button = Container().Add<PushButton>(name, {at, {arrow, arrow}}, Look::Leaf, sign, 64);
        // Both arrows do the same, because only the one that leads to the other page is shown.
        button.onClick = [this] { TouchArrow(); };
        return Ref<PushButton>(button);
    };
    leftArrow = turn("leftArrow", -1, "‹");
    RightArrow = turn("RightArrow", 1, "›");
    leftArrow->Show(right);
    RightArrow->Show(!right);
}
void UIPanel_Tip_EventNpc::TouchArrow() {
    // Touches during the slide are ignored, or the page would turn back halfway. The flag is
    // cleared when the slide ends.
    if (std::exchange(moving, true)) return;
    right = !right;
    leftArrow->Show(false);
    RightArrow->Show(false);
    // Both pages travel one page width together. Going right, the first ends at -wide and the
    // second at 0; going back, they end at 0 and wide.
    const float wide = Pic1Container->size.x;
    Tweens::New(*this)
        .Unscaled()
        .Append(Pic1Container->GetObject(), 0.5f, MoveTo({right ? -wide : 0, 0}))
        .Join(Pic2Container->GetObject(), 0.5f, MoveTo({right ? 0 : wide, 0}))
        .OnEnd([this] {
            moving = false;
            leftArrow->Show(right);
            RightArrow->Show(!right);
        });
}

void UIPanel_Tip_HomeNpcFog::InitPanel() {
    Rect room = AddWindow({1360, 900}, Look::Sun, data.name);
    Rect head = room.CutTop(170, Skin::Cards);
    piece = Container().Add<Thing>("drawnObject_Icon3", head.CutLeft(170, Skin::Cards), data.piece);
    piece->hasGlow = true;
    // The head is 170 high, so this label takes the upper 85 and the next one gets the rest.
    Container().Add<Label>("label_desc0", head.CutTop(head.Height() / 2), data.missing,
                           Skin::Dark(Skin::Speech, TextStyle::Align::Left));
    Container().Add<Label>("label_desc1", head, data.where,
                           Skin::Dark(Skin::Body, TextStyle::Align::Left, Skin::Quiet));
    int i = 0;
    // There are as many columns as neighbours, so the running index stays within the list.
    for (const Rect& place : room.Columns(int(data.neighbours.size()), Skin::Cards)) {
        const Neighbour& neighbour = data.neighbours[std::size_t(i++)];
        Pane& card = Container().Add<Pane>("neighbour", place, Skin::Style(Look::Card));
        Rect inside = card.Area().Inside(14);
        inside.CutBottom(8);
        // Cut from the bottom up: the text comes first and so stands lowest, the name goes above
        // it, and the picture fills what remains.
        const Rect words = inside.CutBottom(72);
        card.Add<Label>("label_Name", inside.CutBottom(56).Moved(0, -6), neighbour.name, Skin::Dark(Skin::Speech));
        card.Add<Label>("label_Text", words.Inside(8, 0), neighbour.text,
                        Skin::Dark(Skin::Note, TextStyle::Align::Centre, Skin::Quiet))
            .caption.leastShare = 1;
        card.Add<AreaView>("drawnObject_Icon", inside, neighbour.area);
    }
}
void UIPanel_Tip_HomeNpcFog::OnOpened() {
    Sparkle::Burst(*piece);
}
