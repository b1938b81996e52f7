/*
 * Shows over a mist land how much dew there is against what the land takes. ChangeValue alone
 * writes to the bar and remembers the amount in currentNum. RefreshValue counts from there to the
 * amount that MistLandManager reports, and a change of language writes the same amount again.
 */
#include "fog/Component_WorldUIMistSlider.h"
#include "bubbles/Component_WorldPopup.h"
#include "definitions/MistLandDefinition.h"
#include "fog/MistLandManager.h"
#include "foundation/NumberText.h"
#include "foundation/Terms.h"
#include "motion/Tween.h"

void Component_WorldUIMistSlider::Awake() {
    constexpr float height = 84, width = 250, bar = 46;
    beside = {0, -0.5f}; // in the middle of the cloud
    size = {width, height};
    const Rect room = Area().AtRight(width - height / 2).Middle(width - height / 2, bar);
    slider_Mist = Add<ProgressBar>("slider_Mist", room, Look::Sky);
    Add<Sprite>("icon", Area().AtLeft(height - 6), "icon_MistMana");
    // Comes after slider_Mist is made, since ChangeValue writes to it.
    ChangeValue(float(MistLandManager::GetMistManaCount()));
    ScriptLocalization::OnLanguageChanged->Connect(*this, [this] { ChangeValue(currentNum); });
}
void Component_WorldUIMistSlider::LateUpdate() {
    WorldBubble::LateUpdate();
    GetObject().SetAlpha(Owner() && Component_WorldPopup::IsOver(*Owner()) ? 0 : 1);
}

// The size is multiplied by the world scale: 250 wide at a scale of 0.01 reaches 1.25 to either
// side. The edge itself doesn't count.
bool Component_WorldUIMistSlider::IsAt(WorldPoint finger) const {
    const auto& place = GetObject().World();
    const Vec2 off = finger - WorldPoint(place.position.XY());
    return std::abs(off.x) < size.x / 2 * place.scale.x && std::abs(off.y) < size.y / 2 * place.scale.y;
}
void Component_WorldUIMistSlider::RefreshValue(float delay, float seconds) {
    const auto count = float(MistLandManager::GetMistManaCount());
    // The sequence before is finished first, so that currentNum is settled when it is read as the
    // new start.
    if (tween_add) tween_add->Complete();
    // After spending, it counts up from nothing: with 30 shown and 5 left, the bar drops to 0 and
    // climbs to 5.
    if (count < currentNum) ChangeValue(0); // it was spent
    tween_add = Tweens::New(*this)
                    .Wait(delay)
                    .Call([this] { Tween::PunchScale(GetObject(), "shake", 0.5f, {0.1f, 0.1f}); })
                    .Append(*this, seconds, [from = currentNum, count](Component_WorldUIMistSlider& bar, float t) {
                        bar.ChangeValue(from + (count - from) * t);
                    });
}
void Component_WorldUIMistSlider::ChangeValue(float shown) {
    currentNum = shown;
    const MistLandDefinition* land = MistLandManager::CurrMistLand();
    // At least 1, so that no land or a land without a price doesn't lead to a division by zero.
    const int price = std::max(1, land ? land->MistMana : 0);
    const bool isEnough = shown >= float(price);
    slider_Mist->SetLook(isEnough ? Look::Leaf : Look::Sky);
    // The fraction is cut off, so 11.9 of 12 reads "11 / 12" and the full number isn't shown too
    // early.
    slider_Mist->Set(std::min(1.f, shown / float(price)),
                     isEnough ? Say("common.button.showme")
                              : NumberText::Whole(int(shown)) + " / " + NumberText::Whole(price));
}
