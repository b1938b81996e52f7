#pragma once
#include "engine/Hook.h"
#include "ui/PopupUIBase.h"
#include "ui/Templates.h"
#include <deque>

// Where a panel lies, from back to front. The main screen is in the background; lessons have the last one to
// themselves.
enum class UILayer : std::uint8_t { Background, Normal, Popup, PopupNear, Tip, PopupFront, MostTop, UITutor };

// How a panel joins those that are open: instead of all, as the first (both 1 and 3), instead of the first, as the
// last, which waits hidden until those before it have closed. With nothing open, all are the same.
enum class ShowUIType : std::uint8_t { RemoveAll, RefreshSame, ReplaceFirst, AddFirst, AddLast };

// All panels: which are open, which is in front, and what waits until none is.
class UIManager : public Singleton<UIManager> {
public:
    UIManager();

    // ---- Making known. Most panels say Templates::Add<UIPanel_Shop>(). One that has all it shows in its data is made
    // known with that: it asks for it when it is built, and whenever it refreshes, so nobody has to bring it up to
    // date.
    //     UIManager::Add<UIPanel_Inbox>(LetterBox::Now);
    template <class P>
    static void Add(std::function<typename P::Data()> now, std::string prefabName = std::string(TypeName<P>())) {
        Templates::Add(std::move(prefabName), [now = std::move(now)](Object& object) {
            P& panel = object.Add<P>();
            panel.look = [&panel, now] { panel.data = now(); };
        });
    }

    // ---- Opening. hideOpenUI: the others are hidden meanwhile, and come back later.

    // By the name of a template. None while a lesson runs that doesn't need the panel: it opens when the lesson is
    // over.
    static Ref<PopupUIBase> OpenUIPanel(UIPanelDataBase request, UILayer layer = UILayer::Normal,
                                        ShowUIType type = ShowUIType::AddFirst, bool hideOpenUI = true);
    // With what it is about: OpenUIPanel<UIPanel_Market>({.tab = 2}, UILayer::Popup).
    template <class P>
    static Ref<P> OpenUIPanel(typename P::Data data = {}, UILayer layer = UILayer::Normal,
                              ShowUIType type = ShowUIType::AddFirst, bool hideOpenUI = true) {
        return OpenUIPanel(UIPanelDataBase::With<P>(std::move(data)), layer, type, hideOpenUI).template As<P>();
    }
    // One that stands already. No lesson holds it back.
    static void OpenUIPanel(PopupUIBase& panel, ShowUIType type = ShowUIType::AddFirst, bool hideOpenUI = true);

    // A panel is about to open: what stands over the world gives way.
    inline static const PerRun<Signal<>> OnOpening;
    // False for a panel that has nothing to show now, and so doesn't come.
    inline static const Hook<bool(const std::string& prefabName)> HasContent{[](const std::string&) { return true; }};

    // ---- Closing. The next one comes in front, if it may; then finishCB is called.

    static void CloseUIPanel(PopupUIBase& panel, bool showFirst = true, std::function<void()> finishCB = {});
    static void CloseUIPanel(std::string_view prefabName, bool showFirst = true);
    // With all that waits for it, but for tips. progressCB: what waited for a moment without panels comes then.
    static void CloseAllUI(bool progressCB = false, std::function<void()> closeAllCB = {});
    // Another saved game is loaded: everything closes, and whoever keeps something for a panel forgets it.
    inline static const PerRun<Signal<>> OnDispear;
    // The area is left: its panels and tips go.
    static void LeaveScene();
    // What covers an open panel closes, and it shows what is true now.
    static void RefreshUIPanel(std::string_view name);

    // Something has changed that any of them may show: a price, what is on sale, an event, the day. All open panels are
    // built anew in this frame, however often it is raised.
    inline static const PerRun<Signal<>> OnWorldChanged;

    // ---- What is open

    // From front to back.
    static const std::vector<Ref<PopupUIBase>>& OpenPanels() { return Instance().open; }
    static Ref<PopupUIBase> GetUIByPrefabName(std::string_view name);
    static std::vector<Ref<PopupUIBase>> GetUIsByPrefabName(std::string_view name);
    // The open panel of a kind, or none.
    template <class P> static Ref<P> TryGetUI(std::string_view name = TypeName<P>()) {
        return GetUIByPrefabName(name).template As<P>();
    }
    // A panel is open, or about to be.
    static bool HasUI() { return HasUIInStack() || !Instance().coming.empty(); }
    static bool HasUIInStack() { return !Instance().open.empty(); }

    // ---- What must not interrupt a panel, or a lesson. It is done at once if nothing is in the way; when it opens a
    // panel itself, the rest goes on waiting.

    static void AddActionAfterUI(std::function<void()> action);
    static void AddActionAfterUIandTutor(std::function<void()> action);
    // A tip that is worth nothing elsewhere is dropped with its area; others wait until the player is at home.
    static void TryShowTipActionWithoutUI(bool canChangeScene, std::function<void()> action);
    // Called whenever panels have closed, and when a lesson is over.
    static void ProgressCallBack();
    static void TutorProgressCallBack();

    // ---- Where they lie

    static WidgetRoot& CommonUIRoot() { return *Instance().root; }
    static Object& GetUIParent(UILayer layer) { return *Instance().layers[std::size_t(layer)]; }

    // ---- Nothing uses these yet
    static void CloseUIPanel_StackFirst(int count);
    static void Dispear();
    // Those that wait hidden behind others.
    static void RemoveUIByPrefabName(std::string_view name);
    static bool IsActionAfterUI() { return !Instance().afterUIandTutor.empty(); }
    // Hides all panels and the main screen; tips stay.
    static void SetUIActive(bool on);

private:
    friend class UIKeys;
    friend class PopupUIBase;
    using Panels = std::vector<Ref<PopupUIBase>>;
    using Actions = std::deque<std::function<void()>>;
    struct Request {
        UIPanelDataBase data;
        UILayer layer;
        ShowUIType type;
        bool hideOpenUI;
    };
    enum class Then : std::uint8_t { ShowNext, Progress, Nothing };
    Ref<PopupUIBase> OpenUIPanel_Really(Request request);
    Routine Enter(Ref<PopupUIBase> panel, ShowUIType type, bool hideOthers);
    Routine ShowFirst();
    Routine Hide(Ref<PopupUIBase> panel, bool remove);
    void HideShown();
    void BuildAgain();
    static bool TakesTimeToGo(const Ref<PopupUIBase>& panel);
    Routine Leave(Panels going, Then then, std::function<void()> finishCB);
    void Start(Routine routine) { root->StartRoutine(std::move(routine)); }
    void Forget(PopupUIBase& panel);
    Panels All() const;
    Ref<PopupUIBase> Front() const;
    void Dim();
    static void Run(Actions& actions, bool afterTutor);

    Ref<WidgetRoot> root;
    std::array<Ref<Object>, 8> layers;
    Ref<Backdrop> scene;
    Ref<TouchArea> inputMask;
    Panels open, coming; // coming: while others make room for them
    int leaving = 0, tipsToCome = 0;
    bool isOutdated = false; // what the open ones show
    std::deque<Request> afterGuide;
    Actions afterUI, afterUIandTutor, homeTips;
};
