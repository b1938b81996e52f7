/*
 * Lays out a pane of icons, kind by kind, beside one button that opens and closes it. Set measures
 * the pane with Fit, removes the old names, places the icons with LayDown and ends in Unfold.
 * Every opening and closing goes through Unfold, which keeps the pane, the number on the button,
 * the dot and the closing by outside taps in step. Awake makes the parts that the others use, so
 * it has to run before Set.
 */
#include "hud/IconShelf.h"
#include "engine/Screen.h"
#include "foundation/Terms.h"
#include "motion/FlyTargets.h"
#include "ui/OpenThings.h"
#include "ui/UIManager.h"

namespace {
constexpr float IconHeight = 140, Words = 54, Down = IconHeight + Words + 12, Heading = 46, Margin = 24;
// Of an icon, which is as wide as the name below it.
float Across() {
    return 168 * Skin::Widening();
}
} // namespace

void IconShelf::Awake() {
    shelf = Add<Pane>("shelf", Rect(), Skin::Style(Look::Bubble));
    btn_More = Add<MoreButton>("btn_More", Area());
    btn_More->onClick = [this] { Unfold(!shelf->GetObject().Active()); };
    dot = Add<Dot>("dot", {size * 0.5f - Vec2{8, 4}, {Dot::Side, Dot::Side}}, "");
    GetObject().Add<Component_CloseWithExternalTap>().Event_CustomToHideOrDestroy = [this] { Unfold(false); };
    UIManager::OnOpening->Connect(*this, [this] { Unfold(false); });
    // With no kinds the count is 0, so the whole widget begins hidden and folded.
    Set({});
}
// As large as all of them need. Returns how many stand in a row.
std::size_t IconShelf::Fit(const std::vector<Kind>& kinds) {
    constexpr float counters = 126, edge = 14; // with the times below them; at the foot of the screen
    constexpr std::size_t most = 7;            // in a row
    std::size_t columns = 0;
    // Never zero, even without icons, so the division for the scale holds.
    float height = Margin;
    for (const auto& [title, icons] : kinds) {
        if (icons.empty()) continue;
        // Rows are rounded up, then the icons are spread evenly over them: 10 icons need (10 + 6)
        // / 7 = 2 rows, and (10 + 1) / 2 = 5 columns, not seven and three.
        const std::size_t rows = (icons.size() + most - 1) / most;
        columns = std::max(columns, (icons.size() + rows - 1) / rows);
        height += Heading + Down * float(rows);
    }
    const Vec2 room{float(columns) * Across() + 2 * Margin, height};
    const float scale = std::min(1.f, (Screen::UIHeight - counters - edge) / height); // four rows are too high
    const float top = Screen::UIHeight / 2 - counters - GetObject().Local().position.y;
    const Vec2 half = room * (scale / 2);
    // Left of the button with a gap of 26, their lower edges level, but pushed down where the top
    // would reach the counters. The room is given unscaled, as the scale is set on the object.
    shelf->Put({{-size.x / 2 - half.x - 26, std::min(half.y - size.y / 2, top - half.y)}, room});
    shelf->GetObject().SetScale(scale);
    return columns;
}
void IconShelf::LayDown(const Icon& icon, float middle, float top) {
    Object& object = icon.widget->GetObject();
    object.SetParent(&shelf->GetObject());
    object.SetPosition({middle, top - icon.widget->size.y / 2});
    object.SetScale(1);
    Label& below = shelf->Add<Label>("name", {{middle, top - IconHeight - Words / 2}, {Across() - 4, Words}}, icon.name,
                                     Skin::Dark(Skin::Note, TextStyle::Align::Centre, Skin::Quiet));
    below.caption.leastShare = 0.95f;  // Japanese has words as wide as this
    below.GetObject().SetScale(0.95f); // two that fill their lines would read as one
}
void IconShelf::Set(const std::vector<Kind>& kinds) {
    const std::size_t columns = Fit(kinds);
    // Walks a copy, as destroying a child may change the list. The names go by their widget name,
    // which LayDown gives to each of them.
    for (Object* old : std::vector(shelf->GetObject().Children()))
        if (old->Name() == "name") Scene::Instance().DestroyNow(*old);
    std::vector<std::string> names;
    Rect rest = shelf->Area().Inside(Margin, Margin / 2);
    for (const auto& [title, icons] : kinds) {
        Label& label =
            shelf->GetOrAdd<Label>(title, Rect(), Say(title), Skin::Dark(Skin::Note, TextStyle::Align::Left));
        label.Show(!icons.empty());
        if (icons.empty()) continue;
        label.Put(rest.CutTop(Heading).AtTop(40)); // below it are the icons' dots
        for (std::size_t i = 0; i < icons.size(); ++i) {
            // With 10 icons in 5 columns, i = 5 cuts off the first row; the last one is cut after
            // the loop. Columns can't be 0 here, since empty kinds were skipped.
            if (i > 0 && i % columns == 0) rest.CutTop(Down);
            names.push_back(icons[i].widget->GetObject().Name());
            LayDown(icons[i], rest.Left() + (float(i % columns) + 0.5f) * Across(), rest.Top());
        }
        rest.CutTop(Down);
    }
    count = int(names.size());
    FlyTargets::SetDoor(*btn_More, names);
    Show(count > 0);
    Unfold(count > 0 && shelf->GetObject().Active());
}
void IconShelf::SetWaiting(int to) {
    // Kept while the shelf is open and the dot blank, so that folding brings the number back.
    waiting = to;
    dot->Set(shelf->GetObject().Active() || waiting == 0 ? "" : std::to_string(waiting));
}
void IconShelf::Unfold(bool on) {
    shelf->Show(on);
    if (on) GetObject().SetOrder(GetObject().Parent()->Children().size() - 1); // over its neighbours
    GetObject().Get<Component_CloseWithExternalTap>()->SetEnabled(on);
    btn_More->Set(on ? 0 : count);
    SetWaiting(waiting);
}
