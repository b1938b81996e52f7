/*
 * Runs the life of a bubble that asks something: it fades in, waits, fades out and is removed. The
 * one that Open made last is in current, and RemoveAutoClose moves it over to staying. OnHide
 * merely marks a bubble as going; Update does the fading and the removal, so a bubble may still be
 * there for a while after it was closed.
 */
#include "bubbles/Component_WorldPopup.h"
#include "board/InputManager.h"
#include "board/MasterObjectMover.h"
#include "engine/Time.h"
#include "objects/Component_ArrowTip.h"
#include "ui/OpenThings.h"
#include "ui/Popups.h"
#include "ui/UIManager.h"

namespace {
constexpr float Interest = 20; // seconds: one that the player has forgotten holds nobody up
}

void Component_WorldPopup::RemovePopWorldUI() {
    if (const Ref<Component_WorldPopup> open = *current) open->OnHide();
}
void Component_WorldPopup::Install() {
    UIManager::OnOpening->Connect(RemovePopWorldUI);
    Popups::InTheWay.Enter("a question on the board", [] {
        const auto isNew = [](const Ref<Component_WorldPopup>& one) { return one && one->age < Interest; };
        // A bubble that is fading out still counts here until it is gone, unlike in the check for
        // Questions below.
        return isNew(*current) || std::ranges::any_of(*staying, isNew);
    });
    Popups::Questions.Enter("those that are open", [] {
        const auto isAsked = [](const Ref<Component_WorldPopup>& one) { return one && !one->isGoing; };
        return isAsked(*current) || std::ranges::any_of(*staying, isAsked);
    });
}
bool Component_WorldPopup::IsOver(const Component& owner) {
    const auto isOver = [&](const Ref<Component_WorldPopup>& one) {
        return one && !one->isGoing && one->IsOwnedBy(owner);
    };
    return isOver(*current) || std::ranges::any_of(*staying, isOver);
}

void Component_WorldPopup::Awake() {
    HideArrow(true);
    GetObject().SetAlpha(0);
    GetObject().Add<Component_CloseWithExternalTap>().Event_CustomToHideOrDestroy = [this] {
        constexpr float hurry = 0.4f; // a second tap on the thing wants it, too
        if (age <= hurry && InputManager::ObjectUnderCursor() == Thing()) return;
        // Set only if this tap starts the closing. Update then keeps the faded bubble until the
        // finger is up, so Open still finds it.
        isHeld = !isGoing;
        OnHide();
    };
}
void Component_WorldPopup::OnHide() {
    isGoing = true;
    HideArrow(false);
}
void Component_WorldPopup::RemoveAutoClose() {
    if (const auto closing = GetObject().Get<Component_CloseWithExternalTap>()) closing->SetEnabled(false);
    // Once out of current, it is no longer hidden by the next Open or by RemovePopWorldUI.
    if (*current == this) *current = nullptr;
    std::erase(*staying, nullptr);
    staying->emplace_back(*this);
}
bool Component_WorldPopup::IsLeftOpen() const {
    return age >= Interest && std::ranges::any_of(*staying, [this](const auto& one) { return one == this; });
}
void Component_WorldPopup::HideArrow(bool on) const {
    const Ref<DrawnObject> thing = Thing();
    if (const Ref<Component_ArrowTip> arrow = thing ? thing->Part<Component_ArrowTip>() : nullptr)
        arrow->SetCovered(on);
}
void Component_WorldPopup::Update() {
    constexpr float untilSeen = 0.2f;
    const bool isInTheWay = MasterObjectMover::IsDraggingObject(); // the land is to be seen now
    // Those in staying are not closed by a drag: they fade out below and come back when it ends.
    if (!isGoing && isInTheWay && !Contains(*staying, this)) OnHide();
    const float before = std::exchange(age, age + Time::Delta());
    grown = std::clamp(grown + (isGoing || isInTheWay ? -1 : 1) * Time::Delta() / seconds, 0.f, 1.f);
    GetObject().SetAlpha(grown * grown);
    if (isGoing && grown <= 0 && !(isHeld && InputManager::MainActionDown())) return Remove();
    // Comparing the age before and after this frame makes it happen once: 0.19 to 0.21 passes the
    // mark, 0.21 to 0.23 doesn't.
    if (!isGoing && before < untilSeen && age >= untilSeen) ComeIntoView();
}
