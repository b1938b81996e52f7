/*
 * Checks the life of panels from opening to removal: the order of their hooks, how they stack,
 * cover and close, what lessons hold back, and how the parts inside them behave. Small panels made
 * for the test write each hook into one string, which the fixture reads and empties. Most tests
 * open panels through the UIManager, let frames pass, and then compare that string, the list of
 * open panels or the number of objects in a layer. Waiting matters, since closing takes frames and
 * an object may outlast its place in the list.
 */
#include "engine/widgets/Finger.h"
#include "foundation/Terms.h"
#include "ui/DevPages.h"
#include "ui/GuideGate.h"
#include "ui/Icons.h"
#include "ui/Install.h"
#include "ui/Messages.h"
#include "ui/OpenThings.h"
#include "ui/Parts.h"
#include "ui/Toast.h"
#include "ui/UIManager.h"

namespace {
// Shared by all panels of a run, so the hooks of two panels stand in one string in the order in
// which they came.
PerRun<std::string> hooks;

struct Noted : PopupUIBase {
    // Panels that derive from this one call it first and add their own settings afterwards, since
    // it makes the window.
    void InitPanel() override {
        AddWindow({800, 600}, Look::Leaf, "Title");
        *hooks += PrefabName() + ":init";
    }
    void OnRefresh() override { *hooks += " refresh"; }
    void OnShowBegin() override { *hooks += " show"; }
    void OnOpened() override { *hooks += " opened"; }
    void OnShowEnd() override { *hooks += " shown"; }
    void OnHideBegin() override { *hooks += " hide"; }
    void OnHideEnd() override { *hooks += " hidden"; }
    void OnRemove() override { *hooks += " remove"; }
};
struct UIPanel_A : Noted {};
struct UIPanel_B : Noted {};
struct UIPanel_Slow : Noted {
    void InitPanel() override {
        Noted::InitPanel();
        SetTweenTime(UITweenSpeed::Slow);
    }
};
struct UIPanel_Tip : Noted {
    struct Data {
        std::string text;
    } data;
    void InitPanel() override {
        Noted::InitPanel();
        // The data given on opening is already in place here, so a panel can be built from it.
        SetTweenTime(UITweenSpeed::Tip);
        *hooks += " " + data.text;
    }
};

struct PanelsTest : testing::Test {
    GameRun run;
    Finger finger;
    PanelsTest() {
        // Comes before the templates of the test, which are added to those of the game.
        InstallUI();
        Templates::Add<UIPanel_A>();
        Templates::Add<UIPanel_B>();
        Templates::Add<UIPanel_Slow>();
        Templates::Add<UIPanel_Tip>();
    }
    std::string Hooks() { return std::exchange(*hooks, {}); }
    // The open panels from front to back, such as "B A- ": the first eight characters, "UIPanel_",
    // are cut off, and a minus marks one that is in the list but not shown.
    static std::string Open() {
        std::string names;
        for (const auto& panel : UIManager::OpenPanels())
            names += panel->PrefabName().substr(8) + (panel->IsShow() ? " " : "- ");
        return names;
    }
    // Counts objects, not open panels, so it also finds one that has left the list but wasn't
    // removed.
    static std::size_t InLayer(UILayer layer) { return UIManager::GetUIParent(layer).Children().size(); }
    static void PressBack() {
        Input::Instance().SetKey(Input::Key::Back, true);
        Finger::Wait(1);
        Input::Instance().SetKey(Input::Key::Back, false);
        Finger::Wait(1);
    }
};

TEST_F(PanelsTest, HooksComeInTheirOrder) {
    UIManager::OpenUIPanel("UIPanel_A");
    // All of it happens within the call that opens, before any frame has passed.
    EXPECT_EQ(Hooks(), "UIPanel_A:init refresh refresh show opened shown");
    UIManager::OpenUIPanel("UIPanel_B");
    Finger::Wait(2);
    // The panel below begins to hide once the new one is made, and has hidden only after the new
    // one is fully shown.
    EXPECT_EQ(Hooks(), "UIPanel_B:init refresh hide refresh show opened shown hidden");
    EXPECT_EQ(Open(), "B A- ");
    bool finished = false;
    UIManager::CloseUIPanel(*UIManager::OpenPanels()[0], true, [&] { finished = true; });
    Finger::Wait(2);
    // The uncovered panel is refreshed and shown again but gets no second "opened", which belongs
    // to its first time.
    EXPECT_EQ(Hooks(), " hide hidden remove refresh show shown");
    EXPECT_EQ(Open(), "A ");
    EXPECT_TRUE(finished);
    EXPECT_EQ(InLayer(UILayer::Normal), 1u);
}

TEST_F(PanelsTest, PanelsJoinTheOthersAsAsked) {
    const auto open = [](const char* name, ShowUIType type, bool hide) {
        UIManager::OpenUIPanel(name, UILayer::Normal, type, hide);
        Finger::Wait(3);
        return Open();
    };
    EXPECT_EQ(open("UIPanel_A", ShowUIType::AddLast, false), "A ");
    // Put last it waits behind the others, hidden, until they have gone.
    EXPECT_EQ(open("UIPanel_B", ShowUIType::AddLast, false), "A B- ");
    // Without hiding, the panel that was in front stays visible under the new one; the one at the
    // back is as hidden as before.
    EXPECT_EQ(open("UIPanel_B", ShowUIType::AddFirst, false), "B A B- ");
    // The front panel is taken out and a new one put in its place; the next one is now hidden, as
    // asked.
    EXPECT_EQ(open("UIPanel_A", ShowUIType::ReplaceFirst, true), "A A- B- ");
    EXPECT_EQ(open("UIPanel_B", ShowUIType::RemoveAll, false), "B ");
    // What was replaced or removed has left the layer too, not only the list.
    EXPECT_EQ(InLayer(UILayer::Normal), 1u);

    // And leave them.
    const auto after = [](auto&& call) {
        call();
        Finger::Wait(3);
        return Open();
    };
    open("UIPanel_A", ShowUIType::AddLast, false);
    open("UIPanel_B", ShowUIType::AddLast, false);
    // Of the two with this name the one at the back goes, and the one in front is spared.
    EXPECT_EQ(after([] { UIManager::RemoveUIByPrefabName("UIPanel_B"); }), "B A- ") << "but for the one in front";
    open("UIPanel_B", ShowUIType::AddFirst, true);
    // Refreshing a covered panel brings it to the front by closing the two above it.
    EXPECT_EQ(after([] { UIManager::RefreshUIPanel("UIPanel_A"); }), "A ");
    open("UIPanel_B", ShowUIType::AddFirst, true);
    open("UIPanel_B", ShowUIType::AddFirst, true);
    EXPECT_EQ(after([] { UIManager::CloseUIPanel_StackFirst(2); }), "A ");

    // A panel whose content isn't there is refused, and the list stays as it was.
    UIManager::HasContent.Answer([](const std::string& name) { return name != "UIPanel_B"; });
    EXPECT_FALSE(UIManager::OpenUIPanel("UIPanel_B"));
    EXPECT_EQ(Open(), "A ");
}

// Three panels, one over the other, are closed by the back key, the cross and a tap beside them: in every order, at
// every moment of their motion, and by two at once.
TEST_F(PanelsTest, HoweverPanelsCloseNothingStaysBehindAndTipsComeLast) {
    const auto tapCross = [&](PopupUIBase& panel) {
        const Ref<Object> cross = panel.GetObject().Find("Container/btn_Close");
        finger.Tap(*cross->Get<Widget>());
    };
    const std::function<void(PopupUIBase&)> ways[] = {
        [](PopupUIBase&) { PressBack(); },
        tapCross,
        [&](PopupUIBase&) { finger.Tap({-700, 0}); },
        [&](PopupUIBase& panel) {
            Input::Instance().SetKey(Input::Key::Back, true);
            Input::Instance().SetKey(Input::Key::Back, false);
            tapCross(panel);
        },
    };
    // Each kind moves at its own speed, so the same wait meets it at a different point of its way.
    for (const char* kind : {"UIPanel_A", "UIPanel_Slow", "UIPanel_Tip"})
        for (const int wait : {0, 1, 12, 60})
            for (const bool hide : {true, false}) {
                int order[] = {0, 1, 2, 3};
                do {
                    for (int i = 0; i < 3; ++i) {
                        // Each goes into a layer of its own, so closing must follow the order of
                        // opening across layers.
                        UIManager::OpenUIPanel(kind, UILayer(1 + i), ShowUIType::AddFirst, hide);
                        Finger::Wait(wait);
                    }
                    int tips = 0;
                    // Asked for while three panels are open, the action has to wait; when it runs,
                    // not even a closing panel may be left under the root.
                    UIManager::TryShowTipActionWithoutUI(true, [&] {
                        ++tips;
                        EXPECT_FALSE(UIManager::CommonUIRoot().GetObject().GetInChildren<PopupUIBase>());
                    });
                    // What is on its way hears nothing, so it may take more than three.
                    for (int i = 0; UIManager::HasUI() && i < 400; ++i) {
                        // HasUI can still hold while the last panel is on its way out and the list
                        // is empty, so the list is checked before its first entry is used.
                        if (UIManager::HasUIInStack()) ways[order[i % 4]](*UIManager::OpenPanels()[0]);
                        // At least one frame must pass in each round, or nothing would move on
                        // with a wait of 0.
                        Finger::Wait(std::max(wait, 1));
                    }
                    Finger::Wait(100);
                    ASSERT_EQ(tips, 1) << kind << " " << wait << " " << hide;
                    // An invisible veil left behind would still cover the middle of the screen and
                    // swallow touches.
                    ASSERT_FALSE(Touches::Covers({0, 0}));
                } while (std::next_permutation(std::begin(order), std::end(order)));
            }
    UIManager::OpenUIPanel("UIPanel_A");
    finger.Tap({0, 0});
    EXPECT_EQ(Open(), "A ") << "the window itself closes nothing";
}

// Slow panels are closed, covered and uncovered in the middle of their way; nothing may stay behind or be lost.
TEST_F(PanelsTest, ClosingAndOpeningMayOverlap) {
    // 29 and 31 lie just before and after half a second; the others meet the motion at its start,
    // on its way and later.
    for (const int wait : {0, 1, 10, 29, 31, 45}) {
        const Ref<PopupUIBase> below = UIManager::OpenUIPanel("UIPanel_Slow");
        Finger::Wait(wait);
        const Ref<PopupUIBase> above = UIManager::OpenUIPanel("UIPanel_Slow");
        Finger::Wait(wait);
        UIManager::CloseUIPanel(*above);
        // Closing a panel twice must count once, otherwise the second call could take the one
        // below with it.
        UIManager::CloseUIPanel(*above);
        Finger::Wait(150);
        EXPECT_EQ(Open(), "Slow ") << wait;
        // The references show which of the two has survived; the name alone couldn't, as both are
        // of one kind.
        EXPECT_TRUE(below && !above) << wait;
        UIManager::OpenUIPanel("UIPanel_A");
        Finger::Wait(wait);
        // Closes a panel that is covered, and perhaps still on its way out, together with the one
        // above it.
        UIManager::CloseAllUI();
        Finger::Wait(100);
        EXPECT_FALSE(UIManager::HasUI()) << wait;
        EXPECT_EQ(InLayer(UILayer::Normal), 0u) << wait;
        // Empties the string, so that it doesn't grow from one round to the next.
        Hooks();
    }
}

TEST_F(PanelsTest, LessonsHoldBackWhatTheyDontNeed) {
    bool lesson = true;
    GuideGate::IsTutoring.Answer([&] { return lesson; });
    GuideGate::MayOpen.Answer([](const std::string& panel) { return panel == "UIPanel_Market"; });
    // Templates under names the gate knows, built from the test's own panels.
    Templates::Add("UIPanel_Market", [](Object& object) { object.Add<UIPanel_A>(); });
    Templates::Add("UIPanel_CloudSelect", [](Object& object) { object.Add<UIPanel_B>(); });
    EXPECT_TRUE(UIManager::OpenUIPanel("UIPanel_Market"));
    // Refused for now but remembered, together with its layer and its data, until the lesson is
    // over.
    EXPECT_FALSE(UIManager::OpenUIPanel("UIPanel_A", UILayer::Popup, ShowUIType::AddFirst, false));
    EXPECT_FALSE(UIManager::OpenUIPanel<UIPanel_Tip>({"for later"}, UILayer::Normal, ShowUIType::AddFirst, false));
    // Opens although MayOpen says no to it.
    EXPECT_TRUE(UIManager::OpenUIPanel("UIPanel_CloudSelect"));
    EXPECT_EQ(InLayer(UILayer::UITutor), 1u);
    Finger::Wait(2);
    // Closes the two that did open, so that from here on nothing but the lesson holds the others
    // back.
    UIManager::CloseUIPanel_StackFirst(2);
    Finger::Wait(3);
    int done = 0;
    UIManager::AddActionAfterUIandTutor([&] { ++done; });
    // Called in the middle of the lesson it must release neither the panels nor the action.
    UIManager::TutorProgressCallBack();
    EXPECT_FALSE(UIManager::HasUI());
    EXPECT_EQ(done, 0);
    Hooks();

    lesson = false;
    UIManager::TutorProgressCallBack();
    Finger::Wait(60);
    // A was asked for first and the tip after it, each to go in front, so the tip covers A.
    EXPECT_EQ(Open(), "Tip A ") << "in their order, the last one in front";
    // The panel that was put off still goes into the layer it was meant for.
    EXPECT_EQ(InLayer(UILayer::Popup), 1u);
    EXPECT_THAT(Hooks(), testing::HasSubstr("for later"));
    // The lesson is over but panels are open, and the action waits for both to end.
    EXPECT_EQ(done, 0);
    UIManager::CloseAllUI(true);
    EXPECT_FALSE(UIManager::IsActionAfterUI()) << "closing everything forgets what waited";
}

TEST_F(PanelsTest, AFieldTakesWhatIsTyped) {
    const Ref<PopupUIBase> panel = UIManager::OpenUIPanel("UIPanel_A");
    Field& field = Widget::Make<Field>(panel->GetObject(), "input", {400, Field::Height}, "Code");
    std::string entered;
    field.onEnter = [&](const std::string& text) { entered = text; };
    field.longest = 6;
    // Text arrives in one frame; then each key is held for a frame and let go for another, so that
    // two equal keys in a row would count as two.
    const auto type = [](const char* text, std::initializer_list<Input::Key> keys = {}) {
        Input::Instance().typed = text;
        Finger::Wait(1);
        for (const Input::Key key : keys) {
            Input::Instance().SetKey(key, true);
            Finger::Wait(1);
            Input::Instance().SetKey(key, false);
            Finger::Wait(1);
        }
    };
    using Key = Input::Key;
    // The field has no focus yet, so this text must not turn up in it later.
    type("nobody listens");
    finger.Tap({0, 0});
    type("Grüße合", {Key::Left, Key::Backspace, Key::Left, Key::Delete});
    // Left goes before the last letter, Backspace takes the e, Left steps over the ß and Delete
    // takes it. The cursor moves by letters, not by bytes, of which ü has two.
    EXPECT_EQ(field.Text(), "Grü合");
    type("\n[b]", {Key::Enter});
    // The cursor stands after the ü. The line break is left out, [ and b fill the field up to six
    // letters, and ] finds no more room.
    EXPECT_EQ(entered, "Grü[b合") << "six letters and no line break";
    // The back key first leaves the field, then closes the panel.
    finger.Tap({0, 0});
    PressBack();
    EXPECT_FALSE(TextInput::Focused());
    EXPECT_EQ(Open(), "A ");
    PressBack();
    EXPECT_EQ(Open(), "");
}

// A panel's pages, in the order in which a feature may well write them down.
struct UIPanel_Pages : PopupUIBase {
    struct Data {
        std::vector<std::string> pages;
        int first = 0;
    } data;
    Ref<TabRow> tabs;
    Ref<LongList<ListRow>> list;
    void InitPanel() override {
        Rect room = AddWindow({2400, 900}, Look::Leaf, "Pages");
        // CutTop takes the row of tabs off the room, so the list made after it gets what remains.
        tabs = Container().Add<TabRow>("tabs", room.CutTop(TabRow::Height), data.pages, data.first);
        // Uses the list, which doesn't exist yet at this point; the first page must therefore be
        // selected only after InitPanel is through. The number of rows is the page plus one, which
        // tells the test what page is open.
        tabs->onSelect = [this](int page) { list->SetCount(std::size_t(page) + 1); };
        list = Container().Add<LongList<ListRow>>("list", room, Vec2{0, ListRow::Height}, [](ListRow& row, int i) {
            row.Set({.name = std::to_string(i)});
            // Runs again when a row is filled again, and then gets the switch that is already
            // there under this name.
            row.AtRight<Switch>("toggle", Switch::Width);
        });
    }
    // The rows are children of the list's first child, not of the list itself.
    std::size_t Rows() const { return list->GetObject().Children()[0]->Children().size(); }
};

TEST_F(PanelsTest, TabsOpenTheirFirstPageAndNeverCutWords) {
    Templates::Add<UIPanel_Pages>();
    const std::vector<std::string> languages[] = {
        {"Heute", "Tiere", "Samen", "Gutscheine", "Geschenke", "Freundschaft", "Goldmünzen"},
        {"Сегодня", "Животные", "Семена", "Монеты", "Строительство", "Новые подарки", "Энергия"},
        {"Aujourd'hui", "Chantier", "Animaux", "Graines", "Pièces", "Cadeaux", "Énergie"},
    };
    for (const int width : {1440, 1920})
        for (const std::vector<std::string>& pages : languages) {
            Finger::SetScreen(width, 1080);
            std::vector<std::string> texts;
            for (const std::string& page : pages) texts.push_back("<sprite name=icon_Coins>" + page);
            const auto panel = UIManager::OpenUIPanel<UIPanel_Pages>({texts, 2});
            // Page 2 was asked for as the first, and it has three rows; so onSelect was called for
            // it on opening.
            EXPECT_EQ(panel->Rows(), 3u);
            std::set<float> sizes;
            for (int i = 0; i < 7; ++i) {
                const Tab& tab = panel->tabs->At(i);
                const TextLayout& laid = tab.caption.Layout(tab.Room().Size());
                sizes.insert(laid.size);
                std::string text;
                // Lines are joined with a space, so a word broken in its middle would get one
                // inside and no longer match.
                for (const auto& line : laid.lines) text += (text.empty() ? "" : " ") + line.Text();
                EXPECT_THAT(text, testing::EndsWith(pages[std::size_t(i)]));
                EXPECT_LE(laid.Extent().x, tab.Room().Width() + 1);
            }
            // All tabs of a row share one size of letters, the one that suits the longest word
            // too.
            EXPECT_EQ(sizes.size(), 1u);
            panel->tabs->Select(4);
            EXPECT_EQ(panel->Rows(), 5u);
            UIManager::CloseAllUI();
            Finger::Wait(3);
        }
}

// Whatever goods a card or a row has shown before, nothing of them is left.
TEST_F(PanelsTest, GoodsShowOnlyTheirOwn) {
    Object& root = UIManager::GetUIParent(UILayer::Normal);
    // The names of the active parts, in the order of the children; parts that were made once and
    // are now hidden don't count.
    const auto shown = [](const Widget& pane) {
        std::string names;
        for (const Object* part : pane.GetObject().Children())
            if (part->Active()) names += part->Name() + " ";
        return names;
    };
    const Goods all{.name = "Hen",
                    .picture = "CR_A4",
                    .note = "3 left",
                    .tag = "-20%",
                    .price = {"Coins", 1200},
                    .progress = 0.4f,
                    .clock = {.end = TimerService::UtcNow() + 60},
                    .dot = "!",
                    .corner = "icon_Lock"};
    GoodsCard& card = Widget::Make<GoodsCard>(root, "card", {230, 256});
    ListRow& row = Widget::Make<ListRow>(root, "row", {1200, ListRow::Height});
    for (GoodsPane* pane : std::initializer_list<GoodsPane*>{&card, &row}) {
        pane->Set(all);
        EXPECT_EQ(shown(*pane), "icon label_Name label_Note btn bar clock tag dot corner ");
        EXPECT_EQ(pane->btn->caption.text, "<sprite name=icon_Coins>1,200");
        pane->Set({.name = "Egg"});
        // Picture, name and note keep their place even when they are empty; everything else is
        // hidden.
        EXPECT_EQ(shown(*pane), "icon label_Name label_Note ");
        pane->Set({.name = "Egg", .price = {"Coins", 0}});
        // A price of 0 shows a button that says free, whereas goods without any price have no
        // button.
        EXPECT_EQ(pane->btn->caption.text, Say("common.button.free"));
    }
    Switch& toggle = row.AtRight<Switch>("toggle", Switch::Width);
    // The first click turns it on. In the second round a click no longer turns it by itself, so it
    // stays on.
    for (const bool turns : {true, false}) {
        toggle.ToggleOnPress = turns;
        toggle.Click();
        EXPECT_TRUE(toggle.On());
    }
    EXPECT_EQ(&row.AtRight<Switch>("toggle", Switch::Width), &toggle);
    // The switch stands to the left of the button and doesn't cover it.
    EXPECT_LT(toggle.GetObject().Local().position.x, row.btn->GetObject().Local().position.x - 150);
}

TEST_F(PanelsTest, WhatIsMissingIsReported) {
    const int errors = run.errors.Count();
    // An empty name opens nothing and isn't an error, unlike an unknown one.
    EXPECT_FALSE(UIManager::OpenUIPanel(""));
    EXPECT_EQ(run.errors.Count(), errors);
    EXPECT_FALSE(UIManager::OpenUIPanel("UIPanel_Nobody"));
    EXPECT_FALSE(UIManager::HasUI());
    // A missing prefab is reported, yet the caller gets an object of that name to go on with.
    EXPECT_EQ(PrefabDB::InstantiatePrefab("Nothing").Name(), "Nothing");
    EXPECT_EQ(run.errors.Count(), errors + 2);
    // Of one that fails nothing stays.
    Templates::Add("Broken", [](Object& object) {
        // Something is made before the failure, so the count below shows whether the child has
        // gone along with its parent.
        object.AddChild("half").Add<Sprite>();
        throw std::runtime_error("no");
    });
    const std::size_t things = Scene::Instance().Count();
    EXPECT_FALSE(Templates::Make("Broken"));
    EXPECT_EQ(Scene::Instance().Count(), things);
    Sprite& sprite = Scene::Instance().Create("sprite").Add<Sprite>("icon_Coins");
    EXPECT_TRUE(Globals::ApplySprite(sprite, "icon_Lock"));
    EXPECT_FALSE(Globals::ApplySprite(sprite, "icon_Nothing"));
    // An unknown picture leaves the old one in place.
    EXPECT_EQ(sprite.name, "icon_Lock");
}

TEST_F(PanelsTest, NothingLeavesTheScreen) {
    std::string words, novel;
    // 240 characters, and nine times as many for the novel: far more than a panel has room for, so
    // the texts must shrink or scroll.
    for (int i = 0; i < 40; ++i) words += "words ";
    for (int i = 0; i < 9; ++i) novel += words;
    const std::pair<const char*, std::function<void()>> all[] = {
        {"parts", [] { DevPages::Open("Parts"); }},
        {"shop", [] { DevPages::Open("Shop"); }},
        {"list", [] { DevPages::Open(); }},
        {"question", [&] { UIPanel_EasyPopup_TwoButton::Open({.title = words, .content = words, .btnText = words}); }},
        {"picture", [&] { UIPanel_EasyWhithPicPopup::Open({.texture = "PR_A1", .content = novel}); }},
    };
    for (const int width : {1440, 1920, 2340})
        for (const auto& [name, open] : all) {
            Finger::SetScreen(width, 1080);
            open();
            Finger::Wait(30);
            const Bounds screen = Bounds::Between({}, {float(width), 1080});
            for (const WidgetRoot::Seen& seen : WidgetRoot::AllSeen()) {
                // The veil is larger, and so may lists be.
                if (seen.widget->size.x > float(width) || !(seen.clip == screen)) continue;
                const Bounds area = seen.Area();
                EXPECT_TRUE(screen.Contains({area.Left(), area.Bottom()}) &&
                            screen.Contains({area.Right(), area.Top()}))
                    << name << ": " << seen.widget->GetObject().Name() << " at " << width;
            }
            UIManager::CloseAllUI();
            Finger::Wait(3);
        }
    // A window that becomes narrower takes its panels along.
    const Ref<PopupUIBase> panel = UIManager::OpenUIPanel("UIPanel_A");
    Finger::SetScreen(1440, 1080);
    Finger::Wait(2);
    // The panel was opened at a width of 2340 and is shrunk to 1440 / 2340, about 0.62, with no
    // need to open it again.
    EXPECT_NEAR(panel->GetObject().Local().scale.x, 1440 / 2340.f, 0.01f);
}

// All that is told at once can be read; the same words again take no room of their own.
TEST_F(PanelsTest, TipsRiseBelowEachOtherAndVanish) {
    for (const char* text : {"No room", "No hands", "No hands"}) Toast::ShowScreenTipFlyTip(text);
    std::vector<float> starts;
    const auto tips = [] { return UIManager::GetUIParent(UILayer::Tip).Children(); };
    for (const Object* tip : tips()) starts.push_back(tip->Local().position.y);
    ASSERT_EQ(starts.size(), 3u);
    EXPECT_LT(starts[1], starts[0] - 60);
    // The repeated words lie exactly over the first ones.
    EXPECT_EQ(starts[2], starts[1]);
    Finger::Wait(76);
    EXPECT_NEAR(tips()[0]->Local().position.y, starts[0] + 100, 0.1f);
    Finger::Wait(36);
    // After 112 frames in all; the same time is waited below to clear the next ones.
    EXPECT_TRUE(tips().empty());

    // Near the lower edge they find room above.
    Input::Instance().mouseDown = true;
    for (const char* text : {"One", "Two", "Three", "Four"}) Toast::ShowScreenTipFlyTip(text);
    Input::Instance().mouseDown = false;
    std::vector<float> heights;
    for (const Object* tip : tips()) heights.push_back(tip->Local().position.y);
    // Here a later tip may stand above an earlier one, so the gaps are compared by height and not
    // in order of appearance.
    std::ranges::sort(heights);
    for (std::size_t i = 1; i < heights.size(); ++i) EXPECT_GT(heights[i], heights[i - 1] + 60);
    EXPECT_GT(heights[0], 60 - Screen::UIHeight / 2);
    Finger::Wait(112);

    // One at a time, or one after the other.
    for (const char* text : {"One", "Two", "Three"}) {
        Toast::ShowTip(text);
        Toast::ShowUIFloatingText(text, UILayer::MostTop);
    }
    Finger::Wait(1);
    // Each call of ShowTip takes the place of the one before.
    EXPECT_EQ(tips().size(), 1u);
    const std::size_t before = InLayer(UILayer::MostTop);
    Finger::Wait(31);
    // The floating texts queue up instead: the first is already counted in the number before, and
    // the second has joined it half a second later.
    EXPECT_EQ(InLayer(UILayer::MostTop), before + 1);
    Finger::Wait(130);
    // One fewer than while the first was there, so all three have come and gone.
    EXPECT_EQ(InLayer(UILayer::MostTop), before - 1);
    EXPECT_TRUE(tips().empty());
}

// How dense the scene's veil is, a frame after another.
TEST_F(PanelsTest, TheVeilMayBeDenseFromTheFirstPictureToTheLast) {
    struct UIPanel_Dense : Noted {
        void InitPanel() override {
            Noted::InitPanel();
            SetTweenTime(UITweenSpeed::OtherTip);
            // The custom values replace the fade of the veil: it begins at 1, and on closing it
            // doesn't fall below 0.9 while it is seen.
            VeilEnds& veil = GetObject().GetOrAdd<VeilEnds>();
            veil.CustomBeginAlpha = 1;
            veil.CustomEndAlpha = 0.9f;
        }
    };
    Templates::Add<UIPanel_Dense>();
    const auto veil = [] { return UIManager::CommonUIRoot().GetObject().Find("Behind/Backdrop")->Local().alpha; };
    // The smallest value over some frames, so that a single paler picture among them is noticed.
    const auto least = [&](int frames) {
        float alpha = 1;
        for (int i = 0; i < frames; ++i) {
            Finger::Wait(1);
            alpha = std::min(alpha, veil());
        }
        return alpha;
    };
    UIManager::OpenUIPanel("UIPanel_Slow");
    EXPECT_LT(least(1), 0.2f);
    Finger::Wait(60);
    // Taken before closing, since the panel may have left the list while its container is still
    // moving.
    const Ref<Panel> slow = UIManager::OpenPanels()[0]->GetObject().Find("Container")->Get<Panel>();
    UIManager::CloseAllUI();
    // An ordinary veil fades while its panel goes, which sets it apart from the dense one below.
    EXPECT_LT(least(10), 0.9f);
    Finger::Wait(18);
    EXPECT_LT(slow->motion.shift.y, -1080) << "it goes deeper than it came from";
    Finger::Wait(60);
    EXPECT_EQ(veil(), 0);
    UIManager::OpenUIPanel("UIPanel_Dense");
    EXPECT_EQ(least(30), 1);
    UIManager::CloseAllUI();
    EXPECT_GE(least(8), 0.9f) << "as long as it is seen";
    while (veil() >= 0.9f) Finger::Wait(1);
    // The loop ends on the first frame below 0.9, and that one must already be 0, with no paler
    // veil in between.
    EXPECT_EQ(veil(), 0) << "and it goes at once";
}
} // namespace
