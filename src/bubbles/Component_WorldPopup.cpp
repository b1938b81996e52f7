#include "bubbles/Component_WorldPopup.h"
#include "board/InputManager.h"
#include "board/MasterObjectMover.h"
#include "engine/Time.h"
#include "objects/Component_ArrowTip.h"
#include "ui/OpenThings.h"
#include "ui/Popups.h"
#include "ui/UIManager.h"

void Component_WorldPopup::RemovePopWorldUI() {
    if (const Ref<Component_WorldPopup> open = *current) open->OnHide();
}
void Component_WorldPopup::Install() {
    UIManager::OnOpening->Connect(RemovePopWorldUI);
    constexpr float interest = 20; // seconds: one that the player has forgotten holds nobody up
    Popups::InTheWay.Enter("a question on the board", [] { return *current && (*current)->age < interest; });
    Popups::Questions.Enter("the one that is open", [] { return *current && !(*current)->isGoing; });
}
bool Component_WorldPopup::IsOver(const Component& owner) {
    const Ref<Component_WorldPopup> open = *current;
    return open && !open->isGoing && open->IsOwnedBy(owner);
}

void Component_WorldPopup::Awake() {
    HideArrow(true);
    GetObject().SetAlpha(0);
    GetObject().Add<Component_CloseWithExternalTap>().Event_CustomToHideOrDestroy = [this] {
        constexpr float hurry = 0.4f; // a second tap on the thing wants it, too
        if (age > hurry || !(InputManager::ObjectUnderCursor() == Thing())) OnHide();
    };
}
void Component_WorldPopup::OnHide() {
    isGoing = true;
    HideArrow(false);
}
void Component_WorldPopup::HideArrow(bool on) const {
    const Ref<DrawnObject> thing = Thing();
    if (const Ref<Component_ArrowTip> arrow = thing ? thing->Part<Component_ArrowTip>() : nullptr)
        arrow->SetCovered(on);
}
void Component_WorldPopup::Update() {
    constexpr float untilSeen = 0.2f;
    if (!isGoing && MasterObjectMover::IsDraggingObject()) OnHide(); // the land is to be seen now
    const float before = std::exchange(age, age + Time::Delta());
    grown = std::clamp(grown + (isGoing ? -1 : 1) * Time::Delta() / seconds, 0.f, 1.f);
    GetObject().SetAlpha(grown * grown);
    if (isGoing && grown <= 0) return Remove();
    if (!isGoing && before < untilSeen && age >= untilSeen) ComeIntoView();
}
