/*
 * Opens locked cells when the right thing is laid on them, and with some of them a fog as well.
 * ShowKeyholes gives each locked cell outside the fog an object that draws the key's dark outline
 * and a floating sign. Placed compares a thing that was put down with the cell's key and unlocks
 * it. The two don't call each other: the object sees in Update that its cell is no longer locked,
 * and removes itself.
 */
#include "fog/CloudDungeon.h"
#include "board/InputManager.h"
#include "board/MasterObjectMover.h"
#include "bubbles/ActionPopup.h"
#include "definitions/MatchObjectDefinition.h"
#include "fog/Component_FogArea.h"
#include "motion/Effects.h"
#include "motion/ParticleManager.h"
#include "motion/Tween.h"
#include "objects/TapCalls.h"
#include "objects/ThingMark.h"

namespace {
std::string NameOf(const Cell& keyhole) {
    return "Keyhole " + keyhole.UniqueCellID();
}
} // namespace

void CloudDungeon::Install() {
    DrawnObject::OnPlaced->Connect(Placed);
    // Cleared fog may bare more locked cells. Those that have their object already are passed over
    // by name in Show.
    FogMap::OnCleared->Connect([](FogGroupID) { ShowKeyholes(); });
    TapCalls::Add("CustomCall_KeyTapped_CloudDungeon", TellNearest);
}
// A key that lies about tells where it would fit.
void CloudDungeon::TellNearest(const DrawnObject& key) {
    Ref<Component_KeyObject> nearest;
    float least = std::numeric_limits<float>::max();
    for (const Ref<Cell>& cell : Board::Current()->AllCells()) {
        // ShowKeyholes makes no object for a cell under fog, so such a lock isn't given away here.
        const Ref<Object> keyhole = cell->IsLocked() ? Board::Current()->GetObject().Find(NameOf(*cell)) : nullptr;
        const float away = (cell->Center() - key.Position2D()).Length();
        if (!keyhole || away >= least) continue;
        least = away;
        nearest = keyhole->Get<Component_KeyObject>();
    }
    if (nearest) nearest->Tell();
}
void CloudDungeon::ShowKeyholes() {
    for (const Ref<Cell>& cell : Board::Current()->AllCells())
        if (cell->IsLocked() && !cell->Fogged()) Component_KeyObject::Show(*cell);
}
bool CloudDungeon::IsThereAnyCellWithFogAndDead() {
    return std::ranges::any_of(Board::Current()->AllCells(),
                               [](const Ref<Cell>& cell) { return cell->Dead() && cell->Fogged(); });
}
// It stays where it is.
void CloudDungeon::Placed(DrawnObject& thing) {
    // Only the anchor cell counts: a large thing that merely covers the keyhole with another of
    // its cells doesn't open it.
    const Ref<Cell> cell = thing.GetMetaCell().Anchor();
    if (!cell || !cell->IsLocked() || cell->keyhole->key != thing.GetPrefabName()) return;
    // The keyhole is read again below for the fog that it opens, so Unlock must leave it in place.
    cell->Unlock();
    Effects::Play("ParticleRoot_KeyholeUnlock_CloudDungeon", thing.Position2D());
    const Ref<Component_FogArea> area = Component_FogArea::Of(cell->keyhole->opens);
    if (!area || !area->IsKeyed()) return;
    Effects::Play("ParticleRoot_ChestUnlock", area->Position2D());
    // Unfog and not ToClearFog, which would charge for the land at home. The key is the price.
    area->Unfog();
}

void Component_KeyObject::Show(Cell& keyhole) {
    Object& board = Board::Current()->GetObject();
    const std::string name = NameOf(keyhole);
    if (board.Find(name)) return;
    Scene::Instance().Instantiate([&]() -> Object& {
        Object& object = board.AddChild(name);
        object.Add<Component_KeyObject>(keyhole);
        return object;
    });
}
void Component_KeyObject::Awake() {
    constexpr float over = 0.4f;
    const std::string& key = keyhole->keyhole->key;
    const MatchObjectDefinition* kind = MatchObjectDefinition::GetDefinition(key);
    // The size comes from the key's definition, so that the outline covers all the tiles the thing
    // would take. An unknown key counts as one tile, and if the place isn't valid the outline lies
    // on the cell itself.
    const MetaCell place(keyhole->XIndex(), keyhole->YIndex(), kind ? kind->WidthInTiles : 1,
                         kind ? kind->HeightInTiles : 1);
    outline = DrawnObject::CreateIcon_ForInWorld(key, place ? place.Center() : keyhole->Center());
    if (const Ref<Picture> picture = outline->GetPicture()) {
        picture->tint.colour = {0, 0, 0};
        picture->tint.amount = 1;
    }
    outline->GetObject().SetAlpha(0.5f);
    marker = DrawnObject::CreateIcon_ForInWorld("Key_Cloud_Dungeon",
                                                outline->Position2D() + Vec2{0, ThingMark::Above(*outline) + over});
    Tween::MoveBy(marker->LocalPositionAnimTarget(), "float", 1, {0, 0.12f}, Tween::Loop::PingPong, Tween::InOutQuad);
    // The signal tells of any cell, so each keyhole picks out its own.
    Board::OnKeyPending->Connect(*this, [this](Cell& cell, bool isThere) {
        if (keyhole == &cell) isPending = isThere;
    });
    MasterObjectMover::OnLandReleased->Connect(*this, [this](bool isTap) {
        // The sign floats above the keyhole and may cover another cell, so a tap on its picture
        // counts as well as one on the cell. A drag that ends here doesn't.
        const Ref<Picture> sign = marker ? marker->GetPicture() : nullptr;
        const bool isOnSign = sign && sign->Touched(InputManager::MouseFingerPositionWorldSpace());
        if (isTap && (isOnSign || InputManager::CellUnderCursor() == keyhole)) Tell();
    });
}
void Component_KeyObject::Spark(const char* with) {
    // Compares pointers, not text. Update passes the same literals each time, so particles that
    // are already running aren't started again.
    if (!marker || with == sparks) return;
    if (sparks) ParticleManager::RemoveLoopedParticlesFrom(sparks, *marker);
    sparks = with;
    if (with) ParticleManager::AddLoopedParticlesTo(with, *marker);
}
void Component_KeyObject::Update() {
    if (!keyhole || !keyhole->IsLocked()) return Scene::Instance().Destroy(GetObject());
    if (const Ref<Picture> picture = marker ? marker->GetPicture() : nullptr)
        picture->tint.grey = keyhole->LooksGrey() || keyhole->Dead() ? 1 : 0;
    // Pending comes first, so it sparks even on dead land. Otherwise dead land has no sparks.
    Spark(isPending ? "ParticleRoot_KeyholePendingMatch" : keyhole->Dead() ? nullptr : "ParticleRoot_KeyIndicator");
}
void Component_KeyObject::OnDestroy() {
    // Update ends only the keyhole's own object, so its two pictures are taken away here.
    for (const Ref<DrawnObject>& shown : {outline, marker})
        if (shown) shown->DestroyDrawnObject_Immediate();
}
void Component_KeyObject::Tell() const {
    const MatchObjectDefinition* kind = MatchObjectDefinition::GetDefinition(keyhole->keyhole->key);
    if (kind)
        ActionPopup::Ask(*marker, "WorldUI_KeyObject_Popup", {.title = kind->Name(), .pictures = {kind->PrefabName}});
}
