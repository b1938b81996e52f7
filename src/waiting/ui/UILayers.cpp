/*
 * Turns requests into screens, layer by layer. Open either puts a request into the queue or hands
 * it to OpenView, which pushes it on the stack and leaves its view to the next Update to be shown.
 * Close takes the request out of both lists, hides the view and, once the stack is empty, opens
 * the next in the queue; Update later keeps or destroys what was closed. UIService makes the four
 * layers at first use and passes their signals on, together with the type of the layer.
 */
#include "waiting/ui/UILayers.h"
#include "engine/Sequence.h"
#include "ui/Templates.h"
#include "ui/UIManager.h"
#include <ranges>

// A view knows its layer by its parent object alone; under any other parent this does nothing.
void AUIView::ClosePanel() {
    for (const UILayerType type : {UILayerType::Hud, UILayerType::Popup, UILayerType::Fly, UILayerType::Top})
        if (GetObject().Parent() == &UIService::GetUILayer(type).GetObject()) return UIService::Close(type, data);
}
bool AUIHideable::SetViewVisibility(bool on) {
    GetObject().SetAlpha(on ? 1 : 0);
    // A hidden view is still there with alpha 0, so it has to let touches through whatever
    // blocksRaycasts says.
    ghost = !(on && blocksRaycasts);
    return std::exchange(isVisible, on) != on;
}
void AUIView::Fade(const char* name, bool show, bool withTween) const {
    const Ref<Object> group = GetObject().Find(name);
    if (!group) return;
    // A fade that still runs would go on changing the alpha against the new one, or after it was
    // set at once.
    Tweens::Instance().KillOf(*group);
    if (withTween)
        Tweens::New(*group).Unscaled().Append(*group, 0.15f, FadeTo(show ? 1 : 0), Linear);
    else
        group->SetAlpha(show ? 1 : 0);
}

AUILayer& UIService::GetUILayer(UILayerType type) {
    static const PerRun<std::map<UILayerType, Ref<AUILayer>>> layers;
    if (layers->empty()) {
        constexpr std::pair<UILayerType, const char*> names[] = {{UILayerType::Hud, "HudPanelLayer"},
                                                                 {UILayerType::Popup, "PopupPanelLayer"},
                                                                 {UILayerType::Fly, "FlyPanelLayer"},
                                                                 {UILayerType::Top, "TopPanelLayer"}};
        Object& all = UIManager::GetUIParent(UILayer::PopupFront).AddChild("UIService");
        for (const auto& [each, name] : names) {
            AUILayer& layer = Widget::Make<AUILayer>(all, name, Rect(), each);
            (*layers)[each] = layer;
            // The handler keeps heard by reference, which holds because the signals are static;
            // the loop variable is gone by then and is copied.
            const auto tell = [each](const auto& heard) {
                return [&, each](AUIView& view) { heard->Raise(each, view); };
            };
            layer.OnShowUIEvent.Connect(tell(OnShowUIEvent));
            layer.OnHideUIEvent.Connect(tell(OnHideUIEvent));
            layer.OnVisibleUIEvent.Connect(tell(OnVisibleUIEvent));
        }
    }
    return *layers->at(type);
}
void UIService::Close(UILayerType type, const UIDataBase& data) {
    AUILayer& layer = GetUILayer(type);
    layer.Close(data);
    OnCloseUIEvent->Raise(type, data);
    // Close has already opened the next request from the queue, so an empty stack here means that
    // none could follow.
    if (layer.IsVisualEmpty()) OnAllUIClosed->Raise(type);
}

// ---- What waits, and what is shown

bool AUILayer::Holds(const Requests& requests, const UIDataBase& data) {
    return Contains(requests, data.ScreenId(), &UIDataBase::ScreenId);
}
void AUILayer::Drop(Requests& requests, const UIDataBase& data) {
    std::erase_if(requests, [id = data.ScreenId()](const UIDataBase& one) {
        if (one.ScreenId() != id) return false;
        *one.state = UIState::Closed;
        return true;
    });
}
// The newest request for a screen counts; it keeps the place of the one before.
void AUILayer::Schedule(const UIDataBase& data) {
    // A request that is sent twice shares its state with the entry it replaces. Scheduled is
    // therefore written last, over the Closed.
    const auto same = std::ranges::find(scheduled, data.ScreenId(), &UIDataBase::ScreenId);
    if (same == scheduled.end())
        scheduled.push_back(data);
    else {
        *same->state = UIState::Closed;
        *same = data;
    }
    *data.state = UIState::Scheduled;
}
// The order of the checks decides. A pause holds back even Foreground if the request obeys it; a
// screen that is on the stack already is left as it is. With A open, an Enqueue B waits while a
// Foreground C goes on top of A, and B comes when both A and C have closed.
void AUILayer::Open(const UIDataBase& data) {
    if (isPaused && data.obeyAllocation) return Schedule(data);
    if (data.Prio == UIPriority::Foreground) Drop(scheduled, data);
    if (IsVisual(data)) return;
    if (data.Prio == UIPriority::Enqueue && (!stack.empty() || Holds(scheduled, data))) return Schedule(data);
    OpenView(data);
}
// The request is moved out before the pop, since OpenView still reads it afterwards.
void AUILayer::DequeueNext() {
    if (!stack.empty() || scheduled.empty()) return;
    const UIDataBase next = std::move(scheduled.front());
    scheduled.pop_front();
    OpenView(next);
}
// The end of a pause opens at most one screen, and that if the stack is empty; the others follow
// as screens close.
void AUILayer::SetPauseEnterScheduled(bool on) {
    isPaused = on;
    if (!on) DequeueNext();
}
void AUILayer::Close(const UIDataBase& data) {
    Drop(scheduled, data);
    if (!IsVisual(data)) return;
    Drop(stack, data);
    CloseView(data.ScreenId());
    DequeueNext();
}
// This goes to CloseView and not through Close, so nothing is taken from the queue in between. The
// front request and the key are copied, because the calls erase the elements that hold them.
void AUILayer::Clear() {
    for (Requests* requests : {&scheduled, &stack})
        while (!requests->empty()) Drop(*requests, UIDataBase(requests->front()));
    while (!views.empty()) CloseView(std::string(views.begin()->first));
}

// ---- Their views

void AUILayer::OpenView(const UIDataBase& data) {
    *data.state = UIState::Visible;
    stack.push_back(data);
    Ref<AUIView> view = TryGetCachedView(data.AssetId);
    if (view)
        view->data = data;
    else {
        const Ref<Object> made = Templates::Make(data.AssetId, &GetObject());
        view = made ? made->Get<AUIView>() : nullptr;
        if (!view) { // nobody waits for what can't come
            Log::Error("There is no screen called " + data.AssetId);
            if (made) Scene::Instance().Destroy(*made);
            Drop(stack, data);
            // A request leaves the queue before it is tried, so a row of failing ones ends at the
            // first that can be made, or with the queue.
            return DequeueNext();
        }
        view->data = data;
        // A new view starts with isVisible true. Hiding it directly raises no event, and makes its
        // showing in Update a change that is told.
        view->SetViewVisibility(false);
        view->Load();
    }
    views[data.ScreenId()] = view;
    loaded.push_back(view);
}
void AUILayer::CloseView(const std::string& screenId) {
    const auto found = views.find(screenId);
    if (found == views.end()) return;
    const Ref<AUIView> view = found->second;
    views.erase(found);
    // A view that closes before its first Update must not be shown afterwards; its Hide and the
    // hide event come all the same.
    std::erase(loaded, view);
    if (view) {
        view->Hide();
        OnHideUIEvent.Raise(*view);
        SetVisible(*view, false);
        unloaded.push_back(view);
    }
    // The request has left the stack by now, so what it covered can come to light again.
    OptimizeVisibleViews();
}
void AUILayer::Update() {
    // The list is emptied before the loop: what Show or a listener opens goes into a fresh one and
    // waits for the next frame, without disturbing this loop.
    for (const Ref<AUIView>& view : std::exchange(loaded, {})) {
        if (!view) continue;
        SetVisible(*view, true);
        view->Show();
        OnShowUIEvent.Raise(*view);
        OptimizeVisibleViews();
    }
    if (unloaded.empty()) return;
    const Ref<AUIView> view = unloaded.front();
    unloaded.pop_front();
    if (!view) return;
    if (view->caching) {
        cached.emplace(view->data.AssetId, view);
        return;
    }
    view->Unload();
    Tweens::After(*view, 1, [view] { Scene::Instance().Destroy(view->GetObject()); });
}
void AUILayer::SetVisible(AUIView& view, bool on) {
    if (view.SetViewVisibility(on)) OnVisibleUIEvent.Raise(view);
}
// Goes from the front to the back until an Exclude covers the rest. With A (Stand), B (Exclude)
// and C (Attach) from back to front, C and B are seen, and so is A because it stands; as Attach it
// would be hidden.
void AUILayer::OptimizeVisibleViews() {
    std::vector<std::pair<Ref<AUIView>, bool>> seen; // from front to back
    bool isCovered = false;
    for (const UIDataBase& data : std::views::reverse(stack)) {
        const Ref<AUIView> view = GetVisibleView(data.ScreenId());
        if (!view) continue;
        seen.emplace_back(view, !isCovered || data.VisibleType == UIVisibleType::Stand);
        isCovered |= data.VisibleType == UIVisibleType::Exclude;
    }
    for (const auto& [view, isSeen] : std::views::reverse(seen)) SetVisible(*view, isSeen);
    if (!seen.empty()) seen.front().first->GetObject().SetOrder(GetObject().Children().size() - 1);
}
Ref<AUIView> AUILayer::TryGetCachedView(const std::string& assetId) {
    const auto kept = cached.find(assetId);
    if (kept == cached.end()) return {};
    const Ref<AUIView> view = kept->second;
    cached.erase(kept);
    return view;
}
Ref<AUIView> AUILayer::GetCacheView(const std::string& assetId, const std::string& uniqueId) {
    const Ref<AUIView> shown = GetVisibleView(UIDataBase{.AssetId = assetId, .UniqueId = uniqueId}.ScreenId());
    return shown ? shown : TryGetCachedView(assetId);
}
// Moving the layers to the last place one by one, in rising order, leaves them sorted. If Hud gets
// 5, the order becomes Popup, Fly, Top, Hud; equal numbers keep the order in which they were
// found.
void AUILayer::SetCanvasSortOrder(int order) {
    sortOrder = order;
    std::vector<Ref<AUILayer>> layers;
    GetObject().Parent()->AllInChildren(layers, true);
    std::ranges::stable_sort(layers, {}, [](const Ref<AUILayer>& layer) { return layer->sortOrder; });
    for (const Ref<AUILayer>& layer : layers) layer->GetObject().SetOrder(layers.size() - 1);
}
Ref<AUIView> AUILayer::GetVisibleView(const std::string& screenId) const {
    const auto found = views.find(screenId);
    return found == views.end() ? nullptr : found->second;
}
// Follows the stack, as the map is sorted by screen id and knows nothing of front and back.
std::vector<Ref<AUIView>> AUILayer::GetVisibleViews() const {
    std::vector<Ref<AUIView>> all;
    for (const UIDataBase& data : stack)
        if (const Ref<AUIView> view = GetVisibleView(data.ScreenId())) all.push_back(view);
    return all;
}
