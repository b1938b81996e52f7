#pragma once
#include "engine/widgets/Touches.h"
#include "ui/Skin.h"

// What a panel is opened with: the name of its template. A panel that needs to know more derives its own.
class UIPanelDataBase {
public:
    explicit UIPanelDataBase(std::string prefabName, bool isShowUseTween = true, bool isHideUseTween = true)
        : prefabName(std::move(prefabName)), isShowUseTween(isShowUseTween), isHideUseTween(isHideUseTween) {}
    virtual ~UIPanelDataBase() = default;
    std::string prefabName;
    bool isShowUseTween, isHideUseTween;
};

// How a panel comes and goes. The ordinary one is Immediate: it counts as there at once, and pops up by the way.
enum class UITweenSpeed : std::uint8_t { Immediate, Normal, Slow, Tip, OtherTip, Custom };

// The base of every panel. It is built when it opens and gone when it closed, so it keeps nothing but its widgets:
//     class UIPanel_Shop : public PopupUIBase {
//         void InitPanel() override {
//             Rect room = AddWindow({1500, 860}, Look::Coral, ScriptLocalization::Get("window.shop"));
//             btn_Buy = Container().Add<PushButton>("btn_Buy", room.CutBottom(84), Look::Leaf, "...");
//         }
//         void OnRefresh() override { ... }
// and Templates::Add<UIPanel_Shop>() makes it known.
class PopupUIBase : public Panel {
public:
    // ---- The hooks, in the order in which they come.
    virtual void InitPanel() {}   // builds the widgets; comes again when the language changes
    virtual void OnRefresh() {}   // shows what is true now; may come any number of times
    virtual void OnShowBegin() {} // each time it comes in front, also when what covered it has closed
    virtual void OnOpened() {}    // once, when the player first sees it: whatever may be done only once
    virtual void OnShowEnd() {}
    virtual void OnHideBegin() {}
    virtual void OnHideEnd() {}
    virtual void OnRemove() {} // it closed for good

    // What the cross and a tap beside the panel do.
    virtual void CloseBtnClickedEvent();
    // The other tweens of the game are asked for in InitPanel.
    void SetTweenTime(UITweenSpeed speed);
    bool IsShow() const { return GetObject().ActiveInScene(); }
    const std::string& PrefabName() const { return data->prefabName; }
    // What it was opened with; none when that is of another kind.
    template <class D> D* Data() const { return dynamic_cast<D*>(data.get()); }

    void Awake() override;
    void OnDestroy() override;

protected:
    // Everything that moves with the panel, around the middle of the screen.
    Panel& Container() const { return *container; }
    // A window with its title and a cross, at most as wide as the screen allows. Gives the room inside for widgets of
    // the container.
    Rect AddWindow(Vec2 wanted, Look look, std::string title);
    // Without it the scene goes on behind the panel.
    void SetUseBlur(bool on) { backdrop->Show(on); }
    // Without it only the panel's own buttons close it.
    void SetClosedBeside(bool on) { closedBeside = on; }

private:
    friend class UIManager;
    // Its widgets once more, in other words.
    void BuildAgain();
    // A hook in a guard that names the panel.
    void Call(const char* name, void (PopupUIBase::*hook)());
    void Dim(); // the scene, not at once
    Routine MoveIn();
    Routine MoveOut();
    std::unique_ptr<UIPanelDataBase> data;
    Ref<Panel> container;
    Ref<Widget> backdrop;
    UITweenSpeed speed = UITweenSpeed::Immediate;
    float showTweenTime = 0, hideTweenTime = 0;
    bool isShowing = false, isHiding = false, leaving = false, opened = false, closedBeside = true;
    int turn = 0; // changes whenever it is shown or hidden
};
