#pragma once
#include "ui/PopupUIBase.h"
#include "ui/Templates.h"

// Where a panel lies, from back to front.
enum class UILayer : std::uint8_t { Background, Normal, Popup, PopupNear, Tip, PopupFront, MostTop, UITutor };

// How a panel joins those that are open: instead of all, as the first (both 1 and 3), instead of the first, as the
// last, which waits hidden until those before it have closed. With nothing open, all are the same.
enum class ShowUIType : std::uint8_t { RemoveAll, RefreshSame, ReplaceFirst, AddFirst, AddLast };

// All panels: which are open, and which is in front. The back key closes that one.
class UIManager : public Singleton<UIManager> {
public:
    UIManager();

    // Opens a panel by the name of its template. hideOpenUI: the others are hidden meanwhile, and come back later.
    static Ref<PopupUIBase> Open(std::unique_ptr<UIPanelDataBase> data, UILayer layer = UILayer::Normal,
                                 ShowUIType type = ShowUIType::AddFirst, bool hideOpenUI = true);
    static Ref<PopupUIBase> Open(const std::string& prefabName, UILayer layer = UILayer::Normal,
                                 ShowUIType type = ShowUIType::AddFirst, bool hideOpenUI = true) {
        return Open(std::make_unique<UIPanelDataBase>(prefabName), layer, type, hideOpenUI);
    }
    // The next one comes in front, if it may; then finishCB is called.
    static void Close(PopupUIBase& panel, bool showFirst = true, std::function<void()> finishCB = {});
    static void Close(const std::string& prefabName);
    static void CloseAllUI();

    // From front to back.
    static const std::vector<Ref<PopupUIBase>>& OpenPanels() { return Instance().open; }
    static Ref<PopupUIBase> GetUIByPrefabName(std::string_view name);
    // A panel is open, or about to be.
    static bool HasUI() { return HasUIInStack() || !Instance().coming.empty(); }
    static bool HasUIInStack() { return !Instance().open.empty(); }

    static WidgetRoot& CommonUIRoot() { return *Instance().root; }
    static Object& GetUIParent(UILayer layer) { return *Instance().layers[std::size_t(layer)]; }

private:
    friend class UIKeys;
    friend class PopupUIBase;
    Routine Enter(Ref<PopupUIBase> panel, ShowUIType type, bool hideOthers);
    Routine Leave(Ref<PopupUIBase> panel, bool showFirst, std::function<void()> finishCB);
    Routine ShowFirst();
    bool AnyShown() const;
    Routine Hide(Ref<PopupUIBase> panel, bool remove);
    // Starts hiding all that can be seen, and gives the time it takes.
    float HideAll(bool remove);
    void Start(Routine routine);
    static void Forget(PopupUIBase& panel);

    Ref<WidgetRoot> root;
    std::array<Ref<Object>, 8> layers;
    Ref<TouchArea> inputMask;
    std::vector<Ref<PopupUIBase>> open, coming; // coming: while others make room for them
};
