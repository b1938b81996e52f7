#include "fog/Component_MainFogLock.h"
#include "bubbles/Component_WorldPopup.h"
#include "engine/widgets/Views.h"
#include "ui/Parts.h"

void Component_MainFogLock::Show(Ref<Component_MainFogLock>& lock, Component& over, const Wishes& wishes) {
    if (lock && lock->wishes == wishes) return;
    if (lock) lock->Remove();
    lock = nullptr;
    if (!wishes.Empty())
        lock = Over<Component_MainFogLock>(Board::InWorldUIRoot(), over,
                                           wishes.price > 0 ? "WorldUI_Slider_Fog" : "WorldUI_MainFogLock", wishes);
}

std::string Component_MainFogLock::Text() const {
    if (wishes.price > 0) return std::to_string(wishes.paid) + " / " + std::to_string(wishes.price);
    std::string text;
    for (const Wish& wish : wishes.all)
        text += (text.empty() ? "" : ", ") + (wish.text.empty() ? wish.picture : wish.text);
    return text;
}
void Component_MainFogLock::Awake() {
    constexpr float height = 84, side = 64, margin = 20, tick = 34;
    beside = {0, -0.5f}; // in the middle of the clouds
    if (wishes.price > 0) {
        size = {250, height};
        Rect room = Area().AtRight(250 - side / 2).Middle(250 - side / 2, 46);
        auto& bar = Add<ProgressBar>("slider", room, wishes.paid < wishes.price ? Look::Grape : Look::Leaf);
        bar.Set(float(wishes.paid) / float(wishes.price), Text());
        Add<Sprite>("icon", Area().AtLeft(height - 6), "icon_Mana");
        return;
    }
    std::vector<float> widths;
    for (const Wish& wish : wishes.all) {
        const float text = Label(wish.text, Skin::Dark(Skin::Value)).caption.Layout({}).Extent().x;
        widths.push_back(side + (wish.text.empty() ? 0 : Skin::Pair + text));
    }
    size = {2 * margin - Skin::Cards, height};
    for (const float width : widths) size.x += width + Skin::Cards;
    Add<Box>("LvLockBase", Area(), Skin::Style(Look::Bubble));
    Rect room = Area().Inside(margin, 10).Moved(0, 3);
    for (std::size_t i = 0; i < wishes.all.size(); ++i) {
        const Wish& wish = wishes.all[i];
        Rect part = room.CutLeft(widths[i], Skin::Cards);
        const Rect picture = part.CutLeft(side, Skin::Pair);
        Add<Sprite>("imageIcon", picture, wish.picture);
        if (wish.isMet) Add<Sprite>("LvUnLock", picture.AtRight(tick).AtBottom(tick).Moved(6, -2), "icon_Tick");
        if (!wish.text.empty()) Add<Label>("LvLabel", part, wish.text, Skin::Dark(Skin::Value));
    }
}
void Component_MainFogLock::LateUpdate() {
    WorldBubble::LateUpdate();
    GetObject().SetAlpha(Owner() && Component_WorldPopup::IsOver(*Owner()) ? 0 : 1);
}
