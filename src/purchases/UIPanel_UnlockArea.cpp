#include "purchases/UIPanel_UnlockArea.h"
#include "engine/Sequence.h"
#include "fog/CloudView.h"
#include "purchases/StorePrices.h"

void UIPanel_UnlockArea::InitPanel() {
    constexpr float share = 0.62f; // of such a picture that is land; above and below it is empty
    constexpr Vec2 window{1040, 950};
    Rect room = LeaveFoot(AddFrame(window, Look::Leaf, data.title));
    room.CutTop(30);
    const float width = room.Width() * 0.92f;
    Panel& view = Container().Add<Panel>("view", room.CutTop(width * share + 50, Skin::Pair));
    view.Add<Thing>("sprite_Icon2", Rect(Vec2{width, width}), data.picture);
    clouds.clear();
    const bool isLocked = !data.waitsFor.empty();
    const Vec2 corner = view.size * (isLocked ? 0.28f : 0.36f);
    for (const Vec2 side : {Vec2{-1, 1}, {1, 1}, {1, -1}, {-1, -1}}) {
        const Vec2 cloud = CloudView::SizeOf(view.size.x * (isLocked ? 0.36f : 0.2f));
        clouds.push_back(view.Add<CloudView>("cloud", Rect({side.x * corner.x, side.y * corner.y}, cloud),
                                             int(clouds.size()), CloudKind::Golden));
    }
    Container().Add<Label>("label_info", room.Inside(30, 0), data.text, Skin::Dark(Skin::Value));
    if (!data.waitsFor.empty()) {
        AddButton<PushButton>("btn_Lock", Look::Off, "<sprite name=icon_Lock>" + data.waitsFor);
        return;
    }
    const auto buy = [this] {
        CloseBtnClickedEvent();
        data.buy();
    };
    if (data.price)
        AddButton<PriceButton>("btn_Buy", data.price).onClick = buy;
    else
        StorePrices::Show(AddButton<PushButton>("btn_Buy", Look::Leaf, ""), data.pack).onClick = buy;
}
// They lay over all of it, and drift to the corners.
void UIPanel_UnlockArea::OnOpened() {
    constexpr float seconds = 1.1f;
    for (const Ref<Widget>& cloud : clouds) {
        Object& object = cloud->GetObject();
        const Vec3 corner = object.Local().position;
        object.SetPosition(corner * 0.4f);
        Tweens::New(*cloud).Unscaled().Append(object, seconds, MoveTo(corner));
    }
}
