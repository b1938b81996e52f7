#pragma once
#include "engine/widgets/Widget.h"
#include <deque>

// For screens that come with a service of their own; nothing uses it yet.
//
// Screens of the live-ops services, beside the game's own panels. Each is asked for by a request, in one of four layers
// over them:
//     Templates::Add<NewsView>(); // class NewsView : public AUIView
//     UIService::GetUILayer(UILayerType::Popup).Open({.AssetId = "NewsView"});
// A layer shows one after the other, or one on the other, and hides what is covered.

enum class UILayerType : std::int32_t { Hud = 1, Popup, Fly, Top };
enum class UIState : std::int32_t { None, Scheduled, Visible, Closed };
enum class UIPriority : std::int32_t { Enqueue, Foreground }; // when all others have closed; at once, in front of them
// Hides all below it; is hidden with them; is always seen.
enum class UIVisibleType : std::int32_t { Exclude, Attach, Stand };

struct UIDataBase {
    std::string AssetId, UniqueId; // the template; which of several that it has made
    UIPriority Prio = UIPriority::Enqueue;
    UIVisibleType VisibleType = UIVisibleType::Exclude;
    bool obeyAllocation = false; // waits while the layer is paused
    // How it stands with the request: whoever keeps it, or a copy, sees that change.
    std::shared_ptr<UIState> state = std::make_shared<UIState>();
    UIState State() const { return *state; }
    std::string ScreenId() const { return AssetId + "_" + UniqueId; }
};

// Can be seen, and then takes touches unless it lets them through.
class AUIHideable : public Panel {
public:
    bool blocksRaycasts = true;
    bool IsVisible() const { return isVisible; }
    // True if that has changed.
    bool SetViewVisibility(bool on);

private:
    bool isVisible = true;
};

class AUIView : public AUIHideable {
public:
    UIDataBase data;
    bool caching = false; // kept when it closes, for the next request of its kind

    // Once; each time that it is asked for, and that it closes; before it goes.
    virtual void Load() {}
    virtual void Show() {}
    virtual void Hide() {}
    virtual void Unload() {}

    void ClosePanel();
    // What darkens the others, and what it shows: its children "MaskGroup" and "MainGroup". By and by, or at once.
    void SetMaskGroupAlpha(bool show, bool withTween = false) const { Fade("MaskGroup", show, withTween); }
    void SetMainGroupAlpha(bool show, bool withTween = false) const { Fade("MainGroup", show, withTween); }

private:
    void Fade(const char* group, bool show, bool withTween) const;
};

class AUILayer : public AUIHideable {
public:
    explicit AUILayer(UILayerType type) : Type(type), sortOrder(int(type)) {}
    const UILayerType Type;
    Signal<AUIView&> OnShowUIEvent, OnHideUIEvent, OnVisibleUIEvent; // that changed

    void Open(const UIDataBase& data);
    void Close(const UIDataBase& data);
    void Clear();
    void SetPauseEnterScheduled(bool isPaused);

    bool IsVisualEmpty() const { return stack.empty(); }
    bool IsVisual(const UIDataBase& data) const { return Holds(stack, data); }
    std::vector<Ref<AUIView>> GetVisibleViews() const; // of all that are shown or covered, from back to front
    Ref<AUIView> GetVisibleView(const std::string& screenId) const;
    // One that was kept is taken out, and belongs to the caller; the second looks first for the one that is shown.
    Ref<AUIView> TryGetCachedView(const std::string& assetId);
    Ref<AUIView> GetCacheView(const std::string& assetId, const std::string& uniqueId);

    // Among the layers, the highest in front.
    int GetCanvasSortOrder() const { return sortOrder; }
    void SetCanvasSortOrder(int order);
    void ResetCanvasSortOrder() { SetCanvasSortOrder(int(Type)); }
    void Update() override;

private:
    using Requests = std::deque<UIDataBase>;
    static bool Holds(const Requests& requests, const UIDataBase& data);
    static void Drop(Requests& requests, const UIDataBase& data);
    void Schedule(const UIDataBase& data);
    void DequeueNext();
    void OpenView(const UIDataBase& data);
    void CloseView(const std::string& screenId);
    void OptimizeVisibleViews();
    void SetVisible(AUIView& view, bool on);

    Requests scheduled, stack; // the front-most last
    std::map<std::string, Ref<AUIView>> views;
    std::multimap<std::string, Ref<AUIView>> cached;
    std::vector<Ref<AUIView>> loaded;  // to be shown in the next frame
    std::deque<Ref<AUIView>> unloaded; // one of them goes in a frame
    bool isPaused = false;
    int sortOrder;
};

struct UIService {
    // Made at its first use.
    static AUILayer& GetUILayer(UILayerType type);
    // Closes a screen, wherever it is.
    static void Close(UILayerType type, const UIDataBase& data);
    inline static const PerRun<Signal<UILayerType, const UIDataBase&>> OnCloseUIEvent;
    inline static const PerRun<Signal<UILayerType>> OnAllUIClosed;
    // What any layer tells of its screens.
    inline static const PerRun<Signal<UILayerType, AUIView&>> OnShowUIEvent, OnHideUIEvent, OnVisibleUIEvent;
};
