#pragma once
#include "engine/widgets/Touches.h"
#include "ui/Skin.h"
#include "ui/Templates.h"

class PopupUIBase;

// What a panel is opened with: the name of its template, and what it is about.
struct UIPanelDataBase {
    std::string prefabName;
    bool isShowUseTween = true, isHideUseTween = true;
    std::function<void(PopupUIBase&)> fill; // gives a new panel what it is about, before it builds its widgets

    UIPanelDataBase(std::string prefabName, bool isShowUseTween = true, bool isHideUseTween = true)
        : prefabName(std::move(prefabName)), isShowUseTween(isShowUseTween), isHideUseTween(isHideUseTween) {}
    UIPanelDataBase(const char* prefabName) : prefabName(prefabName) {}
    // Under another name for a class that serves several templates.
    template <class P>
    static UIPanelDataBase With(typename P::Data data, std::string prefabName = std::string(TypeName<P>())) {
        UIPanelDataBase request(std::move(prefabName));
        request.fill = [data = std::move(data)](PopupUIBase& panel) {
            if (P* mine = dynamic_cast<P*>(&panel)) mine->data = data;
        };
        return request;
    }
};

// How a panel comes and goes. The ordinary one is Immediate: it counts as there at once, and pops up by the way.
enum class UITweenSpeed : std::uint8_t { Immediate, Normal, Slow, Tip, OtherTip, Custom };

// The base of every panel. It is built when it opens and gone when it closed, so it keeps nothing but its widgets:
//     class UIPanel_Shop : public PopupUIBase {
//     public:
//         struct Data { int page = 0; } data;   // what it is opened with, if anything
//         void InitPanel() override {
//             Rect room = AddWindow({1500, 860}, Look::Coral, Say("screen.shop.title"));
//             btn_Buy = Container().Add<PushButton>("btn_Buy", room.CutBottom(84), Look::Leaf, "...");
//         }
//         void OnRefresh() override { ... }
// Templates::Add<UIPanel_Shop>() makes it known, UIManager::OpenUIPanel<UIPanel_Shop>({.page = 2}) opens it.
class PopupUIBase : public Panel {
public:
    struct Data {
    } data;

    // ---- The hooks, in the order in which they come.
    virtual void InitPanel() {}   // builds the widgets; comes again when the language changes
    virtual void OnRefresh() {}   // shows what is true now; may come any number of times, see Refresh
    virtual void OnShowBegin() {} // each time it comes in front, also when what covered it has closed
    virtual void OnOpened() {}    // once, when the player first sees it: whatever may be done only once
    virtual void OnShowEnd() {}
    virtual void OnHideBegin() {}
    virtual void OnHideEnd() {}
    virtual void OnRemove() {} // it closed for good

    // What the cross, the back key and a tap beside the panel do.
    virtual void CloseBtnClickedEvent();
    // Another way to come and go is asked for in InitPanel. Custom: by routines of the panel's own, which take their
    // time.
    void SetTweenTime(UITweenSpeed speed) { this->speed = speed; }
    virtual Routine ShowPopupTween();
    virtual Routine HidePopupTween();

    // Whatever changes what the panel shows calls this. Data that it was made known with (UIManager::Add) is asked for
    // anew.
    void Refresh();

    bool IsShow() const { return GetObject().ActiveInScene(); }
    const std::string& PrefabName() const { return request.prefabName; }

    void Awake() override;
    void OnDestroy() override;

protected:
    // Everything that moves with the panel, around the middle of the screen.
    Panel& Container() const { return *container; }
    // A window with its title and a cross, at most as wide as the screen allows. Gives the room inside for widgets of
    // the container.
    Rect AddWindow(Vec2 wanted, Look look, std::string title);
    Rect AddWindowAt(const Rect& window, Look look, std::string title, bool hasCross = true);
    // Without it the scene goes on behind the panel.
    void SetUseBlur(bool on) { useBlur = on; }
    // The scene lies deeper behind a prize.
    void SetDeepVeil() { deepVeil = true; }
    // Without it only the panel's own buttons close it.
    void SetClosedBeside(bool on) { closedBeside = on; }

private:
    friend class UIManager;
    void Build();
    // Its widgets once more, in other words.
    void BuildAgain();
    class Mask;
    // A hook in a guard that names the panel.
    void Call(const char* name, void (PopupUIBase::*hook)());
    void Shade(bool covers); // another panel is seen behind it
    UIPanelDataBase request{""};
    std::function<void()> look; // puts into its data what is true now
    Ref<Panel> container;
    Ref<Mask> mask;
    UITweenSpeed speed = UITweenSpeed::Immediate;
    bool built = false, isShowing = false, isHiding = false, leaving = false, opened = false;
    bool useBlur = true, deepVeil = false, closedBeside = true;
    int turn = 0; // changes whenever it is shown or hidden
};
