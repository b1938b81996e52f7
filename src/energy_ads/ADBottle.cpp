/*
 * Lets a bottle with a gift drift onto open sea now and then, and gives the gift to a player who
 * watches an ad. A Lookout in the level checks at intervals whether a bottle may come, and calls
 * DriftAshore or DriftAway. A tap on the bottle opens the panel, and the ad started there ends in
 * ADBottle::Take, which restarts the wait, gives the gift and sends the bottle off. The bottle and
 * its mark are held per level and the drawn gift per run, while the time of the next bottle lives
 * in InnerMetrics.
 */
#include "energy_ads/ADBottle.h"
#include "board/Board.h"
#include "board/DrawnObject.h"
#include "board/MasterObjectMover.h"
#include "definitions/ReadGoods.h"
#include "definitions/Remote.h"
#include "engine/Moments.h"
#include "engine/RunSettings.h"
#include "engine/Screen.h"
#include "engine/Sequence.h"
#include "engine/Time.h"
#include "engine/widgets/Touches.h"
#include "foundation/DevTools.h"
#include "foundation/Game.h"
#include "foundation/RandomUtil.h"
#include "foundation/Terms.h"
#include "levels/Level.h"
#include "motion/BaseAnimTween.h"
#include "motion/ParticleManager.h"
#include "objects/TapCalls.h"
#include "objects/ThingMark.h"
#include "persistence/Player.h"
#include "persistence/Prefs.h"
#include "purchases/InnerMetrics.h"
#include "ui/AdManager.h"
#include "ui/GiveReward.h"
#include "ui/UIManager.h"

namespace {
constexpr const char* Bottle = "SceneWorld_Driftingbottle";
constexpr int FromLevel = 6;
// Null while there is no bottle, and already null while the last one fades out.
PerLevel<Ref<DrawnObject>> here;
PerLevel<Ref<LootMark>> gift;           // over it
PerRun<std::vector<RewardItem>> inside; // drawn once for each: what is shown is what is given

int SecondsBetween() {
    constexpr int standard = 10800;
    const int seconds = RemoteConfig::Document("ad_reward")["bottle"].GetInt("timespan", 3600);
    // A configured value below 2 counts as unset: 1 gives 10800 seconds, while 2 is taken as it
    // stands.
    return seconds < 2 ? standard : seconds;
}
// Also corrects the stored time: if bottles are 3600 seconds apart and 50000 are left, the wait is
// cut to 3600.
bool IsDue() {
    TimeStamp& next = InnerMetrics::Instance().TimeStamp_BottleExpireEnd;
    if (next.SecondsLeft() > SecondsBetween()) next.ResetTo(SecondsBetween()); // a clock was ahead then
    return next.Done();
}
bool MayCome() {
    return GameNetConfig::ConfigSetting().GetBool("open_bottle") && AdManager::CanShowAD_Normal() &&
           PlayerLevel() >= FromLevel && IsDue();
}

// Open water, with none of the islands near.
bool IsSea(int x, int y) {
    // Checks the cell and its eight neighbours, so one cell of ground or mist land beside it is
    // enough to refuse it.
    constexpr int around = 1;
    const Board& board = *Board::Current();
    for (int i = x - around; i <= x + around; ++i)
        for (int j = y - around; j <= y + around; ++j)
            if (board.IsGround(i, j) || Board::IsMistLand(i, j)) return false;
    return true;
}
// No button lies over it, nor over any corner of the gift that hangs above it.
bool IsFree(WorldPoint at) {
    constexpr Vec2 parts[] = {{0, 0}, {-0.5f, 1.3f}, {0.5f, 1.3f}, {-0.5f, 2.5f}, {0.5f, 2.5f}};
    return std::ranges::all_of(parts, [at](Vec2 part) {
        const PixelPoint pixel = View::ToPixels(at + part);
        return MasterObjectMover::IsInsideSelectionArea(pixel) && !Touches::Covers(pixel);
    });
}
// In sight, and yet out of reach.
bool IsCovered(WorldPoint at) {
    const PixelPoint pixel = View::ToPixels(at);
    const Screen& screen = Screen::Instance();
    const bool isOnScreen =
        pixel.x >= 0 && pixel.y >= 0 && pixel.x < float(screen.width) && pixel.y < float(screen.height);
    // A place off the screen does not count as covered, so PlaceInSight can still fall back on it.
    return isOnScreen && !IsFree(at);
}
// Somewhere in the middle of the screen, or else as near to it as can be.
std::optional<WorldPoint> PlaceInSight() {
    constexpr float middle = 0.72f;
    const Board& board = *Board::Current();
    const View& view = View::Instance();
    // Half the extent of the accepted middle, widened by the shape of the screen. With a view size
    // of 5 and a screen twice as wide as high, it is 7.2 by 3.6.
    const Vec2 half = Vec2{Screen::UIWidth() / Screen::UIHeight, 1} * (view.size * middle);
    std::vector<WorldPoint> seen;
    std::optional<WorldPoint> nearest;
    float least = 0;
    for (int x = 0; x < board.Width(); ++x)
        for (int y = 0; y < board.Height(); ++y) {
            const WorldPoint at = Board::MapGridToWorld({float(x) + 0.5f, float(y) + 0.5f});
            const Vec2 off = at - view.centre;
            const bool isSeen = std::abs(off.x) < half.x && std::abs(off.y) < half.y && IsFree(at);
            // A cell in sight stays in the running whatever its distance, as one of them is drawn
            // at random later. A cell out of sight matters only if it is nearer than the best so
            // far and not covered. IsSea comes last because it looks at nine cells.
            if ((!isSeen && ((nearest && off.Length() >= least) || IsCovered(at))) || !IsSea(x, y)) continue;
            if (isSeen) seen.push_back(at);
            if (!nearest || off.Length() < least) nearest = at, least = off.Length();
        }
    // Empty only if no cell of sea qualified, neither in sight nor as the nearest.
    return seen.empty() ? nearest : RandomUtil::RandomElement(seen);
}

void DriftAshore() {
    // Without a place or a picture nothing is stored, so the Lookout tries again at its next
    // check.
    const std::optional<WorldPoint> place = PlaceInSight();
    const Ref<DrawnObject> bottle = place ? DrawnObject::Create(Bottle) : nullptr;
    if (!bottle) return;
    *here = bottle;
    bottle->SetRootPosition(*place);
    bottle->GetPicture()->shadow = false; // the sea hides it
    bottle->GetPicture()->GetObject().Add<Component_BaseAnimTween>(
        IdleMotion{.bob = {0, 0.04f}, .bobSeconds = 1.3f, .sway = 7, .swaySeconds = 1.9f});
    ParticleManager::AddLoopedParticlesTo(ParticleSystemConfig::SeaWaveRight, *bottle);
    *gift = ThingMark::Hang<LootMark>(*bottle, ADBottle::Gifts().front().PrefabName, true);
    // Made invisible before the fade is started, so that the bottle does not flash up at full
    // strength.
    bottle->GetObject().SetAlpha(0);
    Tweens::New(*bottle).Append(bottle->GetObject(), 1, FadeTo(1));
}
void DriftAway() {
    // Forgotten at once and not after the fade: from here on a tap no longer opens the panel, a
    // second call does nothing, and a new bottle may already come. The handler holds its own
    // reference until the fade has ended.
    const Ref<DrawnObject> bottle = std::exchange(*here, nullptr);
    if (!bottle) return;
    Tweens::New(*bottle).Append(bottle->GetObject(), 1, FadeTo(0)).OnEnd([bottle] {
        bottle->DestroyDrawnObject_Immediate();
    });
}

// Looks out to sea now and then.
class Lookout : public Component {
public:
    void Update() override {
        constexpr float between = 60;
        const bool isHandFull = MasterObjectMover::IsDraggingObject(); // and nothing hides what it holds
        if (*gift) (*gift)->GetObject().SetActive(!isHandFull);
        // The timer is asked first, so it goes on during a drag. It is set again only when it has
        // run out and the hand is empty.
        if (!untilNext.IsUpdateDone(Time::Delta()) || isHandFull) return;
        untilNext.Set(between);
        // A bottle that is already there is sent away too when a condition fails, for instance
        // when no ad can be shown.
        if (!MayCome())
            DriftAway();
        else if (!*here)
            DriftAshore();
    }

private:
    // The first look comes sooner than the later ones, which are 60 apart.
    Timer untilNext{3};
};

void Tapped(DrawnObject& bottle) {
    if (*here && here->Get() == &bottle) // else it is on its way
        UIManager::OpenUIPanel("UIPanel_ADBottle", UILayer::Popup);
}
} // namespace

std::vector<RewardItem> ADBottle::Gifts() {
    // Drawn on the first call and kept until Take clears it, so the mark, the panel and the reward
    // agree. If the draw yields nothing, one Soft1 stands in, so callers may use front() without a
    // check.
    if (inside->empty())
        *inside = DrawGoods(RemoteConfig::Document("ad_reward")["bottle"], "reward", "Deserialize_AD_REWARD");
    if (inside->empty()) inside->push_back({"Soft1", 1});
    return *inside;
}
void ADBottle::Take(const Rewards::From& from) {
    // The wait is restarted below before anything is given, so a second call finds the bottle not
    // due and gives nothing.
    if (!IsDue()) return;
    constexpr const char* watched = "AD_BoatADProgressCount";
    constexpr int most = 10;
    InnerMetrics::Instance().TimeStamp_BottleExpireEnd.ResetTo(SecondsBetween());
    // The count stops at 10: 9 becomes 10, and 10 stays.
    SaveUtils::SetInt(watched, std::clamp(SaveUtils::GetInt(watched) + 1, 0, most));
    // Has to come before the clearing, or Gifts() would draw anew and give something other than
    // what was shown.
    UIGlobal::GiveReward_WithTip(Gifts(), from);
    inside->clear();
    DriftAway();
    UIManager::CloseUIPanel("UIPanel_ADBottle");
}

void ADBottle::Install() {
    TapCalls::Add("Event_TouchADBottle", Tapped);
    Templates::Add<UIPanel_ADBottle>();
    Moments::Enter("area entry", "area tasks", [] {
        // The Lookout sits on the level's own object and is added only in a home area with stories
        // switched on.
        if (Game::InAHomeArea() && RunSettings::Instance().stories) Level::Current()->GetObject().Add<Lookout>();
    });
    DevTools::AddCommand("bottle", "another one drifts ashore", [] {
        // The stored time is cleared so that Take will accept the bottle, which comes without
        // asking MayCome(). DriftAway goes first so that an earlier bottle is not left behind when
        // the new one is stored.
        InnerMetrics::Instance().TimeStamp_BottleExpireEnd = TimeStamp::TimeZero();
        DriftAway();
        DriftAshore();
    });
}

void UIPanel_ADBottle::InitPanel() {
    AddItems(AddOffer({.title = Say("window.ad.title"),
                       .text = Say("window.ad.message"),
                       .hero = Bottle,
                       .scenery = Scenery::Sea,
                       .look = Look::Sun}),
             ADBottle::Gifts());
    PushButton& film =
        AddButton<PushButton>("btn_WatchAD", Look::Sky, "<sprite name=icon_AD>" + Say("common.button.ad"));
    film.onClick = [&film] {
        // The position is read at the tap and copied, so the reward does not need the button once
        // the ad is over.
        const UIPoint from(film.GetObject().World().position.XY());
        // The gifts are asked for again through gives, and the list is empty if the bottle is no
        // longer due.
        AdManager::PlayAd(AdManager::ADTag::BottleAD, [from] { ADBottle::Take(from); },
                          {.gives = [] { return IsDue() ? ADBottle::Gifts() : std::vector<RewardItem>(); }});
    };
}
