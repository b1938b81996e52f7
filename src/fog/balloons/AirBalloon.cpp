/*
 * A balloon shows and hands out the rewards saved for the present area. The cargo isn't its own:
 * Cargo reads it from BringSceneRewards, RefreshShow draws it, and DealCustomLoot turns it into
 * objects on the board and takes it out of the saved list piece by piece. What a balloon still
 * carries itself is moved to that list in Start, after which balloons with nothing left give way
 * to the current one.
 */
#include "fog/balloons/AirBalloon.h"
#include "board/Board.h"
#include "board/Drops.h"
#include "definitions/BringSceneRewards.h"
#include "definitions/MatchObjectDefinition.h"
#include "definitions/Rewards.h"
#include "engine/Screen.h"
#include "engine/Text.h"
#include "fog/balloons/BalloonView.h"
#include "fog/balloons/UIPanel_Tip_AirBalloon.h"
#include "foundation/EnumNames.h"
#include "motion/BaseAnimTween.h"
#include "motion/Effects.h"
#include "motion/ObjectAnim.h"
#include "motion/WorldText.h"
#include "objects/Arrivals.h"
#include "objects/LootBundle.h"
#include "objects/TapCalls.h"
#include "ui/Toast.h"
#include "ui/VibrateSystem.h"

namespace {
PerLevel<Ref<AirBalloon>> current;

// "PR_A1,Zoo", as balloons once carried it themselves.
bool TakeOver(const std::string& entry) {
    // An entry without an area, or with an unknown one, goes to the area that is played. "PR_A1"
    // alone is thus one piece for here.
    const auto words = Text::Split(entry, ',');
    const auto area = words.size() > 1 ? EnumNames<RewardTargetType>::Find(words[1], true) : std::nullopt;
    return BringSceneRewards::Instance().AddItemToSavedBringRewards(
        {std::string(words.front()), 1, area.value_or(Rewards::CurrentArea())});
}
} // namespace

bool AirBalloon::IsThere() const {
    // A balloon that is dying still exists for a while but no longer counts, so a new one can take
    // its place.
    return !Destroyed() && Thing().State() != MatchStateID::Dying && Thing().State() != MatchStateID::Death;
}
Ref<AirBalloon> AirBalloon::Current() {
    return *current && (*current)->IsThere() ? *current : nullptr;
}
std::vector<BundleItem> AirBalloon::Cargo() {
    // A copy: what is struck out below stays in the saved list.
    auto cargo = BringSceneRewards::Instance().GetRewardsByTarget(Rewards::CurrentArea());
    // What is no longer known waits until it is known again.
    std::erase_if(cargo, [](const BundleItem& item) { return !MatchObjectDefinition::ContainsKey(item.PrefabName); });
    return cargo;
}

WorldPoint AirBalloon::PlaceNear(WorldPoint point) {
    const std::vector<Ref<Cell>> land = Board::Current()->LivingCells();
    const float detour = 3 * Board::TileW; // rather than to hide what stands there
    const auto away = [&](const Ref<Cell>& cell) {
        // An occupied cell counts as three tiles farther away. At a distance of 1 it counts as 4,
        // so a free one at 3.5 wins. Fogged cells get a huge distance instead of being removed,
        // and so come last.
        return cell->Fogged() ? 1e9f : (cell->Center() - point).Length() + (cell->Occupant() ? detour : 0);
    };
    const auto nearest = std::ranges::min_element(land, {}, away);
    return nearest == land.end() ? point : (*nearest)->Center();
}
AirBalloon& AirBalloon::Land(std::optional<WorldPoint> at) {
    const Ref<DrawnObject> thing = DrawnObject::Create("Air_Balloon");
    // A given place is taken as it is, without a search for a free cell and without the animation
    // of a new object.
    thing->SetRootPosition(at ? *at : PlaceNear(View::Instance().centre));
    if (!at) ObjectAnim::PlayNewObjectAppear(*thing);
    AirBalloon& balloon = thing->Add<AirBalloon>();
    balloon.ShowCollectFx();
    return balloon;
}

bool AirBalloon::IsInView() const {
    const View& view = View::Instance();
    const Vec2 away = Thing().Position2D() - view.centre;
    // Measured by the larger of the two distances, which makes the view a square: at size 5 a
    // balloon may be up to 3 away from the centre on either axis.
    return std::max(std::abs(away.x), std::abs(away.y)) <= view.size * 0.6f; // not below the buttons
}
void AirBalloon::ComeIntoView(Vec2 aside) {
    if (IsInView()) return;
    Thing().SetRootPosition(PlaceNear(View::Instance().centre + aside));
    Thing().UpdateZ(true); // or it would hang behind what stands there
}

void AirBalloon::Awake() {
    // The first to wake stays the current one, and Start relies on this to find the balloons that
    // are too many.
    if (!Current()) *current = this;
    // All of it moves, with what hangs there.
    Object& object = Thing().GetObject();
    // The old idle motion goes before the new one is added, or two of them would move the balloon
    // at once.
    if (const auto idle = object.Get<Component_BaseAnimTween>()) Scene::Instance().Destroy(*idle);
    object.Add<Component_GameObjBaseAnimTween>(IdleMotion{.lift = 0.1f, .bob = {0, 0.1f}, .bobSeconds = 1.6f});
    Thing().GetPicture()->name = BalloonLook::PictureFor(Rewards::CurrentArea());
    RefreshShow();
}
void AirBalloon::Start() {
    const Ref<LootBundle> loot = Thing().Part<LootBundle>();
    // The test itself does the moving: an entry that was taken over is erased, and one that was
    // refused stays in the loot. The picture is drawn anew if something moved.
    if (loot && std::erase_if(loot->PrefabLoot, TakeOver) > 0) RefreshShow();
    // Early versions left several about. One brings all of it, the others would be empty.
    const Ref<AirBalloon> first = Current();
    // A balloon that still holds loot of its own stays, since that would be lost with it.
    if (!first || first == this || (loot && !loot->PrefabLoot.empty())) return;
    first->RefreshShow();
    Thing().DestroyDrawnObject_Immediate();
}

void AirBalloon::RefreshShow() {
    // Built from nothing each time, so pieces that were handed out don't linger.
    if (cargo) Scene::Instance().Destroy(*cargo);
    cargo = Thing().GetObject().AddChild("cargo");
    const std::vector<BundleItem> items = Cargo();
    const std::vector<std::string> shown = BalloonLook::Shown(items);
    const Picture& balloon = *Thing().GetPicture();
    const auto hang = [&](const std::string& name, Vec2 at, float size, float inFront) {
        Picture& picture = cargo->AddChild(name).Add<Picture>();
        picture.name = name;
        picture.size = balloon.size * size;
        // Places and sizes are shares of the balloon's own size, so the cargo keeps its
        // proportions if the picture is larger.
        picture.offset = balloon.offset + at * balloon.size;
        picture.GetObject().SetPosition({0, 0, -inFront});
    };
    // Each piece hangs a little nearer than the one before, which settles who covers whom: the
    // first at 0.01, the fourth at 0.013. The basket at 0.02 is in front of these.
    for (std::size_t i = 0; i < shown.size(); ++i)
        hang(shown[i], BalloonLook::SlotAt(i, shown.size()), BalloonLook::SlotSize, 0.01f + 0.001f * float(i));
    hang(BalloonLook::Basket, {}, 1, 0.02f);
    if (const std::string count = BalloonLook::Count(items, Rewards::CurrentArea()); !count.empty()) {
        Object& label = cargo->AddChild("uIText");
        label.SetPosition(Vec3(balloon.offset + BalloonLook::CountAt * balloon.size));
        label.Add<WorldText>(count, 30.f);
    }
}
void AirBalloon::ShowCollectFx() {
    Effects::Play(ParticleSystemConfig::BalloonCollectFx, Thing().DrawnObjectPosition2D());
}

bool AirBalloon::DealCustomLoot() {
    constexpr int mostInTheAir = 100; // what needs no room
    const RewardTargetType area = Rewards::CurrentArea();
    int flying = 0;
    // Goes through a copy, so taking pieces out of the saved list below doesn't disturb the loop.
    for (const BundleItem& item : Cargo())
        for (int i = 0; i < item.Num; ++i) {
            const MatchObjectDefinition* kind = MatchObjectDefinition::GetDefinition(item.PrefabName);
            // The count rises just for kinds that need no cell, and the 101st of them stops the
            // dealing; for others the room on the board is the limit. The kind can't be null,
            // because Cargo left out unknown names.
            if (Board::Current()->BoardTooFullFor(kind) || (!kind->RequiresCellPlacement && ++flying > mostInTheAir)) {
                Toast::TellNoRoom();
                VibrateSystem::Haptic(HapticType::RigidImpact);
                // What was dealt before this is already out of the list. The balloon stays and
                // shows the rest, and the next tap goes on from there.
                RefreshShow();
                return false;
            }
            // Both in one breath: what is saved has it either here or there.
            const Ref<DrawnObject> made = DrawnObject::Create(item.PrefabName);
            BringSceneRewards::Instance().RemoveItem(item.PrefabName, area);
            UIPanel_Tip_AirBalloon::Unpack(item.PrefabName);
            Effects::Play(ParticleSystemConfig::DrawnObjectCreatePos, Thing().Position2D(), 1, &made->Root());
            Drops::PositionTapSpawn(*made, Thing());
            Arrivals::LookFor(*made);
        }
    // Reached when the whole cargo is out, or when there was none: an empty balloon leaves at the
    // first tap.
    Thing().DestroyDrawnObject(DeathReasonID::ReachedTarget);
    VibrateSystem::Haptic(HapticType::Selection);
    return true;
}

void AirBalloon::Install() {
    ObjectParts::Enter<AirBalloon>("AirBalloon", [](const auto& kind) { return kind.IsAirBalloon(); });
    TapCalls::Add("CustomCall_airBalloonTapped", [](DrawnObject& thing) {
        // The result isn't needed here: when room runs out, the dealing itself tells the player.
        if (const Ref<AirBalloon> balloon = thing.Part<AirBalloon>()) balloon->DealCustomLoot();
    });
}
