/*
 * Puts the zoo's icons on the main screen: the score, the gifts, the food, the house of the
 * animals and the button for swapping. InstallZooButtons registers each with the zoo level it
 * needs and a function that makes its widget. A ZooButton asks ZooSystem for its amount in each
 * update and lets the shown number follow, waiting while something is still flying to it. The
 * score works in a similar way, but subtracts the stars in onTheWay, which LetStarsFly raises and
 * each landing star lowers.
 */
#include "zoo/ZooButtons.h"
#include "board/DrawnObject.h"
#include "board/MasterObjectMover.h"
#include "definitions/CategoryID.h"
#include "definitions/MatchObjectDefinition.h"
#include "engine/Screen.h"
#include "engine/Text.h"
#include "engine/Time.h"
#include "foundation/Terms.h"
#include "hud/MainScreen.h"
#include "motion/EffectManager.h"
#include "motion/FlyTargets.h"
#include "ui/PlateLabel.h"
#include "ui/UIManager.h"
#include "zoo/UISubPanel_ZooPackContainer.h"

namespace {
constexpr const char* Gifts = "btn_Zoo_Chest";
constexpr int FoodLevel = 5, HouseLevel = 6; // of the zoo, from which they are there

// A round button with its name, and beside it how much there is of what it stands for.
class ZooButton : public Button {
public:
    static constexpr float Side = 112, Height = 134, Beside = 84, BesideBar = 164;
    struct Amount {
        int count = 0, most = 0; // most: none, or that of a bar that fills
        bool isBar = false;
        // Only a bar can be ready; a plain number never is, even if it has reached its most.
        bool IsReady() const { return isBar && count >= most; }
    };
    // The shown number starts at the present amount, so a button that is made anew doesn't count
    // up from 0.
    ZooButton(std::string picture, const char* title, Amount (*ask)())
        : picture(std::move(picture)), ask(ask), shown(ask().count) {
        caption = {Say(title), Skin::OverMap(25)};
    }
    void Awake() override {
        dot = Add<Dot>("dot", {{Side * 0.84f - size.x / 2, size.y / 2 - 16}, {Dot::Side, Dot::Side}}, "");
    }
    // It counts up one by one, as they arrive; many at once go faster.
    void Update() override {
        constexpr int many = 20;
        const Amount now = ask();
        // The mark waits until the shown number has caught up, and not only the real one.
        dot->Set(now.IsReady() && shown >= now.most ? "!" : "");
        // A smaller amount is shown at once; only a rise is counted.
        if (now.count < shown)
            shown = now.count;
        else if (now.count > shown && !FlyTargets::IsHeld(GetObject().Name()) && Time::Now() >= next) {
            // From 0 to 50 the first steps are 1 + 50 / 20 = 3 and 1 + 47 / 20 = 3. Once fewer
            // than 20 are left, it goes by one every 0.08 seconds.
            shown += 1 + (now.count - shown) / many;
            next = Time::Now() + 0.08;
        }
    }
    void Draw(const Brush& brush) override {
        Rect rest = Area();
        const Rect circle = rest.AtTop(Side).AtLeft(Side).Moved(0, -Sink());
        // The amount is drawn before the circle, which then covers its left end.
        DrawAmount(brush, circle);
        brush.Box(Skin::Style(Look::Round), circle);
        brush.Picture(picture, circle.centre, Side * 0.7f);
        caption.Draw(brush, circle.AtBottom(0).Middle(Side + 24, 30).Moved(0, 2)); // over its lower edge
    }
    // Above and below the amount lies the land, unless there is something to collect.
    bool Feels(PixelPoint at) const override {
        // World units become layout units measured from the button's centre, as Area() has them.
        const Vec2 point = (Screen::ToUI(at) - UIPoint(GetObject().World().position.XY())) * (Screen::UIHeight / 2);
        const Rect circle = Area().AtTop(Side).AtLeft(Side);
        // Left of the circle's right edge the whole height answers. Beyond it only a band of 26
        // units above and below the middle of the amount does, unless the bar is ready.
        return point.x < circle.Right() || ask().IsReady() ||
               std::abs(point.y - circle.centre.y - AmountUp) < AmountHeight / 2;
    }

protected:
    int Shown() const { return shown; }
    std::string picture;

private:
    static constexpr float AmountHeight = 52, AmountUp = 6;
    void DrawAmount(const Brush& brush, const Rect& circle) const {
        constexpr float letters = 28;
        // It is drawn from the shown number, so the word for claiming appears only when the
        // counting has reached the end.
        const Amount amount{shown, ask().most, ask().isBar};
        std::string text = std::to_string(shown);
        if (amount.most > 0) text += "/" + std::to_string(amount.most);
        if (amount.IsReady()) text = Say("common.button.claim");
        // A bar has a fixed width of 164 - 24 = 140, whatever it says. A plain amount grows with
        // its text, but is at least 36 wide.
        const float words = amount.isBar ? BesideBar - 24 : std::max(36.f, Canvas::TextWidth(text, letters));
        const Rect pill = Rect::Sides(circle.centre.x, -AmountHeight / 2, circle.Right() + words + 24, AmountHeight / 2)
                              .Moved(0, circle.centre.y + AmountUp);
        brush.Box(Skin::Style(Look::Pill), pill);
        Rect room = pill.Moved(0, 2).Inside(8);
        if (amount.isBar) {
            brush.Box(Skin::Style(Look::Well), room);
            room = room.Inside(Bar::Edge);
        }
        // The part under the circle is cut off, so that the filling and the text use only what can
        // be seen.
        room.CutLeft(circle.Right() - room.Left() - 8); // what the circle hides
        // The 1 avoids a division by zero where there is no most, and the clamp keeps 12 of 10
        // from running over the edge.
        const float share = std::clamp(float(shown) / float(std::max(1, amount.most)), 0.f, 1.f);
        if (amount.isBar && share > 0)
            brush.Box(Skin::Filling(amount.IsReady() ? Look::Sun : Look::Leaf), room.AtLeft(room.Width() * share));
        Caption({text, amount.isBar ? Skin::OverMap(letters) : Skin::Dark(letters)}).Draw(brush, room.Inside(6, 0));
    }
    Amount (*ask)();
    Ref<Dot> dot;
    int shown;
    double next = 0;
};

// The house of those who find no room on the land. While an animal is held, words slide out of it: where to take it.
// Then they may say that it is inside.
class HouseButton : public ZooButton {
public:
    using ZooButton::ZooButton;
    void Awake() override {
        ZooButton::Awake();
        constexpr float height = 64;
        const Rect place = Rect::Sides(size.x / 2 + 24, -height / 2, size.x / 2 + 24 + Room, height / 2);
        zoo_Package_TipPanel = Add<Panel>("zoo_Package_TipPanel", place.Moved(0, 16));
        zoo_Package_TipPanel->clips = zoo_Package_TipPanel->ghost = true;
        // The words start one Room to the left, outside the panel that clips them, and slide to 0
        // to be seen.
        zoo_Package_TipPanel_Bg = zoo_Package_TipPanel->Add<PlateLabel>(
            "zoo_Package_TipPanel_Bg", Rect({-Room, 0}, {Room, height}), "", Skin::Plain(Skin::Body));
        zoo_Package_TipPanel->Show(false);
        inside = ZooSystem::PackItemCount();
        ZooSystem::OnPackChanged->Connect(*this, [this] {
            // Only a rise is announced. The exchange runs in either case, so after a fall from 5
            // to 4 the next arrival counts as one again.
            if (ZooSystem::PackItemCount() <= std::exchange(inside, ZooSystem::PackItemCount())) return;
            // The words about the held animal are replaced now. If this stayed true, the next
            // Update would slide the new ones away as soon as the hand is empty.
            isShown = false;
            ShowTip("screen.zoo.inside").Wait(1.5f).OnEnd([this] { Slide(-Room, 0.3f); });
        });
    }
    void Update() override {
        ZooButton::Update();
        const bool isNeeded = HoldsAnimal() && !ZooSystem::IsPackFull();
        // Only a change starts a movement. The words would otherwise begin their way again in each
        // frame.
        if (std::exchange(isShown, isNeeded) == isNeeded) return;
        if (isNeeded)
            ShowTip("screen.zoo.bring");
        else
            Slide(-Room, 0.4f);
    }

private:
    static bool HoldsAnimal() {
        const Ref<DrawnObject> held = MasterObjectMover::Instance().ActiveObject();
        return MasterObjectMover::IsDraggingObject() && held && held->Definition() &&
               held->Definition()->HasCategory(CategoryID::zoopack);
    }
    static constexpr float Room = 420;
    Sequence& ShowTip(const char* term) {
        zoo_Package_TipPanel_Bg->SetText(Say(term));
        zoo_Package_TipPanel->Show(true);
        return Slide(0, 0.4f);
    }
    Sequence& Slide(float to, float seconds) {
        Object& words = zoo_Package_TipPanel_Bg->GetObject();
        // An earlier movement is stopped first, along with the hiding at its end, which could
        // otherwise close the panel on new words.
        Tweens::Instance().KillOf(words);
        Sequence& sequence = Tweens::New(words).Append(words, seconds, MoveTo({to, 0}));
        // The panel is hidden only after the words have slid out; at 0 it stays.
        if (to < 0) sequence.OnEnd([this] { zoo_Package_TipPanel->Show(false); });
        return sequence;
    }
    Ref<Panel> zoo_Package_TipPanel;
    Ref<PlateLabel> zoo_Package_TipPanel_Bg;
    int inside = 0;
    bool isShown = false; // what to do with the animal
};

// Another picture while there is none.
class FoodButton : public ZooButton {
public:
    using ZooButton::ZooButton;
    void Update() override {
        ZooButton::Update();
        // The picture follows the shown number, so it changes when the first food has arrived and
        // not when it is granted.
        picture = Shown() < 1 ? "icon_Zoo_FoodEmpty" : "icon_Zoo_FoodFull";
    }
};

// How far the zoo is, by what its guests have given. Stars on their way aren't counted yet.
PerLevel<int> onTheWay;
class ZooScore : public Component_UIMainPanelZooScore {
public:
    void Awake() override {
        Component_UIMainPanelZooScore::Awake();
        Update();
    }
    void Update() override {
        // Shown is empty at first, so the bar is drawn once even at a score of 0.
        if (const int now = ZooSystem::ZooExperience() - *onTheWay; now != shown) {
            shown = now;
            RefreshImmediate(ZooSystem::Standing(now));
        }
    }

private:
    std::optional<int> shown;
};
void LetStarsFly(int gain, const Rewards::From& from) {
    constexpr const char* bar = "icon_ZooScore";
    const int icons = EffectManager::IconsFor(gain);
    // Each brings its share, and the last one what is left.
    const auto arrive = [=, left = icons]() mutable {
        // With 10 stars and 3 icons the shares are 10 - 6 = 4, 6 - 3 = 3 and 3 - 0 = 3, so they
        // add up to the gain whatever the rounding. The product is taken in 64 bits, as a large
        // gain could overflow an int.
        const auto after = [&](int stars) { return int(std::int64_t(gain) * stars / icons); };
        *onTheWay -= after(left) - after(left - 1);
        --left;
    };
    FlyTargets::Lift(bar, 3);
    // If nothing flies, nothing is held back either, since no icon would land to take it off
    // again.
    if (EffectManager::Fly({.icon = "ZooExp_icon", .to = bar, .count = icons, .from = from, .onHit = arrive}) > 0)
        *onTheWay += gain;
}

PerRun<double> collected; // when the last gift was taken
void TakeGift() {
    if (ZooSystem::CanCollectFeedReward()) {
        const Ref<Widget> button = FlyTargets::Find(Gifts);
        // The gift starts from its button if that is on the screen, and otherwise from no given
        // place.
        ZooSystem::CollectFeedReward(button ? Rewards::From(UIPoint(button->GetObject().World().position.XY()))
                                            : Rewards::From());
        *collected = Time::Now();
    } else if (Time::Now() > *collected + 1) // not for the second of two quick taps
        UIManager::OpenUIPanel("UIPanel_Tip_AnimalFeed", UILayer::PopupNear);
}

// Returns the function that builds the widget. The amount is asked there to choose the width: 112
// + 164 = 276 with a bar, and 112 + 84 = 196 without.
template <class Kind> auto Make(const char* picture, const char* title, ZooButton::Amount (*ask)()) {
    return [=](Widget& parent, const std::string& name) -> Widget& {
        const float width = ZooButton::Side + (ask().isBar ? ZooButton::BesideBar : ZooButton::Beside);
        return parent.Add<Kind>(name, {width, ZooButton::Height}, picture, title, ask);
    };
}
} // namespace

void InstallZooButtons() {
    Rewards::OnArrived->Connect([](const RewardItem& reward, const Rewards::From& from) {
        if (Text::SameLetters(reward.PrefabName, "zooexperience")) LetStarsFly(reward.Num, from);
    });
    using Corner = MainScreen::Place;
    MainScreen::AddIcon({.name = "zooScore",
                         .place = Corner::UpperLeft,
                         .rank = 10,
                         .area = MainScreen::Zoo,
                         .make = [](Widget& parent, const std::string& name) -> Widget& {
                             const float width = Screen::UIWidth() < MainScreen::NarrowScreen ? 220 : 340;
                             return parent.Add<ZooScore>(name, {width, LevelBar::Height});
                         }});
    // The name is also the one by which TakeGift looks up the button, so both use the same
    // constant.
    MainScreen::AddIcon({.name = Gifts,
                         .place = Corner::Left,
                         .rank = 10,
                         .area = MainScreen::Zoo,
                         .open = [] { return ZooSystem::ZooLevel() >= FoodLevel; },
                         .tap = TakeGift,
                         .make = Make<ZooButton>("BOX_Feed", "screen.main.gifts", [] {
                             return ZooButton::Amount{ZooSystem::FeedCount(), ZooSystem::feeddMax(), true};
                         })});
    MainScreen::AddIcon({.name = "btn_Zoo_Food",
                         .place = Corner::Left,
                         .rank = 20,
                         .area = MainScreen::Zoo,
                         .open = [] { return ZooSystem::ZooLevel() >= FoodLevel; },
                         .tap = [] { UIManager::OpenUIPanel("UIPanel_Tip_Nut", UILayer::PopupNear); },
                         .make = Make<FoodButton>("icon_Zoo_FoodFull", "screen.main.food",
                                                  [] { return ZooButton::Amount{ZooSystem::FoodCount()}; })});
    // The name must stay equal to UISubPanel_ZooPackContainer::ButtonName. Under that name the
    // closed pack is found by the finger test and by the pictures that fly there.
    MainScreen::AddIcon({.name = "btn_Zoo_Package",
                         .place = Corner::Left,
                         .rank = 30,
                         .area = MainScreen::Zoo,
                         .open = [] { return ZooSystem::ZooLevel() >= HouseLevel; },
                         .tap = UISubPanel_ZooPackContainer::ShowPackUI,
                         .make = Make<HouseButton>("icon_Animals", "screen.main.animals", [] {
                             // With a most but no bar it reads like "3/10", and it is never ready
                             // to claim.
                             return ZooButton::Amount{ZooSystem::PackItemCount(), ZooSystem::PackCapacity()};
                         })});
    MainScreen::AddIcon({.icon = "icon_Swap",
                         .name = "btn_ChangeAnimal",
                         .title = "screen.main.swap",
                         .place = Corner::LowerRight,
                         .rank = 30,
                         .area = MainScreen::Zoo,
                         .open = [] { return ZooSystem::ZooLevel() >= HouseLevel; },
                         .tap = "UIPanel_Animal"});
}
