#include "hud/IconShelf.h"
#include "ui/OpenThings.h"
#include "ui/UIManager.h"

void IconShelf::Awake() {
    shelf = Add<Pane>("shelf", Rect(), Skin::Style(Look::Bubble));
    btn_More = Add<MoreButton>("btn_More", Area());
    btn_More->onClick = [this] { Unfold(!shelf->GetObject().Active()); };
    dot = Add<Dot>("dot", {size * 0.5f - Vec2{8, 4}, {Dot::Side, Dot::Side}}, "");
    GetObject().Add<Component_CloseWithExternalTap>().Event_CustomToHideOrDestroy = [this] { Unfold(false); };
    UIManager::OnOpening->Connect(*this, [this] { Unfold(false); });
    Set({});
}
void IconShelf::Set(std::vector<Ref<Widget>> to) {
    constexpr float across = 136, down = 162, margin = 26;
    constexpr int most = 5; // in a row
    icons = std::move(to);
    const int count = int(icons.size()), rows = std::max(1, (count + most - 1) / most),
              columns = (count + rows - 1) / rows;
    const Vec2 room{float(columns) * across + 2 * margin, float(rows) * down + margin};
    shelf->Put({{-size.x / 2 - room.x / 2 - 26, room.y / 2 - size.y / 2}, room});
    for (int i = 0; i < count; ++i) {
        Object& icon = icons[std::size_t(i)]->GetObject();
        icon.SetParent(&shelf->GetObject());
        icon.SetPosition({(float(i % columns) + 0.5f) * across + margin - room.x / 2,
                          room.y / 2 - margin - icons[std::size_t(i)]->size.y / 2 - float(i / columns) * down});
        icon.SetScale(1);
    }
    Show(count > 0);
    Unfold(count > 0 && shelf->GetObject().Active());
}
void IconShelf::SetWaiting(int to) {
    waiting = to;
    dot->Set(shelf->GetObject().Active() || waiting == 0 ? "" : std::to_string(waiting));
}
void IconShelf::Unfold(bool on) {
    shelf->Show(on);
    if (on) GetObject().SetOrder(GetObject().Parent()->Children().size() - 1); // over its neighbours
    GetObject().Get<Component_CloseWithExternalTap>()->SetEnabled(on);
    btn_More->Set(on ? 0 : int(icons.size()));
    SetWaiting(waiting);
}
