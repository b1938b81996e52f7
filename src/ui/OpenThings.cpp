/*
 * Runs things that open outside the panels: closes them, fades them, holds the game still for them
 * and lifts widgets over the panels. Closers enter themselves in a shared list while enabled, and
 * both CloseAll and a touch beside one end in Hide. A transition's Show and Hide only note what is
 * wanted; its Update then moves the alpha there.
 */
#include "ui/OpenThings.h"
#include "engine/Input.h"
#include "engine/Time.h"
#include "engine/widgets/Touches.h"
#include "foundation/Game.h"
#include "ui/UIManager.h"

namespace {
PerRun<std::vector<Ref<Component_CloseWithExternalTap>>> closers;
}
void Component_CloseWithExternalTap::OnEnable() {
    justCreated = true;
    closers->push_back(*this);
}
void Component_CloseWithExternalTap::OnDisable() {
    std::erase(*closers, this);
}
bool Component_CloseWithExternalTap::CloseAll() {
    // A copy, because hiding one may disable it and so erase it from closers during the walk.
    const auto open = *closers;
    for (const auto& one : open)
        if (one) Guarded("Component_CloseWithExternalTap.Hide", [&] { one->Hide(); });
    return !open.empty();
}
void Component_CloseWithExternalTap::Hide() {
    // Each function is copied before the call, so it outlives a call that replaces or clears the
    // member.
    if (auto call = Event_ToCallWhenHideIsActivated) call();
    if (auto call = Event_CustomToHideOrDestroy)
        call();
    else if (const Ref<Component_UITransition> transition = GetObject().Get<Component_UITransition>())
        transition->Hide();
    else
        GetObject().SetActive(false);
}
bool Component_CloseWithExternalTap::TouchedBeside() const {
    const Input& input = Input::Instance();
    std::optional<PixelPoint> at;
    if (input.mousePressed) at = input.mouse;
    for (const Touch& touch : input.touches)
        if (touch.phase == Touch::Phase::Began) at = touch.position;
    if (!at) return false;
    const Ref<TouchArea> touched = Touches::Under(*at);
    // Walks from the touched widget up through its parents. Meeting this object or a modal marker
    // means the touch isn't beside; a touch on no widget at all is.
    for (const Object* object = touched ? &touched->GetObject() : nullptr; object; object = object->Parent())
        if (object == &GetObject() || object->Get<Component_ModalMarker>()) return false;
    return true;
}
void Component_CloseWithExternalTap::Update() {
    // The first Update after enabling only clears the flag and looks at no touch.
    if (!std::exchange(justCreated, false) && TouchedBeside()) Hide();
}

void Component_ModalMarker::OnEnable() {
    Game::Pause(PauseCause::Panel, *this);
}
void Component_ModalMarker::OnDisable() {
    Game::Resume(PauseCause::Panel, *this);
}
bool Component_ModalMarker::AreAnyPopupsShowing() {
    return Game::IsModalShowingInLevel() || UIManager::HasUI();
}

void Component_UITransition::Show() {
    GetObject().SetActive(true);
    if (std::exchange(wanted, true)) return;
    // The delay counts only from fully hidden; half faded, it turns round at once.
    wait = GetObject().Local().alpha > 0 ? 0 : m_delayTransInBySeconds;
}
void Component_UITransition::Hide() {
    if (std::exchange(wanted, false)) wait = GetObject().Local().alpha < 1 ? 0 : m_delayTransOutBySeconds;
}
void Component_UITransition::Update() {
    const float alpha = GetObject().Local().alpha;
    // An exact comparison works because clamp below ends on exactly 0 or 1.
    if (alpha == (wanted ? 1 : 0)) return;
    wait -= Time::Delta();
    if (wait > 0) return;
    const float seconds = wanted ? m_transInSeconds : m_transOutSeconds;
    // With 0.05 seconds and a frame of 0.01 the alpha moves by 0.2, so it takes about five frames;
    // 0 seconds takes one.
    const float step = seconds > 0 ? Time::Delta() / seconds : 1, next = alpha + (wanted ? step : -step);
    GetObject().SetAlpha(std::clamp(next, 0.f, 1.f));
    if (wanted && next >= 1 && m_triggerTransOutAfterTransIn) Hide();
    if (!wanted && next <= 0) GetObject().SetActive(false);
}

void ShowInTop::JumpTop(float seconds) {
    // Unscaled, so the time runs on while the game stands still.
    until = Time::UnscaledNow() + seconds;
    isOverPanels = UIManager::HasUI();
    // Already up: the place noted at the first lift must not be overwritten by the one up there.
    if (lift) return;
    Object& object = GetObject();
    parent = object.Parent();
    const auto& among = parent->Children();
    order = std::size_t(std::ranges::find(among, &object) - among.begin());
    wasHidden = !object.Active();
    Panel& ghost = Widget::Make<Panel>(UIManager::GetUIParent(UILayer::MostTop), "Lifted", Rect());
    ghost.ghost = true;
    lift = ghost.GetObject();
    object.SetParent(lift.Get(), true);
    object.SetActive(true);
}
void ShowInTop::Restore() {
    if (!lift) return;
    const Ref<Object> left = std::exchange(lift, nullptr);
    if (parent) {
        GetObject().SetParent(parent.Get(), true);
        GetObject().SetOrder(order);
        if (wasHidden) GetObject().SetActive(false);
    }
    Scene::Instance().Destroy(*left); // and the widget, when its panel has gone meanwhile
}
void ShowInTop::Update() {
    // It can't be touched up there.
    const bool isFree = isOverPanels && !UIManager::HasUI();
    if (lift && (isFree || Time::UnscaledNow() >= until)) Restore();
}
