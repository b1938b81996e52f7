/*
 * Shows land that is under fog, with its contents, a text, and a button that buys it or names what
 * is still missing. InitPanel builds it all from data, and the purchase itself is left to
 * data.buy. AddLand places four clouds at their final positions and keeps them in clouds; OnOpened
 * starts them near the middle and moves them out to there, and HidePopupTween draws them in again.
 * InitPanel therefore has to run before the other two.
 */
#include "purchases/UIPanel_UnlockArea.h"
#include "engine/Sequence.h"
#include "fog/CloudView.h"
#include "fog/Component_FogArea.h"
#include "foundation/Terms.h"
#include "levels/AreaView.h"
#include "motion/Sparkle.h"
#include "purchases/StorePrices.h"
#include "ui/GiveReward.h"

namespace {
constexpr float Closed = 0.4f; // so far from the middle the clouds hide all of it
// With a price in money beside its word.
class BuyNowButton : public PushButton {
public:
    using PushButton::PushButton;
    // The word is put before whatever price is set, so callers pass the bare price.
    void SetText(const std::string& price) { PushButton::SetText(Say("common.button.buyNow") + "  " + price); }
};
} // namespace

void UIPanel_UnlockArea::InitPanel() {
    constexpr Vec2 window{1240, 960};
    constexpr float words = 88, goods = 146;
    Rect room = LeaveFoot(AddFrame(window, Look::Leaf, data.title)).Inside(12, 0);
    room.CutTop(26);
    // If no fog area is found, the window is still built, with an empty row of goods and no cells.
    const Ref<Component_FogArea> land = Component_FogArea::Of(data.land);
    // Each cut takes a strip off the bottom of room, so the order of these calls is the order on
    // screen: goods lowest, the words above them, and the land in what is left.
    AddContents(room.CutBottom(goods), land ? land->Contents() : std::vector<RewardItem>());
    Container().Add<Label>("label_info", room.CutBottom(words).Inside(30, 0), data.text, Skin::Dark(Skin::Value));
    AddLand(room, land ? land->Covered() : LandView::Cells());
    AddBuyButton();
}
void UIPanel_UnlockArea::AddContents(Rect row, const std::vector<RewardItem>& contents) {
    constexpr float widest = 150;
    Container().Add<Box>("inset", row, Skin::Style(Look::Inset));
    // In a row 1000 wide, eight goods get (1000 - 40) / 8 = 120 each, while four would get 240 and
    // are held to 150. The lower limit of 1 avoids dividing by zero when there are none.
    const float count = float(contents.size()), width = std::min(widest, (row.Width() - 40) / std::max(1.f, count));
    Rect rest = row.Middle(count * width, row.Height() - 20);
    for (const RewardItem& item : contents)
        Container()
            .Add<Thing>("item", rest.CutLeft(width), UIGlobal::GetGiftRewardShowPrefabName(item), NumberOf(item))
            .scale = 1.15f;
}
void UIPanel_UnlockArea::AddLand(Rect room, const std::vector<std::pair<int, int>>& cells) {
    const CloudKind kind = CloudKind::Golden;
    Panel& view = Container().Add<Panel>("view", room.Inside(6));
    // The clouds are added to this panel and are cut off at its edge. The land is added to the
    // container beside it, so this clipping doesn't apply to it.
    view.clips = true;
    view.GetObject().SetOrder(1); // behind the title's tails and the cross
    land = Container().Add<LandView>("sprite_Icon2", room, cells, kind);
    land->GetObject().SetOrder(1);
    clouds.clear();
    const bool isLocked = !data.waitsFor.empty();
    // In a view 1000 wide, the clouds of locked land are sized from 340 and sit 340 from the
    // middle, over the land. Otherwise they are sized from 220 and sit at 660, past the edge at
    // 500.
    const Vec2 corner = view.size * (isLocked ? 0.34f : 0.66f);
    for (const Vec2 side : {Vec2{-1, 1}, {1, 1}, {1, -1}, {-1, -1}}) {
        const Vec2 cloud = CloudView::SizeOf(view.size.x * (isLocked ? 0.34f : 0.22f));
        clouds.push_back(view.Add<CloudView>("cloud", Rect({side.x * corner.x, side.y * corner.y}, cloud),
                                             int(clouds.size()), kind));
    }
}
void UIPanel_UnlockArea::AddBuyButton() {
    if (!data.waitsFor.empty()) {
        AddButton<PushButton>("btn_Lock", Look::Off, "<sprite name=icon_Lock>" + data.waitsFor);
        return;
    }
    const auto buy = [this] {
        // The panel is told to close first, so data.buy can't count on it still being open.
        CloseBtnClickedEvent();
        data.buy();
    };
    const auto add = [&](PushButton& button, const std::string& mark) {
        button.onClick = buy;
        const Rect corner = FlagOn(button.Area(), mark).Moved(button.size.x / 2 - 36, -6);
        button.Add<Tag>("mark", corner).Set(mark, Look::Coral);
    };
    // A price in data.price goes before the pack, which is looked at only when there is none.
    if (data.price)
        add(AddButton<PriceButton>("btn_Buy", data.price), "<sprite name=icon_Hot>");
    else {
        auto& button = AddButton<BuyNowButton>("btn_Buy", Look::Leaf, "");
        // The button is widened before add runs, because add places the mark by the button's
        // width.
        button.Put({button.GetObject().Local().position.XY(), button.size + Vec2{70, 0}}); // it says more than a price
        add(StorePrices::Show(button, data.pack), "%");
    }
}
// They lay over all of it, and drift away, or as far as the corners.
void UIPanel_UnlockArea::OnOpened() {
    constexpr float seconds = 1.1f, untilSparks = 0.5f;
    if (land) Tweens::After(*land, untilSparks, [land = land] { Sparkle::Burst(*land); });
    for (const Ref<Widget>& cloud : clouds) {
        Object& object = cloud->GetObject();
        // What AddLand set is where the cloud ends up. A cloud meant for 660 starts at 0.4 of
        // that, 264, and moves out.
        const Vec3 corner = object.Local().position;
        object.SetPosition(corner * Closed);
        Tweens::New(*cloud).Unscaled().Append(object, seconds, MoveTo(corner));
    }
}
// They come back while it fades.
Routine UIPanel_UnlockArea::HidePopupTween() {
    if (UIManager::GetUIByPrefabName(PrefabName())) co_return; // another one covers it: it comes back as it is
    constexpr float seconds = 0.4f;
    for (const char* part : {"btn_Close", "aroundClose"}) Container().GetObject().Find(part)->SetActive(false);
    for (const Ref<Widget>& cloud : clouds) {
        Object& object = cloud->GetObject();
        // If the panel is closed early, the clouds may still be on their way out. That tween is
        // stopped, and the new one starts from wherever the cloud is now.
        Tweens::Instance().KillOf(*cloud);
        Tweens::New(*cloud).Unscaled().Append(object, seconds, MoveTo(object.Local().position * Closed), OutQuad);
    }
    Tweens::New(Container()).Unscaled().Append(Container().GetObject(), seconds, FadeTo(0), InQuad);
    // Waits just as long as the tweens above take, and in real time as they do, so the routine
    // doesn't end before the fade.
    co_await RealSeconds{seconds};
}
