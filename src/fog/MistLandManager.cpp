/*
 * Keeps the islets that dew opens: which are open, how much dew there is, and the one patch with
 * its bar that marks the next. Dew enters through Income, from a balloon or the developer command,
 * and is spent in UnlockOne. The next land isn't stored but worked out from the open numbers by
 * CurrMistLand, so after an unlock ShowCurrent must run to move the patch. A finger released on
 * the board ends in Tapped for the next land or its bar, and in the explanation for mist farther
 * on.
 */
#include "fog/MistLandManager.h"
#include "board/Board.h"
#include "board/CameraManager.h"
#include "board/DrawnObject.h"
#include "board/InputManager.h"
#include "board/MasterObjectMover.h"
#include "bubbles/ActionPopup.h"
#include "definitions/MistLandDefinition.h"
#include "engine/Drawable.h"
#include "engine/Sequence.h"
#include "fog/Component_WorldUIMistSlider.h"
#include "fog/FogClouds.h"
#include "foundation/DevTools.h"
#include "foundation/Game.h"
#include "foundation/Geometry.h"
#include "foundation/NumberText.h"
#include "foundation/Sum.h"
#include "foundation/Terms.h"
#include "motion/Effects.h"
#include "objects/MistBalloon.h"
#include "persistence/Commit.h"
#include "persistence/SavedModules.h"
#include "ui/AudioManager.h"
#include "ui/GuideGate.h"
#include "ui/Popups.h"
#include "ui/UIManager.h"

namespace {
// Stands where the next land lies, and bears its bar and its question.
class Component_MistPatch : public Component {};
// Empty while there is nothing to open, or away from home. Code that runs later, such as tweens
// and popups, must test it again, as an unlock may have removed it.
PerLevel<Ref<Component_MistPatch>> patch;
PerLevel<Ref<Component_WorldUIMistSlider>> slider;
PerLevel<bool> isUnread; // what the first dew is for

// The mark is cleared first, so a player who taps the mist himself doesn't get the same panel
// again from the lesson that FlyDew has queued.
bool Explain() {
    *isUnread = false;
    return bool(UIManager::OpenUIPanel("UIPanel_Tip_Mist"));
}

WorldPoint PlaceOf(const MistLandDefinition& land) {
    // Half a cell is added to reach its middle: the cell 4, 7 gives the grid point 4.5, 7.5.
    return Board::MapGridToWorld({float(land.Xindex) + 0.5f, float(land.Yindex) + 0.5f});
}
const MistLandDefinition* LandAt(int x, int y) {
    const auto& all = MistLandDefinition::GetMistAreaValue();
    const auto found = std::ranges::find_if(all, [&](const auto* one) { return one->Xindex == x && one->Yindex == y; });
    return found == all.end() ? nullptr : *found;
}
} // namespace

std::set<int> MistLandManager::Locked() const {
    // Numbers saved as locked and those of the table are joined, then the open ones are taken out.
    // Saved 2, 3 with a table of 2, 3, 4 and 2 open leaves 3, 4. So a row added to the table is
    // locked at once, without a change to old saves.
    std::set<int> all(locked.begin(), locked.end());
    for (const MistLandDefinition* land : MistLandDefinition::GetMistAreaValue()) all.insert(land->UID);
    for (const int number : open) all.erase(number);
    return all;
}
bool MistLandManager::IsMistLand(int x, int y) {
    if (!Game::InHomeCampArea()) return false;
    const MistLandDefinition* land = LandAt(x, y);
    return land && !Contains(Instance().open, land->UID);
}
const MistLandDefinition* MistLandManager::CurrMistLand() {
    // The set is sorted, so the lowest number comes first. Numbers without a row are passed over
    // here, or they would block what follows them.
    for (const int number : Instance().Locked())
        if (const MistLandDefinition* land = MistLandDefinition::GetDefinition(number)) return land;
    return nullptr;
}

// ---- What is seen

void MistLandManager::ShowCurrent() {
    const MistLandDefinition* land = Game::InHomeCampArea() ? CurrMistLand() : nullptr;
    // Both ways out come before the patch is made: with no land an existing patch is removed, and
    // none is created.
    if (*patch && !land) Scene::Instance().Destroy((*patch)->GetObject()); // the bar goes with it
    if (!land) return;
    // Made once and then moved from land to land. The slider hangs over the patch, and so needs no
    // placing of its own.
    if (!*patch) {
        *patch = Board::Current()->GetObject().AddChild("MistLandFogArea").Add<Component_MistPatch>();
        *slider = WorldBubble::Over<Component_WorldUIMistSlider>(Board::InWorldUIRoot(), **patch, "WorldUI_MistSlider");
    }
    (*patch)->GetObject().SetWorldPosition(Vec3(PlaceOf(*land)));
}
void MistLandManager::Tapped() {
    if (GuideGate::IsTutoring() || !*patch) return;
    // Past this test CurrMistLand can't be null, which the price in the question below relies on.
    if (!CanUnlock()) {
        Explain();
        return;
    }
    ActionPopup::Ask(**patch, "WorldUI_ClearMistFog",
                     {.title = Say("quest.clear.fog.title"),
                      .answers = {{.name = "clearButton",
                                   .text = "<sprite name=icon_MistMana>" + NumberText::Whole(CurrMistLand()->MistMana),
                                   .act = [] { UnlockOne(); }}}});
}

// ---- Dew

void MistLandManager::Income(int dew, float seconds) {
    const MistLandDefinition* land = CurrMistLand();
    if (!land || dew <= 0) return;
    int& count = Instance().mistManaCount;
    // The dew counts at once, though it is seen to arrive later. Whoever leaves during the flight
    // has it in the count already.
    const int before = count;
    count = Sum(count, dew);
    AutoCommit::Soon(); // with whatever brought it
    if (*slider) (*slider)->RefreshValue(seconds, 0.5f);
    // The player may not know yet what it is good for.
    const bool isNew = land->UID == 2 || land->UID == 3;
    // True for the one gain that crosses the price. Were it 10, going from 8 to 13 would ask, but
    // 13 to 18 would not, since 13 was enough before.
    if (!isNew || before >= land->MistMana || count < land->MistMana || !*patch) return;
    // Bound to the patch and as long as the flight, so the question comes when the drop has
    // landed.
    Tweens::After(**patch, seconds, [] {
        Popups::Ask("islets", [] {
            if (!*patch || !CanUnlock()) return false; // he was quicker
            constexpr float near = 4.8f;
            Tweens::New(**patch).Append(**patch, 1, [from = CameraManager::Zoom()](Component_MistPatch&, float t) {
                // Runs evenly from the zoom at the start to the near one: from 8, halfway through,
                // it is 8 - 3.2 * 0.5 = 6.4.
                CameraManager::SetZoom(from + (near - from) * t);
            });
            CameraManager::Instance().SwoopTo(PlaceOf(*CurrMistLand()), {}, 0.045f);
            Tapped();
            return true;
        });
    });
}
bool MistLandManager::CanUnlock() {
    const MistLandDefinition* land = CurrMistLand();
    return land && GetMistManaCount() >= land->MistMana;
}
bool MistLandManager::UnlockOne() {
    const Ref<Board> board = Board::Current();
    if (!board || !Game::InHomeCampArea() || !CanUnlock()) return false;
    // Taken before the number is added to the open ones. From then on CurrMistLand gives the next
    // land, or null, while this still refers to the row that was paid for.
    const MistLandDefinition& land = *CurrMistLand();
    Instance().mistManaCount -= land.MistMana;
    Instance().open.push_back(land.UID);
    board->LoadCellDuringGameplay_Unfogged(land.Xindex, land.Yindex);
    board->UpdateObstacleCells();
    // Payment, number and new cell are in place before this, so a save can't hold the land without
    // its price having been taken.
    Commit();

    if (const Ref<FogClouds> clouds = FogClouds::Current()) clouds->LookAgain();
    AudioManager::Play(AudioPlayID::NewArea);
    Effects::Play(ParticleSystemConfig::FogClearParticlePrefabName, PlaceOf(land));
    // Moves the patch to the next land or destroys it. The slider is tested afterwards for that
    // reason.
    ShowCurrent();
    if (*slider) (*slider)->RefreshValue(0, 1);
    return true;
}
// In a high bow, from the balloon into the mist.
bool MistLandManager::FlyDew(int dew, const DrawnObject& balloon) {
    constexpr float speed = 12, height = 10, size = 0.9f;
    const MistLandDefinition* land = CurrMistLand();
    // With no land left nothing is counted and nothing flies.
    if (!land || !*patch) return true;
    // The middle point of the curve lies 10 above the midpoint of the way. The curve itself rises
    // half as far, so between two points of equal height its top is 5 above them.
    const Vec2 from = balloon.Position2D(), to = PlaceOf(*land), over = (from + to) * 0.5f + Vec2{0, height};
    // The time follows from the distance, so the drops keep one pace: 24 units take 2 seconds.
    const float seconds = (to - from).Length() / speed;
    Income(dew, seconds);
    Object& drop = Board::Current()->GetObject().AddChild("Mist_icon");
    Picture& picture = drop.Add<Picture>();
    picture.name = "Mist_icon";
    picture.size = size;
    picture.layer = SortingLayer::Effects;
    drop.SetWorldPosition(Vec3(WorldPoint(from)));
    // The first of it: the view goes along, and then he reads what it is for.
    const bool isLesson = GuideGate::Lesson() == "Mist";
    Tweens::New(drop)
        .Append(drop, seconds,
                [=](Object& object, float t) {
                    object.SetWorldPosition(EMath::Bezier_2(Vec3(from), Vec3(over), Vec3(to), t));
                    // Another lesson may have begun, which needs the view.
                    if (isLesson && !GuideGate::IsTutoring() && !InputManager::IsDown())
                        CameraManager::Instance().SwoopTo(WorldPoint(object.World().position.XY()), {}, 0.05f);
                })
        .OnEnd([&drop] { Scene::Instance().Destroy(drop); });
    if (isLesson) {
        *isUnread = true;
        Popups::LeaveSeen(seconds + 1);
        // He may have tapped the mist himself, or left.
        Popups::Ask("lessons", [] { return *isUnread && Explain(); });
    }
    return true;
}

// ---- What is saved

template <class Archive> void MistLandManager::Fields(Archive& archive) {
    archive.Version(std::int32_t(1));
    if constexpr (!Archive::Reads) {
        // Before writing, the list is made up to date with the table. When reading, the saved
        // numbers stay as they are, and Locked joins them with the table later.
        const std::set<int> now = Locked();
        locked.assign(now.begin(), now.end());
    }
    // The order of these calls is the layout of the save; another order would read old saves
    // wrongly.
    archive.Array(locked);
    archive.Array(open);
    archive(mistManaCount);
}

void MistLandManager::Install() {
    SavedModules::Add<MistLandManager>("mk_mist");
    Board::IsMistLand.Answer(IsMistLand);
    Board::LandSeeds->push_back([] {
        std::vector<std::pair<int, int>> cells;
        // Open islets are handed to the board as cells again at each build, since the open numbers
        // are what is saved here. Away from home the list stays empty.
        for (const int number : Instance().open)
            if (const auto* land = MistLandDefinition::GetDefinition(number); land && Game::InHomeCampArea())
                cells.push_back({land->Xindex, land->Yindex});
        return cells;
    });
    MistBalloon::TakeIn.Answer(FlyDew);
    MistBalloon::IsWanted.Answer([] { return CurrMistLand() != nullptr; });
    MasterObjectMover::OnLandReleased->Connect([](bool isTap) {
        if (!isTap) return;
        const WorldPoint finger = InputManager::MouseFingerPositionWorldSpace();
        const GridPoint at = Board::MapWorldToGrid(finger);
        // Floor and not a plain cast, which cuts toward zero: -0.3 must give cell -1, or a finger
        // just outside the grid would hit cell 0.
        const int x = int(std::floor(at.x)), y = int(std::floor(at.y));
        const bool isMist = IsMistLand(x, y);
        // The bar reaches beyond its cell, so it is asked apart from the grid. Tapped itself holds
        // back during a tutorial, but Explain doesn't, hence the test in the other branch.
        if ((*slider && (*slider)->IsAt(finger)) || (isMist && LandAt(x, y) == CurrMistLand()))
            Tapped();
        else if (isMist && !GuideGate::IsTutoring())
            Explain();
    });
    DevTools::AddCommand("dew", "so much more comes", [](int dew) { Income(dew); });
    DevTools::AddState("mist", [] {
        Json::List lands;
        for (const int number : Instance().open) lands.push_back(number);
        const MistLandDefinition* land = CurrMistLand();
        return Json(Json::Object{
            {"dew", GetMistManaCount()}, {"next", land ? land->UID : 0}, {"open", Json(std::move(lands))}});
    });
}
