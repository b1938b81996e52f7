/*
 * Opens, covers, closes and keeps screens in the popup layer, and tries the widgets that stand on
 * such layers. Requests go to the layer as UIDataBase values; those that can't be shown yet wait,
 * and frames have to pass before screens have finished coming and going. The screens write what
 * happens to them into a shared log, and Shown turns the visible ones into a short string. Boxes
 * to check, a breathing button and the blurred backdrop are tested here as well.
 */
#include "waiting/ui/UILayers.h"
#include "engine/Screen.h"
#include "engine/widgets/Touches.h"
#include "Frames.h"
#include "QuietRun.h"
#include "ui/Templates.h"
#include "ui/UIManager.h"
#include "waiting/ui/GaussianBlurEffect.h"
#include "waiting/ui/UI_CheckBox.h"
#include "waiting/ui/UIButtonScale.h"

namespace {
std::string log; // what the screens did

// One class serves both templates; the name of its object decides whether it is kept after
// closing.
struct News : AUIView {
    void Awake() override { caching = GetObject().Name() == "Kept"; }
    void Load() override { log += "load "; }
    void Show() override { log += "show "; }
    void Hide() override { log += "hide "; }
    void Unload() override { log += "unload "; }
};

struct Layers : testing::Test {
    QuietRun run;
    AUILayer& layer = UIService::GetUILayer(UILayerType::Popup);
    Layers() {
        // The log is shared by all tests, so each begins with an empty one.
        log.clear();
        for (const char* name : {"News", "Kept"}) Templates::Add(name, [](Object& object) { object.Add<News>(); });
    }
    // A request that doesn't wait in line: its priority brings it in front of what is already
    // shown.
    static UIDataBase In(const char* id, UIVisibleType type = UIVisibleType::Exclude) {
        return {.AssetId = "News", .UniqueId = id, .Prio = UIPriority::Foreground, .VisibleType = type};
    }
    // From back to front; those that are covered in brackets.
    std::string Shown() const {
        std::string all;
        for (const Ref<AUIView>& view : layer.GetVisibleViews())
            all += view->IsVisible() ? view->data.UniqueId : "(" + view->data.UniqueId + ")";
        return all;
    }
};

TEST_F(Layers, ScreensComeOneAfterTheOther) {
    // Only the first is shown and the others wait. The second b doesn't lead to a second screen:
    // once b is closed below, d follows.
    for (const char* id : {"a", "b", "c", "b"}) layer.Open({.AssetId = "News", .UniqueId = id});
    layer.Open({.AssetId = "Nobody"});
    Frames(2);
    EXPECT_EQ(Shown(), "a");
    // This c is already waiting. Asked for again with the higher priority it comes at once, and
    // leaves its place in the line.
    layer.Open(In("c"));
    Frames(2);
    EXPECT_EQ(Shown(), "(a)c") << "it waits no more";
    // A view is found by asset and id, joined by an underscore.
    layer.GetVisibleView("News_c")->ClosePanel();
    layer.Close(In("a"));
    Frames(2);
    EXPECT_EQ(Shown(), "b");
    layer.SetPauseEnterScheduled(true);
    // With the pause set, obeyAllocation makes d wait in spite of its priority. It comes when b
    // has gone, as the order "-b+d" shows.
    layer.Open({.AssetId = "News", .UniqueId = "d", .Prio = UIPriority::Foreground, .obeyAllocation = true});
    int closed = 0;
    UIService::OnAllUIClosed->Connect([&](UILayerType) { ++closed; });
    std::string told;
    UIService::OnShowUIEvent->Connect([&](UILayerType type, AUIView& view) {
        EXPECT_EQ(type, UILayerType::Popup);
        told += "+" + view.data.UniqueId;
    });
    UIService::OnHideUIEvent->Connect([&](UILayerType, AUIView& view) { told += "-" + view.data.UniqueId; });
    UIService::Close(UILayerType::Popup, In("b"));
    Frames(2);
    EXPECT_EQ(Shown(), "d") << "what nobody can make holds up nobody";
    // One screen follows the other, so the layer never counts as empty here.
    EXPECT_EQ(closed, 0);
    EXPECT_EQ(told, "-b+d");
    layer.Clear();
    EXPECT_TRUE(layer.IsVisualEmpty());
}

TEST_F(Layers, WhatIsCoveredIsHidden) {
    using enum UIVisibleType;
    struct Case {
        std::vector<UIVisibleType> types;
        const char* shown;
    };
    // An Exclude hides what lies below it, except a Stand. In the first case 2 covers 1 but not 0,
    // and the Attach above it stays. In the second the upper Exclude hides the lower one too,
    // while a Stand on top hides nobody.
    for (const Case& one : {Case{{Stand, Attach, Exclude, Attach}, "0(1)23"},
                            {{Attach, Exclude, Exclude, Stand}, "(0)(1)23"},
                            {{Exclude, Attach}, "01"}}) {
        for (std::size_t i = 0; i < one.types.size(); ++i) layer.Open(In(std::to_string(i).c_str(), one.types[i]));
        Frames(2);
        EXPECT_EQ(Shown(), one.shown);
        // The next case uses the same ids again, so these screens must be gone.
        layer.Clear();
    }
}

TEST_F(Layers, SomeAreKept) {
    const UIDataBase kept{.AssetId = "Kept"}, other{.AssetId = "News"};
    for (const UIDataBase& data : {kept, kept, other, other}) {
        layer.Open(data);
        Frames(2);
        layer.Close(data);
        Frames(2);
    }
    // The kept screen is loaded once, and its second opening only shows it. The other is loaded
    // and unloaded both times.
    EXPECT_EQ(log, "load show hide show hide load show hide unload load show hide unload ");
}

TEST_F(Layers, ABoxInAGroupIsCheckedAlone) {
    Object& front = UIManager::GetUIParent(UILayer::Popup);
    auto& group = front.Add<UI_CheckBoxGroup>();
    std::string heard;
    std::vector<Ref<UI_CheckBox>> boxes;
    for (const char* name : {"a", "b", "c"}) {
        auto& box = Widget::Make<UI_CheckBox>(front, name, Rect(60, 60), UI_CheckBox::Face{"icon_Tick"},
                                              UI_CheckBox::Face{"icon_Lock"});
        box.onValueChanged = [&heard, name](bool on) { heard += (on ? "+" : "-") + std::string(name); };
        // A box is checked when it is made. As each joins the group, the one checked before gives
        // way, so a and then b go off and c remains.
        box.SetToggleGroup(group);
        boxes.push_back(box);
    }
    EXPECT_EQ(std::exchange(heard, ""), "-a-b");
    boxes[2]->Click();
    EXPECT_EQ(heard, "") << "one of them is always checked";
    boxes[0]->Click();
    // The old box is told before the new one.
    EXPECT_EQ(std::exchange(heard, ""), "-c+a");
    // Unlike a click, Submit also unchecks the only checked box of the group, and the second call
    // checks it again.
    boxes[0]->Submit(); // by a key he can do without any
    boxes[0]->Submit();
    EXPECT_EQ(std::exchange(heard, ""), "-a+a");
    // This one is checked already, so nothing is heard. The next is checked silently, but the one
    // that gives way for it still tells.
    boxes[0]->Set(true);
    boxes[1]->Set(true, false);
    EXPECT_EQ(std::exchange(heard, ""), "-a");
    // While this is allowed, checking a box doesn't uncheck the others, so b and c are both on.
    group.allowSwitchOff = true;
    boxes[2]->Set(true);
    EXPECT_EQ(group.ActiveToggles().size(), 2u);
    group.SetAllTogglesOff();
    EXPECT_EQ(std::exchange(heard, ""), "+c-b-c");
    group.allowSwitchOff = false;
    boxes[0]->Set(true);
    boxes[0]->SetEnabled(false);
    boxes[0]->Submit();
    boxes[1]->Set(true);
    // Neither Submit nor the group touches a while it is switched off, so no "-a" is heard when b
    // is checked.
    EXPECT_EQ(heard, "+a+b") << "one that is switched off is left alone";
}

TEST_F(Layers, AButtonGivesWayAndBreathesUntilItIsTouched) {
    auto& button = Widget::Make<UIButtonScale>(UIManager::GetUIParent(UILayer::Popup), "button", Rect(60, 60), true);
    Object& object = button.GetObject();
    float least = 1, most = 1;
    // Long enough to take in the smallest and the largest size of the breathing.
    for (int i = 0; i < 400; ++i) {
        Frames(1);
        least = std::min(least, object.Local().scale.x);
        most = std::max(most, object.Local().scale.x);
    }
    EXPECT_NEAR(least, 0.94f, 0.01f);
    EXPECT_NEAR(most, 1.1f, 0.01f);
    for (const bool down : {true, false}) {
        button.Press(down);
        Frames(10);
        EXPECT_NEAR(object.Local().scale.x, down ? 0.9f : 1, 0.001f);
    }
    Frames(100);
    // The touch has ended the breathing for good: 100 frames after letting go the size is exactly
    // 1.
    EXPECT_EQ(object.Local().scale.x, 1);
}

TEST_F(Layers, ARequestSaysHowItStands) {
    // The requests are const and are asked themselves; State looks up how the layer stands to
    // them, without a frame in between.
    const UIDataBase first{.AssetId = "News", .UniqueId = "a"}, second{.AssetId = "News", .UniqueId = "b"};
    const auto states = [&] { return std::pair(first.State(), second.State()); };
    using enum UIState;
    EXPECT_EQ(states(), std::pair(None, None));
    layer.Open(first);
    layer.Open(second);
    EXPECT_EQ(states(), std::pair(Visible, Scheduled));
    layer.Close(first);
    EXPECT_EQ(states(), std::pair(Closed, Visible));
    layer.Clear();
    EXPECT_EQ(states(), std::pair(Closed, Closed));
    const UIDataBase nobody{.AssetId = "Nobody"};
    layer.Open(nobody);
    // What can't be made counts as closed at once and doesn't stay scheduled.
    EXPECT_EQ(nobody.State(), Closed);
}

TEST_F(Layers, AScreenThatWasKeptCanBeTakenOut) {
    const UIDataBase kept{.AssetId = "Kept", .UniqueId = "a"};
    layer.Open(kept);
    Frames(2);
    const Ref<AUIView> view = layer.GetCacheView("Kept", "a");
    EXPECT_TRUE(view);
    EXPECT_FALSE(layer.TryGetCachedView("Kept")) << "it is shown";
    layer.Close(kept);
    Frames(2);
    // The id needn't be the one it was shown with: asked for as b, the layer hands out the screen
    // that was a. That takes it out, so the next try finds nothing.
    EXPECT_EQ(layer.GetCacheView("Kept", "b"), view);
    EXPECT_FALSE(layer.TryGetCachedView("Kept"));
}

TEST_F(Layers, LayersAreHiddenAndOrdered) {
    layer.Open(In("a"));
    Frames(2);
    const Ref<AUIView> view = layer.GetVisibleView("News_a");
    view->size = {200, 200};
    TouchArea& button = view->Add<TouchArea>("button", {200, 200});
    Object& group = view->GetObject().AddChild("MainGroup");
    // The button covers the middle of the screen, so it is what a finger there would meet unless
    // the view is hidden or lets touches through.
    const auto touched = [&] { return Touches::Under(Screen::ToPixels(UIPoint())) == &button; };
    EXPECT_TRUE(touched());
    EXPECT_TRUE(layer.SetViewVisibility(false));
    // The result tells whether anything changed; the layer is already hidden.
    EXPECT_FALSE(layer.SetViewVisibility(false));
    EXPECT_FALSE(touched());
    EXPECT_EQ(view->GetObject().World().alpha, 0);
    layer.SetViewVisibility(true);
    view->blocksRaycasts = false;
    view->SetViewVisibility(true);
    EXPECT_FALSE(touched()) << "it lets touches through";

    // With true as second argument the group fades, and is still on its way after 4 frames.
    // Without it the value is set at once.
    view->SetMainGroupAlpha(false, true);
    Frames(4);
    EXPECT_GT(group.Local().alpha, 0);
    EXPECT_LT(group.Local().alpha, 1);
    Frames(10);
    EXPECT_EQ(group.Local().alpha, 0);
    view->SetMainGroupAlpha(true);
    EXPECT_EQ(group.Local().alpha, 1);

    // The last child of the parent is the one in front. A higher order moves the layer there, and
    // the reset puts it back at index 1.
    const auto front = [&] { return layer.GetObject().Parent()->Children().back()->Name(); };
    EXPECT_EQ(front(), "TopPanelLayer");
    layer.SetCanvasSortOrder(9);
    EXPECT_EQ(front(), "PopupPanelLayer");
    layer.ResetCanvasSortOrder();
    EXPECT_EQ(front(), "TopPanelLayer");
    EXPECT_EQ(layer.GetObject().Parent()->Children()[1], &layer.GetObject());
}

TEST_F(Layers, TheLandIsBlurredWithoutAPanel) {
    const auto alpha = [] {
        const Ref<Object> land = UIManager::CommonUIRoot().GetObject().Find("BehindMain/Backdrop");
        // A backdrop that isn't there or is switched off counts as fully clear.
        return land && land->Active() ? land->Local().alpha : 0;
    };
    // Switched off first, so that the fade begins from a known state.
    GaussianBlurEffect::SetBlurValue(false);
    GaussianBlurEffect::SetBlurValue(true);
    Frames(10);
    EXPECT_GT(alpha(), 0);
    EXPECT_LT(alpha(), 1);
    Frames(25);
    EXPECT_EQ(alpha(), 1);
    GaussianBlurEffect::SetBlurValue(false);
    Frames(20);
    EXPECT_EQ(alpha(), 0);
}
} // namespace
