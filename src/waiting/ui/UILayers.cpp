#include "waiting/ui/UILayers.h"
#include "engine/Sequence.h"
#include "ui/Templates.h"
#include "ui/UIManager.h"
#include <ranges>

void AUIView::ClosePanel() {
    for (const UILayerType type : {UILayerType::Hud, UILayerType::Popup, UILayerType::Fly, UILayerType::Top})
        if (GetObject().Parent() == &UIService::GetUILayer(type).GetObject()) return UIService::Close(type, data);
}
bool AUIView::SetViewVisibility(bool on) {
    GetObject().SetAlpha(on ? 1 : 0);
    return std::exchange(ghost, !on) == on;
}

AUILayer& UIService::GetUILayer(UILayerType type) {
    static const PerRun<std::map<UILayerType, Ref<AUILayer>>> layers;
    if (layers->empty()) {
        constexpr std::pair<UILayerType, const char*> names[] = {{UILayerType::Hud, "HudPanelLayer"},
                                                                 {UILayerType::Popup, "PopupPanelLayer"},
                                                                 {UILayerType::Fly, "FlyPanelLayer"},
                                                                 {UILayerType::Top, "TopPanelLayer"}};
        Object& front = UIManager::GetUIParent(UILayer::PopupFront);
        for (const auto& [each, name] : names) {
            AUILayer& layer = front.AddChild(name).Add<AUILayer>();
            (*layers)[each] = layer;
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
    if (layer.IsVisualEmpty()) OnAllUIClosed->Raise(type);
}

// ---- What waits, and what is shown

bool AUILayer::Holds(const Requests& requests, const UIDataBase& data) {
    return Contains(requests, data.ScreenId(), &UIDataBase::ScreenId);
}
void AUILayer::Drop(Requests& requests, const UIDataBase& data) {
    std::erase_if(requests, [id = data.ScreenId()](const UIDataBase& one) { return one.ScreenId() == id; });
}
// The newest request for a screen counts; it keeps the place of the one before.
void AUILayer::Schedule(const UIDataBase& data) {
    const auto same = std::ranges::find(scheduled, data.ScreenId(), &UIDataBase::ScreenId);
    if (same == scheduled.end())
        scheduled.push_back(data);
    else
        *same = data;
}
void AUILayer::Open(const UIDataBase& data) {
    if (isPaused && data.obeyAllocation) return Schedule(data);
    if (data.Prio == UIPriority::Foreground) Drop(scheduled, data);
    if (IsVisual(data)) return;
    if (data.Prio == UIPriority::Enqueue && (!stack.empty() || Holds(scheduled, data))) return Schedule(data);
    stack.push_back(data);
    OpenView(data);
}
void AUILayer::DequeueNext() {
    if (!stack.empty() || scheduled.empty()) return;
    stack.push_back(std::move(scheduled.front()));
    scheduled.pop_front();
    OpenView(UIDataBase(stack.back()));
}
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
void AUILayer::Clear() {
    scheduled.clear();
    stack.clear();
    while (!views.empty()) CloseView(std::string(views.begin()->first));
}

// ---- Their views

void AUILayer::OpenView(const UIDataBase& data) {
    Ref<AUIView> view;
    if (const auto kept = cached.find(data.AssetId); kept != cached.end()) {
        view = kept->second;
        cached.erase(kept);
        view->data = data;
    } else {
        const Ref<Object> made = Templates::Make(data.AssetId, &GetObject());
        view = made ? made->Get<AUIView>() : nullptr;
        if (!view) { // nobody waits for what can't come
            Log::Error("There is no screen called " + data.AssetId);
            if (made) Scene::Instance().Destroy(*made);
            Drop(stack, data);
            return DequeueNext();
        }
        view->data = data;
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
    std::erase(loaded, view);
    if (view) {
        view->Hide();
        OnHideUIEvent.Raise(*view);
        SetVisible(*view, false);
        unloaded.push_back(view);
    }
    OptimizeVisibleViews();
}
void AUILayer::Update() {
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
Ref<AUIView> AUILayer::GetVisibleView(const std::string& screenId) const {
    const auto found = views.find(screenId);
    return found == views.end() ? nullptr : found->second;
}
std::vector<Ref<AUIView>> AUILayer::GetVisibleViews() const {
    std::vector<Ref<AUIView>> all;
    for (const UIDataBase& data : stack)
        if (const Ref<AUIView> view = GetVisibleView(data.ScreenId())) all.push_back(view);
    return all;
}
