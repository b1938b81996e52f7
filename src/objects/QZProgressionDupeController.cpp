/*
 * Offers a second copy of a thing for gems, shown in a glass case. A merge bonus or a finished
 * house leads to CreateCase, which makes a LootBundle holding the prefab name; GetLoot reads that
 * name back for every later step. The calls that Install registers by name dress a new case and
 * answer its taps: Offer opens the panel, where Buy charges the gems and sends the thing as a
 * reward, while Break opens a case without asking for payment.
 */
#include "objects/QZProgressionDupeController.h"
#include "board/Board.h"
#include "board/DrawnObject.h"
#include "bridge/QZAnalyticsHelper.h"
#include "definitions/EconTypes.h"
#include "definitions/LevelData.h"
#include "definitions/MatchObjectDefinition.h"
#include "definitions/Rewards.h"
#include "engine/Sequence.h"
#include "foundation/DevTools.h"
#include "foundation/Terms.h"
#include "motion/BaseAnimTween.h"
#include "motion/Effects.h"
#include "motion/Tween.h"
#include "objects/BuildObject.h"
#include "objects/CastleObject.h"
#include "objects/LootBundle.h"
#include "objects/TapCalls.h"
#include "objects/ThingMark.h"
#include "objects/WindCarried.h"
#include "persistence/Commit.h"
#include "ui/AudioManager.h"
#include "ui/Flasher.h"
#include "ui/GuideGate.h"
#include "ui/UIManager.h"

namespace {
using Controller = QZProgressionDupeController;

void LookAtMerge(const DrawnObject::Merge& merge) {
    if (GuideGate::IsTutoring()) return; // who learns to merge has nothing to pay with
    // The bonus things are taken from the end of the outputs: with 5 outputs and a bonus of 2, the
    // last two. The cap is needed because last() must not be asked for more than there are.
    const std::size_t bonus = std::min(std::size_t(merge.bonus), merge.outputs.size());
    // A thing that has a BuildObject part is passed over here; LookAtHouse sees to houses once
    // they are built.
    for (const Ref<DrawnObject>& made : std::span(merge.outputs).last(bonus))
        if (!made->Part<BuildObject>() && BuildObject::ShouldDupe(*made->OriginalDefinition()))
            Controller::CreateCase(*made);
}
void LookAtHouse(const BuildObject::Built& built) {
    const MatchObjectDefinition& house = *built.made.OriginalDefinition();
    // The site decides whether there is a copy, but the copy is of the finished house. Unique
    // houses never get one.
    if (!house.IsUnique && !CastleObject::HasNoUse(house) && BuildObject::ShouldDupe(built.site))
        Controller::CreateCase(built.made);
}

// The thing hangs behind the glass, and moves with it.
void FillCase(DrawnObject& glassCase) {
    const MatchObjectDefinition* inside = MatchObjectDefinition::GetDefinition(Controller::GetLoot(glassCase));
    Object& object = glassCase.GetObject();
    // The old idle motion has to go first, or two would move the case at once.
    if (const auto idle = object.Get<Component_BaseAnimTween>()) Scene::Instance().Destroy(*idle);
    object.Add<Component_GameObjBaseAnimTween>(IdleMotion{.lift = 0.3f, .bob = {0, 0.12f}, .bobSeconds = 1.6f});
    const Ref<Picture> glass = glassCase.GetPicture();
    // For a glass of size 2, a share of 0.62 makes the thing 1.24 wide and lifts it by 0.1. The
    // glass itself keeps its full size and place, and lies in front by its larger inFront.
    const auto hang = [&](const std::string& name, float share, float inFront) {
        Picture& picture = object.AddChild(name).Add<Picture>();
        picture.name = name;
        picture.size = glass->size * share;
        picture.offset = glass->offset + Vec2{0, share < 1 ? 0.05f * glass->size : 0};
        picture.GetObject().SetPosition({0, 0, -inFront});
    };
    if (inside) hang(inside->PrefabName, 0.62f, 0.01f);
    // Break finds this child by its name, so the two must stay the same.
    hang("BalloonCase_Glass", 1, 0.02f);
}

// One that is for sale drifts away by and by, slower than anything else.
void HangInTheWind(DrawnObject& glassCase) {
    FillCase(glassCase);
    if (const auto* inside = MatchObjectDefinition::GetDefinition(Controller::GetLoot(glassCase)))
        ThingMark::Hang<PriceMark>(glassCase, [gems = inside->GetDupeCostGems()] {
            return "<sprite name=icon_Crystals>" + std::to_string(gems);
        });
    const LevelData* area = LevelData::Current();
    // Half the area's lowest wind speed, but at least 0.01, so that it still drifts without an
    // area or wind.
    glassCase.Add<Component_WindCarried>().Init(std::max(0.01f, area ? area->wind.speed.Min / 2 : 0));
}

// Whoever lacks the gems may earn them first: it hangs there until it is paid for, or has drifted away.
void Offer(DrawnObject& glassCase) {
    // The price is fixed as the panel opens. A case whose content is unknown opens none.
    const std::string name = Controller::GetLoot(glassCase);
    if (const MatchObjectDefinition* kind = MatchObjectDefinition::GetDefinition(name))
        UIManager::OpenUIPanel<UIPanel_Bag>({glassCase, name, kind->GetDupeCostGems()}, UILayer::Popup,
                                            ShowUIType::AddFirst, false);
}

// It trembles, breaks, and the thing is free. If the area is left before that, it is whole again.
void Break(DrawnObject& glassCase) {
    const std::string name = Controller::GetLoot(glassCase);
    // The flag marks a case that is breaking already; a second tap would otherwise start the
    // timers again and free the thing twice.
    if (!MatchObjectDefinition::ContainsKey(name) || glassCase.spawnReplaceEffect) return;
    glassCase.spawnReplaceEffect = true;
    Effects::Play(ParticleSystemConfig::OpenChestPaticle, glassCase.Position2D());
    Tween::PunchPosition(glassCase.LocalPositionAnimTarget(), "Break", 1, {0.25f, 0.1f});
    // After one second the case's own picture and the glass vanish, and the thing inside is seen
    // alone for the remaining 0.75 seconds.
    Tweens::After(glassCase, 1, [&glassCase] {
        AudioManager::Play(AudioPlayID::ChestOpen, glassCase.Position2D());
        Effects::Play(ParticleSystemConfig::DupeAppear, glassCase.Position2D(), 1.5f);
        glassCase.GetPicture()->SetEnabled(false);
        for (Object* child : glassCase.GetObject().Children())
            if (child->Name() == "BalloonCase_Glass") child->SetActive(false);
    });
    Tweens::After(glassCase, 1.75f, [&glassCase, name] {
        glassCase.spawnReplaceEffect = false;
        // Read before the case is destroyed, as the effect and the freed thing start from there.
        // The name was copied into the callback for the same reason.
        const WorldPoint at = glassCase.Position2D();
        glassCase.DestroyDrawnObject(DeathReasonID::Replaced);
        Effects::Play("MergeRays", at + Vec2{0, 0.5f});
        if (const Ref<DrawnObject> freed = DrawnObject::CreateAtPointAndSwoopToFreeCell(name, at))
            Flasher::FlashWhite(freed->GetObject());
    });
}
} // namespace

Ref<DrawnObject> Controller::CreateCase(const DrawnObject& original) {
    const MatchObjectDefinition& kind = *original.OriginalDefinition();
    // On a board too full for the thing no case is made, and the caller gets an empty Ref.
    if (Board::Current()->BoardTooFullFor(&kind)) return {};
    Ref<DrawnObject> glassCase = LootBundle::CreateAndSwoopAndSetCustomLootBundle(
        "BalloonCase", original.DrawnObjectPosition2D(), kind.PrefabName);
    const int gems = kind.GetDupeCostGems();
    // A price of 299 is tracked as low, 300 as high.
    QZAnalyticsHelper::AdjustEventTrack(gems < 300 ? "ia_jar_appear_low" : "ia_jar_appear_high",
                                        {{"label", std::to_string(gems)}, {"item", kind.PrefabName}});
    Effects::Play(ParticleSystemConfig::DupeAppear, glassCase->Position2D(), 1, &glassCase->Root());
    return glassCase;
}
// Gives a copy of the first name in the bundle, so it outlasts the case. An empty bundle is logged
// and gives an empty string.
std::string Controller::GetLoot(const DrawnObject& glassCase) {
    const Ref<LootBundle> loot = glassCase.Part<LootBundle>();
    if (loot && loot->HasLoot()) return loot->PrefabLoot.front();
    Log::Error("Tried to obtain prefab from loot bundle but it was empty.name:" + glassCase.GetPrefabName());
    return {};
}

void UIPanel_Bag::InitPanel() {
    Rect room = AddMessage({.title = Say("window.clone.offer.title"),
                            .text = Say("window.clone.offer.message"),
                            .look = Look::Grape,
                            .picture = data.prefabName,
                            .more = 48});
    label_Dis = Container().Add<Label>("label_Dis", room, "", Skin::Dark(Skin::Heading));
    btn_Buy = AddAnswer("btn_Buy", PrefabItem("Gems", data.gems));
    btn_Buy->onClick = [this] { Buy(); };
    // Comes last, as it writes to the label and the button made above.
    ShowWhetherBought();
}
void UIPanel_Bag::ShowWhetherBought() {
    // whereItIs is unset until the purchase, then holds the key of the text that says where the
    // thing went. Hiding the button keeps it from being bought twice.
    btn_Buy->Show(!whereItIs);
    const MatchObjectDefinition* kind = MatchObjectDefinition::GetDefinition(data.prefabName);
    label_Dis->caption.text = whereItIs ? Say(whereItIs) : kind ? kind->Name() : "";
}
void UIPanel_Bag::Buy() {
    // The case may have gone while the panel was open; that is tested before Charge, so no gems
    // are taken for it. If the charge fails, everything stays as it was.
    if (!data.glassCase || !PrefabItem("Gems", data.gems).Charge(EnumEconSpendType::BUY_DUPE)) return;
    const WorldPoint at = data.glassCase->Position2D();
    data.glassCase->DestroyDrawnObject(DeathReasonID::None);
    Rewards::Send({{data.prefabName, 1}}, EnumEconEarnType::REWARDED, at, Rewards::CurrentArea());
    // Comes after charge, removal and reward, so that they are committed together.
    Commit();
    whereItIs = "screen.balloon";
    ShowWhetherBought();
}

void Controller::Install() {
    // The names have to match those in the definitions: Component_OnTapBehavior::Tapped runs a
    // kind's Event_CustomTapFunction through TapCalls.
    TapCalls::Add("CustomCall_ProgressionDupeDialogOpen", Offer);
    TapCalls::Add("CustomCall_ProgressionDupePurchasedTap", Break);
    CustomCalls::Add("Created_ProgressionDupe_Case", HangInTheWind);
    CustomCalls::Add("Created_ProgressionDupe_Case_Purchased", FillCase);
    DrawnObject::OnMerged->Connect(LookAtMerge);
    BuildObject::OnBuilt->Connect(LookAtHouse);
    DevTools::AddCommand("case", "one more of a thing in a glass case: 24,6", [](const std::string& cell) {
        const auto comma = cell.find(',');
        // For "24,6" the first atoi stops at the comma and gives 24, the second starts behind it
        // and gives 6. Without a comma there is no cell, and the command throws.
        const Ref<Cell> under = comma == std::string::npos
                                    ? nullptr
                                    : Board::Current()->GetCell(std::atoi(cell.c_str()), std::atoi(&cell[comma + 1]));
        if (!under || !under->Occupant()) throw std::runtime_error("nothing stands there");
        CreateCase(*under->Occupant());
    });
}
