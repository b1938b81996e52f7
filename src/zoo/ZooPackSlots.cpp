#include "zoo/ZooPackSlots.h"
#include "board/Board.h"
#include "board/DrawnObject.h"
#include "board/InputManager.h"
#include "board/MasterObjectMover.h"
#include "definitions/MatchObjectDefinition.h"
#include "foundation/Game.h"
#include "foundation/Terms.h"
#include "ui/Toast.h"
#include "zoo/ZooAnimalObject.h"

namespace {
// A bed that is free shows the pale outline of an animal. It has another name, as nothing can be done with it.
void ShowPicture(Widget& bed, Thing& picture, const std::string& animal) {
    constexpr float pale = 0.4f;
    const bool isFree = animal.empty();
    bed.GetObject().SetName(isFree ? "free" : "item");
    picture.Set(isFree ? "icon_Zoo" : animal);
    picture.tint = {.look = isFree ? Tint::Look::Outline : Tint::Look::Plain};
    picture.GetObject().SetAlpha(isFree ? pale : 1);
}
} // namespace

// ---- A family

void UI_ZooPack::Awake() {
    Button::Awake();
    drawnObjectIcon = Add<Thing>("drawnObjectIcon", Area().Inside(8));
    tipCircle = Add<Tag>("tipCircle", Rect(Area().AtRight(70).AtTop(Tag::Height)).Moved(4, 2));
}
void UI_ZooPack::RefreshInfo(const MatchObjectDefinition& eldest, int count, bool isChosen) {
    constexpr Look looks[] = {Look::Leaf, Look::Leaf, Look::Sky, Look::Grape};
    style = &Skin::Style(isChosen ? Look::CardGold : Look::Card);
    ShowPicture(*this, *drawnObjectIcon, eldest.PrefabName);
    tipCircle->Show(true);
    tipCircle->Set(std::to_string(count), looks[std::size_t(ZooSystem::GetRarilityByAnimal(eldest))]);
}
void UI_ZooPack::ShowFree() {
    style = &Skin::Style(Look::Inset);
    ShowPicture(*this, *drawnObjectIcon, "");
    tipCircle->Show(false);
    onClick = {};
}

// ---- An animal

void UI_ZooPackItem::Awake() {
    Rect room = Area().Inside(8);
    room.CutBottom(4);
    lbl_LevelTip = Add<Label>("lbl_LevelTip", room.CutBottom(30), "", Skin::Dark(Skin::Note));
    drawnObjectIcon = Add<Thing>("drawnObjectIcon", room);
}
void UI_ZooPackItem::RefreshInfo(const MatchObjectDefinition* animal) {
    name = animal ? animal->PrefabName : "";
    style = &Skin::Style(animal ? Look::Card : Look::Inset);
    ShowPicture(*this, *drawnObjectIcon, name);
    lbl_LevelTip->SetText(animal ? Say("Script/ObjectLevelLabel_WithNumber_Short", animal->ItemLevel) : "");
}

// It leaves the pack in the same moment: whatever happens to the finger or the game, there is one of it.
void UI_ZooPackItem::Drag(Vec2) {
    MasterObjectMover& hand = MasterObjectMover::Instance();
    const std::string animal = name;
    const MatchObjectDefinition* kind = MatchObjectDefinition::GetDefinition(animal);
    if (!Board::Current() || !hand.IsFree() || !kind || ZooSystem::GetAnimalCount(*kind) < 1) return;
    Touches::Instance().GiveToWorld(*this); // before the drawer changes, and this is gone
    ZooSystem::RemoveAnimalFromPack(animal);
    DrawnObject& thing = *DrawnObject::Create(animal);
    thing.createdDuringFreshMapLoad = true; // the player had it before
    thing.SetRootPosition(InputManager::MouseFingerPositionWorldSpace());
    thing.MainInitialization();
    hand.TakeUp(thing);
}

namespace {
// One that was drawn out, and can't stand where it was let go.
void TakeBack(DrawnObject& animal) {
    if (!Game::InAnZooArea() || !animal.InTappableState() || animal.GetMetaCell() ||
        !ZooAnimalObject::IsOf(*animal.Definition()))
        return;
    const MetaCell& place = animal.TargetMetaCell();
    const bool hasRoom = animal.EnoughMatchPartners() || !Board::Current()->BoardTooFullFor(animal.Definition());
    const bool fits = place && (place.CanBeOccupiedBy(animal) || place.CanBeOverlapOccupiedBy(animal) ||
                                place.OccupantsCanBePushedOutAndOccupiedBy(animal));
    if (hasRoom && fits) return;
    if (!hasRoom) Toast::TellNoRoom();
    if (ZooSystem::AddAnimalToPack(animal.GetPrefabName())) animal.DestroyDrawnObject(DeathReasonID::ZooPack);
}
} // namespace

void UI_ZooPackItem::Install() {
    MasterObjectMover::OnDragEnded->Connect(TakeBack);
}
