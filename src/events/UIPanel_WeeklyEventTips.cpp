/*
 * Builds a popup in which a row of pictures stands between two banks of clouds, and moves it on
 * and off the screen. InitPanel makes the parts from data and keeps them in above, center, below,
 * title and lbl_continue. ShowPopupTween and HidePopupTween move those same parts, so InitPanel
 * must have run before either of them.
 */
#include "events/UIPanel_WeeklyEventTips.h"
#include "fog/CloudView.h"
#include "foundation/Terms.h"
#include "ui/UIManager.h"

void UIPanel_WeeklyEventTips::InitPanel() {
    SetUseBlur(false);
    SetTweenTime(UITweenSpeed::Custom);
    const Rect all(size);
    const auto addClouds = [&](const char* name, float from, float to) {
        constexpr float wide = 700, across = 320, down = 205;
        Panel& bank = Container().Add<Panel>(name, all);
        int row = 0, shape = 0;
        // Rows go down by 205 until y reaches to. Even rows begin half a cloud step further left
        // than odd ones, so that the clouds don't stand in columns.
        for (float y = from; y > to; y -= down, ++row)
            for (float x = -size.x / 2 - (row % 2 ? 0 : across / 2); x < size.x / 2 + across; x += across)
                bank.Add<CloudView>("cloud", {{x, y}, CloudView::SizeOf(wide)}, shape++, data.clouds);
        return Ref<Panel>(bank);
    };
    above = addClouds("above", size.y / 2 + 100, -200);
    // The guests stand in the clouds, each larger than the one before.
    center = Container().Add<Panel>("center", all);
    const int count = int(data.chain.size());
    const float wide = std::min(1400.f, size.x - 100), smallest = 250, grow = 70, foot = -238;
    float sum = 0;
    for (int i = 0; i < count; ++i) sum += smallest + grow * float(i);
    float x = -wide / 2;
    for (int i = 0; i < count; ++i) {
        // Each picture gets a share of the width in proportion to its side. Three pictures have
        // sides of 250, 320 and 390, together 960, so with a width of 1400 the first gets about
        // 365. Five add up to 1950, and their places are then narrower than they are. An empty
        // chain never gets to this division.
        const float side = smallest + grow * float(i), place = wide * side / sum;
        const Rect at({x + place / 2, foot + side / 2}, {side, side});
        if (i + 1 == count) center->Add<Rays>("rays", at.Middle(1000, 1000));
        center->Add<Thing>("icon", at, data.chain[std::size_t(i)]).alignToBottom = true;
        x += place;
    }
    below = addClouds("below", -370, -size.y / 2 - 300);
    title = Container().Add<Ribbon>("_Lbl_title", {{0, 370}, {820, Ribbon::Height}}, Look::Grape, data.title);
    title->caption.style.size = 58;
    lbl_continue = Container().Add<Label>("lbl_continue", {{0, -400}, {900, 60}}, Say("screen.continue"),
                                          Skin::OverMap(Skin::Speech));
}

namespace {
void Slide(Panel& bank, float from, float to, float seconds) {
    Object& object = bank.GetObject();
    object.SetPosition({0, from});
    Tweens::New(object).Unscaled().Append(object, seconds, MoveTo({0, to}), InOutQuad);
}
} // namespace
Routine UIPanel_WeeklyEventTips::ShowPopupTween() {
    constexpr float close = 0.6f, rise = 0.35f;
    Slide(*above, size.y, 0, close);
    Slide(*below, -size.y, 0, close);
    // The guests start with the clouds but need 0.95 seconds, so they arrive just as the title,
    // which starts at 0.6 and takes 0.35, has its full size. The label fades in after that.
    Slide(*center, -size.y, 0, close + rise);
    title->GetObject().SetScale(0.1f);
    lbl_continue->GetObject().SetAlpha(0);
    co_await RealSeconds{close};
    Tweens::New(*this)
        .Unscaled()
        .Append(title->GetObject(), rise, ScaleTo({1, 1}), OutBack)
        .Append(lbl_continue->GetObject(), rise, FadeTo(1));
}
Routine UIPanel_WeeklyEventTips::HidePopupTween() {
    if (UIManager::GetUIByPrefabName(PrefabName())) co_return; // another one covers it: it comes back as it is
    constexpr float part = 1.2f, fade = 0.3f;
    Tweens::New(*this)
        .Unscaled()
        .Append(title->GetObject(), fade, FadeTo(0))
        .Join(lbl_continue->GetObject(), fade, FadeTo(0));
    Slide(*above, 0, size.y, part);
    Slide(*below, 0, -size.y, part);
    Slide(*center, 0, -size.y, part);
    // Called once the banks are on their way and before the wait, so what it starts runs beside
    // the slides. The early return above skips it.
    data.flyDown();
    co_await RealSeconds{part};
}
