/*
 * Puts a playable puzzle on the screen and leads it to its end. The panel owns the RingGame and
 * scales a RingBoard to fit; in each frame the board turns mouse or touch into the game's finger,
 * updates the game and answers its moments with sounds, halos and sparks. When no parts are left,
 * the board calls Solved, which settles the prize and opens the reward window, whose callback ends
 * the level. An unsolved puzzle ends through the close button or the removal of the panel.
 */
#include "rings/UIPanel_RingGame.h"
#include "engine/Random.h"
#include "engine/Screen.h"
#include "engine/Time.h"
#include "engine/widgets/Brush.h"
#include "foundation/Terms.h"
#include "rings/RingSenceManager.h"
#include "rings/RingView.h"
#include "rings/UIPanel_RewardType_1.h"
#include "ui/AudioManager.h"
#include "ui/Icons.h"

using namespace RingButtonGame;

namespace {
// Used twice: to fit the level into the width, and to place sounds between left and right.
constexpr float HalfWidth = 6.67f; // of a level, at most

// The hand over the first puzzle, from point to point around a ring; and, when the player has freed one and hesitates,
// around the other.
constexpr Vec2 FirstWay[]{
    {-2.49f, -0.041f}, {-1.606f, -0.165f}, {-0.882f, 0.126f}, {-0.48f, 0.615f}, {-0.406f, 1.654f}};
constexpr Vec2 SecondWay[]{{2.49f, -3.49f},   {2.773f, -3.28f}, {2.992f, -3.07f}, {3.174f, -2.531f},
                           {3.182f, -2.045f}, {2.97f, -1.452f}, {2.628f, -1.133f}};

// A hand that glides along a line of points again and again, until its rounds are over or Close is
// called. An empty way means that it is hidden, and its time stands still.
class Finger {
public:
    explicit Finger(int rounds) : rounds(rounds) {}
    void Show(std::span<const Vec2> along) {
        way = along;
        seconds = 0;
    }
    void Close() { way = {}; }
    void Update() {
        if (!way.empty() && (seconds += Time::Delta()) > Round * float(rounds)) Close();
    }
    void Draw(const Brush& brush) const {
        if (way.empty()) return;
        constexpr float size = 1.5f;
        // A round has 2.2 seconds of moving and 0.4 of rest at the end. The hand fades out in the
        // last 0.25 of them, so its jump back to the start isn't seen.
        const float now = std::fmod(seconds, Round), share = std::min(now / Moving, 1.f);
        // Starts and stops gently: after a quarter of the time the hand has done 0.16 of the way,
        // after half of it 0.5.
        const Vec2 tip = At(share * share * (3 - 2 * share));
        const float alpha = std::clamp(std::min(now / 0.2f, (Round - now) / 0.25f), 0.f, 1.f);
        brush.canvas.DrawPicture("GuideHand", brush.ToPixels(tip + Vec2{0.06f, -0.42f * size}), size * brush.Scale(),
                                 {}, brush.Alpha() * alpha);
    }

private:
    static constexpr float Moving = 2.2f, Round = 2.6f;
    Vec2 At(float share) const {
        // Measures the whole way first, then walks the share of it, so the pace doesn't depend on
        // how far apart the points are. Needs at least one point.
        float length = 0;
        for (std::size_t i = 1; i < way.size(); ++i) length += (way[i] - way[i - 1]).Length();
        float left = length * share;
        for (std::size_t i = 1; i < way.size(); ++i) {
            const Vec2 step = way[i] - way[i - 1];
            if (left <= step.Length()) return way[i - 1] + step * (left / step.Length());
            left -= step.Length();
        }
        // Reached when rounding leaves a tiny rest after the last step.
        return way.back();
    }
    // Only a view: the points have to outlive the hand, as the constant arrays above do.
    std::span<const Vec2> way;
    float seconds = 0;
    int rounds;
};

// Where the rings are touched and seen. It measures in the units of the level.
class RingBoard : public TouchArea {
public:
    std::function<void()> onSolved;

    RingBoard(RingGame& game, RingView view, bool hasHint) : game(game), view(std::move(view)) {
        if (hasHint) hand.Show(FirstWay);
        isFingerGuide_1 = hasHint;
        // The game belongs to the panel and is kept if InitPanel runs again; a new board then
        // takes over its moments.
        game.onMoment = OwnedBy(*this, [this](RingGame::Moment moment, Vec2 at) { Hear(moment, at); });
    }

    void Press(bool down) override {
        if (!down) return;
        // The mouse, unless a touch has just begun on this board. From then on only that finger is
        // followed, until it is lifted or another press replaces it.
        finger = Touches::Mouse;
        PixelPoint at = Input::Instance().mouse;
        for (const Touch& touch : Input::Instance().touches)
            if (touch.phase == Touch::Phase::Began && Touches::Under(touch.position) == this) {
                finger = touch.finger;
                at = touch.position;
                break;
            }
        pointer.at = ToLevel(at); // it may be gone again in the same step
        began = true;
    }
    bool WantsDrag(Vec2) const override { return true; }

    void Update() override {
        FollowFinger();
        // Remembered before the game moves on. The rattle counts only if the same ring is held
        // before and after, so taking or changing a ring makes no noise, and neither does a locked
        // one that merely shakes.
        const auto* before = game.Rotating();
        const float angle = before ? before->angle : 0;
        game.Update(Time::Delta(), pointer);
        if (const auto* held = game.Rotating(); held && held == before && !held->IsBuckling())
            Rattle(held->angle - angle);
        hand.Update();
        // sinceLeft grows only while the second hint is due, because the test of the flag comes
        // first.
        if (isFingerGuide_2 && (sinceLeft += Time::Delta()) >= HintDelay) {
            isFingerGuide_2 = false;
            ShowNextWay();
        }
        for (auto* list : {&sparks, &halos}) {
            for (Spark& spark : *list) spark.age += Time::Delta();
            std::erase_if(*list, [](const Spark& spark) { return spark.age > SparkTime; });
        }
        // No parts are left in the following frames either, so the call is taken out before it
        // runs and comes once.
        if (game.PartsLeft() == 0 && onSolved) std::exchange(onSolved, {})();
    }
    void Draw(const Brush& brush) override {
        view.Draw(brush, game);
        for (const Spark& halo : halos) {
            // Grows from 0.55 to its full size, fast at first, and begins to fade at half of its
            // time: there it has 0.89 of its size.
            const float share = halo.age / SparkTime, grown = 0.55f + 0.45f * share * (2 - share);
            brush.canvas.DrawPicture("fx_Halo", brush.ToPixels(halo.at), 1.5f * brush.Scale(), {},
                                     brush.Alpha() * std::min(1.f, 2 - 2 * share), 0, false, Vec2{grown, grown});
        }
        for (const Spark& spark : sparks) {
            const float share = spark.age / SparkTime, left = 1 - share;
            const Vec2 at = spark.at + spark.way * (share * (2 - share));
            brush.canvas.DrawPicture("fx_Star", brush.ToPixels(at), 0.55f * brush.Scale(), {},
                                     brush.Alpha() * std::min(1.f, 2 * left), 90 * share, false, Vec2{left, left});
        }
        hand.Draw(brush);
    }

private:
    // Serves stars and halos alike; a halo has no way and stays where it is.
    struct Spark {
        Vec2 at, way;
        float age = 0;
    };
    static constexpr float SparkTime = 0.55f, HintDelay = 5, Click = 24; // degrees

    void FollowFinger() {
        const auto at = Pointer();
        // Without a finger the last place stays, with down false. began is handed on for one
        // frame, also when a short tap is over already: the place is then the one that Press
        // stored.
        pointer = {at ? ToLevel(*at) : pointer.at, at.has_value(), std::exchange(began, false)};
        if (!at) finger.reset();
    }
    std::optional<PixelPoint> Pointer() const {
        if (!finger) return {};
        const Input& input = Input::Instance();
        if (*finger == Touches::Mouse) return input.mouseDown ? std::optional(input.mouse) : std::nullopt;
        for (const Touch& touch : input.touches)
            if (touch.finger == *finger && touch.phase != Touch::Phase::Ended && touch.phase != Touch::Phase::Cancelled)
                return touch.position;
        return {};
    }
    // Through the board's own transform, whose scale turns units of the screen into those of the
    // level.
    Vec2 ToLevel(PixelPoint at) const { return GetObject().World().In(Vec3(Screen::ToUI(at))).XY(); }
    // Find gives a number beyond the pieces when nothing is there. If both rings still hang, the
    // second way replaces the first.
    void ShowNextWay() {
        for (const std::span<const Vec2> way : {std::span<const Vec2>(FirstWay), std::span<const Vec2>(SecondWay)})
            if (game.Find(way.front()) < game.Pieces().size()) hand.Show(way); // that ring still hangs there
    }
    // As a ratchet does.
    void Rattle(float turned) {
        // The shorter way round: from 359 to 1 the difference is -358, which counts as 2 degrees.
        turned = std::abs(std::remainder(turned, 360.f));
        if ((sinceClick += turned) < Click) return;
        // The rest is carried over: 20 and then 10 degrees give one click and leave 6. A jump of
        // 60 also clicks just once. Turning back counts like turning on.
        sinceClick = std::fmod(sinceClick, Click);
        AudioManager::PlaySound("RingTurn", 0.7f);
    }
    void Hear(RingGame::Moment moment, Vec2 at) {
        using enum RingGame::Moment;
        // From -1 at the left edge to 1 at the right; an x of 3.335 gives 0.5.
        const float side = std::clamp(at.x / HalfWidth, -1.f, 1.f);
        switch (moment) {
        case Held:
            hand.Close();
            // The first click comes after a full 24 degrees of this ring, whatever the last one
            // left over.
            sinceClick = 0;
            return (void)AudioManager::PlaySound("SelectObject1", 0.8f, 1, side);
        case Locked:
            // Relies on the game still holding the locked ring when it tells this moment.
            for (const Vec2 knob : game.Holding(*game.Rotating())) halos.push_back({knob, {}});
            return (void)AudioManager::PlaySound("RingLocked", 1, 1, side);
        case Struck:
            halos.push_back({at, {}});
            return (void)AudioManager::PlaySound("RingStruck", 1, 1, side);
        case LetGo:
            return (void)AudioManager::PlaySound("ObjectRelease", 0.8f, 1, side);
        case Freed:
            for (int i = 0; i < 9; ++i) {
                // Nine steps of 0.698, or 40 degrees, make a full circle; the random part keeps
                // the stars from looking regular. They start on the ring and fly 0.8 outwards.
                const float angle = float(i) * 0.698f + Random::Looks().Range(0.f, 0.5f);
                const Vec2 out{std::cos(angle), std::sin(angle)};
                sparks.push_back({at + out * Tuning::Now().Radius, out * 0.8f});
            }
            return (void)AudioManager::PlaySound("RingFree", 1, std::min(++freed, 8), side);
        case RewardFlies:
            return (void)AudioManager::PlaySound("FlyProp", 1, 1, side);
        case Left:
        case RewardLeft:
            // The first one has gone. Who doesn't go on by himself gets help once more.
            isFingerGuide_2 = std::exchange(isFingerGuide_1, false);
            sinceLeft = 0;
            return;
        }
    }

    RingGame& game;
    RingView view;
    std::optional<int> finger;
    bool began = false;
    RingGame::Finger pointer;
    std::vector<Spark> sparks;
    std::vector<Spark> halos; // around the knobs that are in the way
    int freed = 0;
    float sinceClick = 0, sinceLeft = 0;
    Finger hand{50};
    bool isFingerGuide_1 = false, isFingerGuide_2 = false;
};

// On all of the screen, also when the window has changed since.
struct Ground : Widget {
    int level;
    explicit Ground(int level) : level(level) {}
    void Draw(const Brush& brush) override {
        const Vec2 screen{float(brush.canvas.Width()), float(brush.canvas.Height())};
        RingView::DrawGround(brush, screen * (1 / brush.Scale()), level);
    }
};

// Goes by the real finish, because level 1 counts as cleared from the moment it is started.
bool IsFirstOfAll(const UIPanel_RingGame::Data& data) {
    return data.level == 1 && !RingSenceManager::IsRealFinishLevel_1();
}
} // namespace

// Has to agree with RingSenceManager::PrizeOf. In lessons 4 and 5 one icon shows something else
// than gems, which is why the prize there is one gem less than the rewards.
std::vector<std::string> UIPanel_RingGame::Icons(const Data& data, std::size_t count) {
    const std::string gems = UIHelper::GetPrefabNameByString("gems");
    std::vector<std::string> icons(count, gems);
    if (IsFirstOfAll(data))
        icons.assign(count, "RingBlock"); // which then lies on the lawn
    else if (data.isPlayed)
        icons.assign(count, UIHelper::GetPrefabNameByString("experience"));
    else if (data.isTutor && data.level == 2)
        icons.assign(count, "NPC_A1");
    else if (data.isTutor && data.level == 3)
        icons.assign(count, "PR_C1");
    else if (data.isTutor && count > 0 && (data.level == 4 || data.level == 5))
        icons[0] = data.level == 4 ? "RC_I" : "CH1_A";
    return icons;
}

void UIPanel_RingGame::InitPanel() {
    SetClosedBeside(false);
    SetTweenTime(UITweenSpeed::OtherTip); // what fills the screen fades
    const Map* map = Map::Find(data.level);
    if (!map) return;
    // Kept if the panel is built again, so the rings that are off stay off.
    if (!game) game.emplace(*map);
    Container().Add<Ground>("bg", size, data.level);
    // The smaller scale wins, so that the level fits both ways, with 0.2 units free at each edge.
    // A width of 1374 allows 100 a unit: 1374 / 13.74.
    const float unit = std::min(size.y / (2 * Map::Height + 0.4f), size.x / (2 * HalfWidth + 0.4f));
    const bool hasHint = IsFirstOfAll(data) && game->PartsLeft() == map->Parts();
    // Size divided by unit, then scaled by unit: the board covers the whole panel but measures in
    // units of the level.
    auto& board = Container().Add<RingBoard>("levelTran", size * (1 / unit), *game,
                                             RingView{Icons(data, map->rewards.size())}, hasHint);
    board.GetObject().SetScale(unit);
    board.onSolved = [this] { Solved(); };
    if (IsFirstOfAll(data)) {
        const std::string tip = Say("Obj/MiniGames/tips");
        Label& text = Container().Add<Label>("label_Tip", {800, 160}, tip, Skin::Dark(Skin::Speech));
        // The text is added first because its extent decides how large the bubble is; only then is
        // it put inside.
        const Vec2 extent = text.Extent() + Vec2{80, 44};
        const Rect at = Rect(size).Inside(Skin::Edge).AtTop(extent.y).Middle(extent.x, extent.y);
        Container().Add<Box>("bubble", at, Skin::Style(Look::Bubble)).GetObject().SetOrder(1);
        text.Put(at.Inside(40, 14));
    } else
        Container().Add<Label>("label_Level", Rect(size).Inside(48, 36).AtTop(64).AtLeft(200),
                               std::to_string(data.level) + ".",
                               Skin::Dark(Skin::Heading, TextStyle::Align::Left, Skin::Quiet));
    if (!data.mayQuit) return;
    constexpr float side = CloseButton::Side;
    Container().Add<CloseButton>("btn_Close", Rect(size).Inside(Skin::Edge).AtTop(side).AtRight(side)).onClick =
        [this] { CloseBtnClickedEvent(); };
}
void UIPanel_RingGame::CloseBtnClickedEvent() {
    // Once solved, closing does nothing here: the reward window ends the level.
    if (data.mayQuit && !isSolved) RingSenceManager::EndRingLevel(false);
}
void UIPanel_RingGame::Solved() {
    // Solve runs before the window opens, so the prize is settled by the time it is shown.
    if (!std::exchange(isSolved, true))
        UIPanel_RewardType_1::Open(
            {.prize = RingSenceManager::Solve(), .callback = [] { RingSenceManager::EndRingLevel(true); }});
}
// The area is left, or another progress comes.
void UIPanel_RingGame::OnRemove() {
    MusicManager::PlayInstead("");
    // When EndRingLevel closes the panel, it has let go of it already and IsPlayedIn is false. A
    // solved puzzle is left to the callback of the reward window.
    if (!isSolved && RingSenceManager::IsPlayedIn(*this)) RingSenceManager::ClearRingLevel();
}
