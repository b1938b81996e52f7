/*
 * Offers a piggy bank whose filling shows how much energy has been gathered, and which can be
 * bought only when full. Share turns the two energy numbers into a part of 1, which drives the
 * pig, the slider and the state of the buy button. InitPanel builds the parts, OnRefresh sets the
 * price and the button, and OnOpened lets the pig fill up.
 */
#include "events/UIPanel_PiggyBank.h"
#include "foundation/NumberText.h"
#include "foundation/Terms.h"
#include "motion/BaseAnimTween.h"

void GlassPig::Draw(const Brush& brush) {
    constexpr float belly = 0.14f, height = 0.58f; // from the foot, in sizes of the picture
    brush.Picture("PigBank_Glass", {}, size.y);
    // At nothing the full picture is left out altogether, since the clip would still show the 0.14
    // below the belly.
    if (share > 0) {
        // The full picture is cut off at the level of the filling: half full shows the lowest 0.14
        // + 0.58 * 0.5 = 0.43 of it, and full 0.72. The face is drawn afterwards, so the filling
        // doesn't cover it.
        const Brush::Clip clip(brush, Area().AtBottom(size.y * (belly + height * std::min(1.f, share))));
        brush.Picture("PigBank_Full", {}, size.y);
    }
    brush.Picture("PigBank_Face", {}, size.y);
}

float UIPanel_PiggyBank::Share() const {
    // A goal of 0 counts as 1, which avoids a division by zero, and more energy than the goal
    // still gives 1. With 30 of 120 it is 0.25.
    return std::min(1.f, float(data.currentEnergy) / float(std::max(1, data.fillFullEnergy)));
}
void UIPanel_PiggyBank::InitPanel() {
    const Rect room = LeaveFoot(AddOffer({.title = Say("window.Piggybank.title"),
                                          .text = Say("window.Piggybank.message"),
                                          .scenery = Scenery::Blossom,
                                          .time = {.end = data.end}}));
    Container().Add<TitleStars>("m_GO_Stars", Container().Area()).GetObject().SetOrder(0); // behind the window
    const bool isFull = Share() >= 1;
    const float side = stage.Width() * 1.04f;
    pig = Container().Add<GlassPig>("pig", stage.AtBottom(side).Middle(side, side).Moved(0, 10));
    pig->share = Share();
    pig->GetObject().Add<Component_GameObjBaseAnimTween>(isFull ? IdleMotion{.sway = 3, .swaySeconds = 0.35f}
                                                                : IdleMotion{.bob = {0, 5}, .bobSeconds = 1.4f});

    // What he gets, and how far it is.
    const Rect card = room.Middle(std::min(room.Width(), 780.f), std::min(room.Height(), 270.f));
    Container().Add<Box>("prize", card, Skin::Style(Look::CardGold));
    const Rect line = card.Middle(card.Width() - 120, 180);
    Container().Add<Label>("m_Lbl_Goal", line.AtTop(96), Inline({"energy", data.fillFullEnergy}),
                           Skin::Light(76, Look::Sun));
    slider = Container().Add<ProgressBar>("m_Slider", line.AtBottom(56), Look::Sun);
    slider->Set(Share(), NumberText::Whole(data.currentEnergy) + " / " + NumberText::Whole(data.fillFullEnergy));
}
void UIPanel_PiggyBank::OnRefresh() {
    // An end without a date means there is no offer to show.
    if (data.end == DateTime()) return CloseBtnClickedEvent();
    PushButton& buy = ShowPrice(data.pack, data.isBought);
    if (Share() >= 1) return;
    // This has to follow ShowPrice, which sets up the button: until the pig is full its look is
    // off and a tap does nothing.
    buy.SetLook(Look::Off);
    buy.onClick = {};
}
// It fills before his eyes.
void UIPanel_PiggyBank::OnOpened() {
    // The share is fixed when the panel opens; t then raises the level from empty to it.
    Tweens::New(*pig).Unscaled().Append(
        *pig, 0.9f, [share = Share()](GlassPig& one, float t) { one.share = share * t; }, OutQuad);
}
