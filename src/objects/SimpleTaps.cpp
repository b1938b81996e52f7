#include "objects/SimpleTaps.h"
#include "board/Board.h"
#include "board/CameraManager.h"
#include "board/DrawnObject.h"
#include "board/Drops.h"
#include "definitions/DialogDefinition.h"
#include "definitions/EconTypes.h"
#include "definitions/MatchObjectDefinition.h"
#include "definitions/Remote.h"
#include "definitions/Rewards.h"
#include "foundation/Game.h"
#include "foundation/RandomUtil.h"
#include "foundation/Terms.h"
#include "motion/Tween.h"
#include "objects/Belongings.h"
#include "objects/BuildObject.h"
#include "objects/Component_ArrowTip.h"
#include "objects/LootBundle.h"
#include "objects/OnTapBehavior.h"
#include "objects/TapCalls.h"
#include "persistence/Player.h"
#include "ui/GuideGate.h"
#include "ui/Toast.h"

namespace {
// Whoever collects such things gets it: a site that lacks it, a castle. If nobody does any more, it can be traded.
void GiveToEater(DrawnObject& food) {
    const Ref<ObjectPart> eater = food.FindEater(DrawnObject::GetAllDrawnObjects());
    if (!eater) return Belongings::Offer(food);
    // Of the first one for the castle there is something to be said.
    const bool isFirst = GuideGate::Lesson() == "ClickBuilding";
    const auto tell = [eater, isFirst] {
        const DialogDefinition* story = DialogDefinition::GetDefinition("332");
        if (!eater || !isFirst || !story) return;
        Component_ArrowTip::Point(eater->Thing());
        Toast::TellStory(*story);
    };
    CameraManager::Instance().SwoopTo(eater->Thing().Position2D(), tell,
                                      eater->Thing().Part<BuildObject>() ? 0.05f : CameraManager::SwoopSpeed);
    eater->BeFedWith(food);
}

// What drifted in on the wind bursts into a sack of seeds.
void OpenFlyingProduct(DrawnObject& flying) {
    const std::string name = "Fly_Product_" + std::to_string(RandomUtil::RandomInt(3, 5));
    if (!MatchObjectDefinition::ContainsKey(name)) return;
    if (Board::Current()->BoardTooFullFor(name)) {
        if (const auto taps = flying.Part<Component_OnTapBehavior>()) taps->RefundATap();
        return Toast::TellNoRoom();
    }
    Drops::PositionTapSpawn(*DrawnObject::Create(name), flying);
    flying.DestroyDrawnObject(DeathReasonID::Tapped);
}

// It drifts by while a buff of energy lasts.
void TakeFlyingEnergy(DrawnObject& flying) {
    constexpr const char* rule = "event_buff_floatenergy";
    const int amount =
        RandomUtil::RandomInt(RemoteConfig::Member(rule, "energymin", 2), RemoteConfig::Member(rule, "energymax", 3));
    const WorldPoint at = flying.DrawnObjectPosition2D();
    flying.DestroyDrawnObject(DeathReasonID::Tapped);
    Rewards::Grant({{"energy", amount}}, EnumEconEarnType::FLY_ENERGY, at);
}

// It was only there for what it carries.
void EmptyAndGo(DrawnObject& bearer) {
    const Ref<LootBundle> loot = bearer.Part<LootBundle>();
    if (!loot || loot->DropChestCustomLoot_NotInOrbs()) bearer.DestroyDrawnObject(DeathReasonID::Tapped);
}

// Butterflies of the garden go to the zoo.
void SendToZoo(DrawnObject& butterfly) {
    if (!Game::InHomeCampArea() || PlayerLevel() <= 8) return;
    const std::string food = "Z_PR_A1";
    const WorldPoint at = butterfly.DrawnObjectPosition2D();
    if (Rewards::Owe({food, 1, RewardTargetType::Zoo}, at)) Toast::ShowFlyIconTip(at, 1, food);
}

// What stands on grey land is out of reach: there is something in the way, and it is shown.
void ShowWhatIsInTheWay(DrawnObject& thing) {
    constexpr float wait = 0.2f;
    CameraManager::Instance().ClearFollowTarget();
    Toast::ShowScreenFlyTip(Say("message.error.pieceLock"));
    const Ref<Cell> nail = thing.GetMetaCell().GetNearNailCell();
    if (!nail || !nail->Occupied()) return;
    DrawnObject& inTheWay = *nail->Occupant();
    Component_ArrowTip::Point(inTheWay);
    Tweens::After(inTheWay, wait,
                  [&inTheWay] { CameraManager::Instance().SwoopTo(inTheWay.Position2D(), [] {}, 0.045f); });
}
} // namespace

void InstallSimpleTaps() {
    TapCalls::Add("CustomCall_CastleFakeCollect", GiveToEater);
    TapCalls::Add("Drop_Loot_CustomLootOnly", EmptyAndGo);
    TapCalls::Add("CustomCall_FlyProductTapped", OpenFlyingProduct);
    TapCalls::Add("CustomCall_FlyEnergyTapped", TakeFlyingEnergy);
    TapCalls::Add("CustomCall_ZooButterfly", SendToZoo);
    TapCalls::Add("CustomCall_ShakeCamera", [](DrawnObject&) { Tween::ShakeCamera(); });
    TapCalls::Add("CustomCall_MysteryEggTapped", [](DrawnObject& egg) {
        Tween::ShakeCamera_VerticalImpact();
        CameraManager::Instance().SwoopTo(egg.Position2D(), [] { Tween::ShakeCamera_VerticalImpact(); });
    });
    DrawnObject::OnTappedInVain->Connect(ShowWhatIsInTheWay);
}
