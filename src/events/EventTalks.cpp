/*
 * Moves the people of a neighbour's event to their places and opens their talk, once for each
 * dialog in the saved record. Entering the area and clearing fog both lead to Play with a key; it
 * finds the step for that key, lets Arrange place the roles and TalkSoon open the dialog after a
 * pause. When there is nothing new to tell, the roles are arranged as in the last talk that was
 * heard.
 */
#include "events/EventTalks.h"
#include "board/Board.h"
#include "board/DrawnObject.h"
#include "definitions/MatchObjectDefinition.h"
#include "engine/Moments.h"
#include "engine/RunSettings.h"
#include "engine/Sequence.h"
#include "events/QZEventManager.h"
#include "fog/Component_FogArea.h"
#include "persistence/Commit.h"
#include "quests/UIPanel_DialogAbout.h"

namespace {
using Step = QZEventDefinition::DialogStep;

// Uses the first one already on the board and creates one only if there is none, so repeated calls
// don't fill the island with copies. An unknown name gives an empty Ref, which callers must check.
Ref<DrawnObject> GetRole(const std::string& name) {
    if (!MatchObjectDefinition::ContainsKey(name)) return {};
    const std::vector<Ref<DrawnObject>>& here = DrawnObject::GetDefObject(name);
    if (!here.empty()) return here.front();
    Ref<DrawnObject> role = DrawnObject::Create(name);
    role->createdDuringFreshMapLoad = true; // he came by himself
    return role;
}
// Whoever stands there makes room.
void SetRolePosition(DrawnObject& role, IntVector2 cell, bool atOnce) {
    const Board& board = *Board::Current();
    const MatchObjectDefinition& kind = *role.Definition();
    const WorldPoint at = Board::MapGridToWorld({float(cell.x), float(cell.y)});
    if (!role.RequiresCellPlacement()) return role.SetRootPosition(at);
    MetaCell place = board.GetMetaCell_CenteredOn(at, kind.WidthInTiles, kind.HeightInTiles);
    // If a nail is among those in the way, nobody is pushed; the role goes to an empty place
    // nearby instead.
    if (std::ranges::any_of(place.GetOccupants(), [](const Ref<DrawnObject>& other) { return other->IsNail(); }))
        place = board.GetEmptyMetaCellNear(place, kind.WidthInTiles, kind.HeightInTiles);
    if (!place || place == role.GetMetaCell()) return;
    // The new place may overlap the cells the role stands on now, so it mustn't push itself away.
    for (const Ref<DrawnObject>& other : place.GetOccupants())
        if (other && !(other == &role)) other->ForcePushHomelessObjectToNewLocationOrOrb(place, &role);
    role.OccupyMetaCell(place);
    if (atOnce)
        role.SetRootPosition(place.Center());
    else
        role.TrySwitchToSwooping();
}

// None leaves a role that has a cell where it is, Glide lets it swoop to its new place, and AtOnce
// puts it there directly.
enum class Move : std::uint8_t { None, Glide, AtOnce };
// How large they are, and where they look, isn't saved with them.
void Arrange(const QZEventDefinition& event, const Step& step, Move move) {
    // Roles, places and scales belong together by index. Roles without a place in this step are
    // left alone.
    for (std::size_t i = 0; i < std::min(event.roles.size(), step.places.size()); ++i) {
        const Ref<DrawnObject> role = GetRole(event.roles[i]);
        if (!role) continue;
        // Even with None, a role without a cell, such as one just created, has to be put
        // somewhere, and then at once.
        if (move != Move::None || !role->GetMetaCell()) SetRolePosition(*role, step.places[i], move != Move::Glide);
        if (i < step.scales.size()) role->Root().SetScale(step.scales[i]);
        role->UpdateZ(true);
    }
}

// First the player sees who stands there, and where. If he leaves meanwhile, he hears it when he is back.
void TalkSoon(const QZEventDefinition& event, int dialog, Move move) {
    constexpr float seconds = 1.1f, curtain = 1; // which still hides an island that he has just come to
    // The dialog is recorded only when it opens, not when it is planned. The wait is 1.1 seconds
    // after a glide and 2.1 after an arrival. The event is held by reference, so the definition
    // must outlive the wait.
    Tweens::After(*Board::Current(), seconds + (move == Move::AtOnce ? curtain : 0), [&event, dialog] {
        UIPanel_DialogAbout::AddDialog(std::to_string(dialog));
        QZEventManager::GetEventSaveData(event).AddDialog(dialog);
        AutoCommit::Soon();
    });
}
void Play(const std::string& key, Move move) {
    const QZEventDefinition* event = QZEventManager::Here();
    if (!event || !event->npcEvent || !RunSettings::Instance().stories) return;
    SaveData_Event& record = QZEventManager::GetEventSaveData(*event);
    const auto step = std::ranges::find(event->steps, key, &Step::to);
    // A step without a dialog, or one whose dialog was heard, falls through to the arrangement of
    // the last talk.
    if (step != event->steps.end() && step->dialogId > 0 && !record.HasDialog(step->dialogId)) {
        Arrange(*event, *step, move);
        TalkSoon(*event, step->dialogId, move);
    } else if (!record.dialogs.empty()) {
        const auto last = std::ranges::find(event->steps, record.dialogs.back(), &Step::dialogId);
        if (last != event->steps.end()) Arrange(*event, *last, Move::None);
    }
}
// Keys for opened land are this prefix and the name of the fog group. Arrive cuts the prefix off
// again to ask whether that fog is still there.
constexpr std::string_view FogGone = "fogid,";
void Arrive() {
    Play("enter", Move::AtOnce);
    const QZEventDefinition* event = QZEventManager::Here();
    if (!event || !event->npcEvent) return;
    // The fog went while he was leaving.
    for (const Step& step : event->steps)
        if (step.to.starts_with(FogGone) && !QZEventManager::GetEventSaveData(*event).HasDialog(step.dialogId) &&
            !Board::Current()->Fog().Has(ToFogGroupID(step.to.substr(FogGone.size()))))
            Play(step.to, Move::AtOnce);
}
} // namespace

void InstallEventTalks() {
    Moments::Enter("area entry", "live events", Arrive);
    Component_FogArea::OnDestroyFog->Connect(
        [](FogGroupID group) { Play(std::string(FogGone) + NameOf(group), Move::Glide); });
}
