/*
 * Shows a bubble with food beside an animal, and plays the feeding. Update compares whether it
 * should be seen with isThere and swings it in or shrinks it on a change. ShowFeeding sets
 * hasFeed, which keeps the bubble up with a tick while food flies from the basket to the animal.
 * When that time is over hearts fly back, and Leave shrinks the mark and destroys its object.
 */
#include "zoo/Component_ShowZooAnimalNeed.h"
#include "board/Board.h"
#include "engine/Sequence.h"
#include "engine/widgets/Brush.h"
#include "foundation/Geometry.h"
#include "motion/EffectManager.h"
#include "motion/Effects.h"
#include "motion/FlyTargets.h"
#include "motion/Tween.h"
#include "ui/GuiManager.h"
#include "ui/Skin.h"
#include "zoo/UISubPanel_ZooPackContainer.h"
#include "zoo/ZooAnimalObject.h"

namespace {
constexpr const char *Food = "icon_Food", *FoodButton = "btn_Zoo_Food", *ThanksButton = "btn_Zoo_Chest";
constexpr float ShrinkSeconds = 0.2f;

// Beside the head: above it stands the face of whoever is behind. Where another animal looks out from there it sits on
// the back, so that each of many can be seen, and what it wants.
Rect RoomFor(const DrawnObject& animal) {
    // Looks half a tile along both axes from the animal. Only another zoo animal in that cell
    // moves the bubble from {48, 0} to {56, -66}; other occupants don't matter.
    const Ref<Cell> beside = Board::Current()->GetCell(animal.Position2D() + Vec2{Board::TileW, Board::TileH} * 0.5f);
    const Ref<DrawnObject> other = beside ? beside->Occupant() : nullptr;
    return Rect(other && other->Part<ZooAnimalObject>() ? Vec2{56, -66} : Vec2{48, 0}, {66, 64});
}
} // namespace

void Component_ShowZooAnimalNeed::Update() {
    // Once it leaves, Update must not swing it in again while it shrinks.
    if (isLeaving) return;
    const bool isSeen =
        hasFeed || (animal && animal->IsRightMetaCell() && !UISubPanel_ZooPackContainer::IsUIZooPackShow());
    // The area is left alone while hidden, so the bubble shrinks where it last stood.
    if (isSeen && animal) area = RoomFor(*animal); // somebody may have come to stand there
    if (isSeen == isThere) return;
    isThere = isSeen;
    if (!isSeen) return Shrink();
    Swing(1, 0.25f);
}
void Component_ShowZooAnimalNeed::Shrink() {
    Tween::ScaleTo(GetObject(), "ShowLootScale", ShrinkSeconds, {});
    Tweens::After(*this, ShrinkSeconds, [this] {
        // It may have come back within these 0.2 seconds; emptying the area then would hide a
        // bubble that should be seen, as Paint draws nothing for an empty one.
        if (!isThere) area = Rect();
    });
}
void Component_ShowZooAnimalNeed::Leave() {
    isLeaving = true;
    Shrink();
    Tweens::After(*this, ShrinkSeconds, [this] { Scene::Instance().Destroy(GetObject()); });
}
void Component_ShowZooAnimalNeed::Paint(const Brush& brush) const {
    if (area == Rect()) return;
    brush.Box(Skin::Style(Look::Bubble), area);
    brush.Picture(Food, area.centre + Vec2{0, 2}, 53);
    if (hasFeed) brush.Picture("icon_Tick", area.centre + Vec2{24, -20}, 40);
}

void Component_ShowZooAnimalNeed::ShowFeeding() {
    constexpr float seconds = 0.7f;
    hasFeed = true;
    if (const Ref<Widget> basket = FlyTargets::Find(FoodButton)) {
        Tween::PunchScale(basket->GetObject(), "Punch_zoo_food ", 1.5f, {0.35f, 0.35f});
        const WorldPoint from = GuiManager::GetWorldPositionOfGUI(basket->GetObject());
        // The middle point of the curve lies 60% along the way and 1.5 higher: from {0, 0} to {10,
        // 0} it is {6, 1.5}.
        const Vec2 to = animal->Position2D(), over = from + (to - from) * 0.6f + Vec2{0, 1.5f};
        // The food hangs beside the animal's root, not under it, and destroys itself at the end of
        // its flight.
        Object& food = animal->Root().Parent()->AddChild("UI_ZooBasketItem");
        Picture& picture = food.Add<Picture>();
        picture.name = Food;
        picture.size = 1.4f;
        picture.layer = SortingLayer::Effects;
        Tweens::New(food)
            .Append(food, seconds,
                    [=](Object& object, float t) {
                        object.SetWorldPosition(EMath::Bezier_2(Vec3(from), Vec3(over), Vec3(to), t));
                        object.SetScale(1 - 0.5f * t);
                    })
            .OnEnd([&food] { Scene::Instance().Destroy(food); });
    }
    // They are counted already, and seen as they arrive.
    Tweens::After(*this, seconds, [this, hold = FlyTargets::Hold(ThanksButton)] {
        // The animal may have gone during the flight; then there are no thanks, but the mark still
        // leaves.
        if (animal) {
            const WorldPoint at = animal->Position2D() + Vec2{0, 0.6f};
            Effects::Play(ParticleSystemConfig::KissAnimalZoo, at, 1, &animal->Root());
            EffectManager::Fly(
                {.icon = "fx_Heart", .to = ThanksButton, .count = 2, .from = at, .way = EffectManager::Way::Gather});
        }
        Leave();
    });
}
