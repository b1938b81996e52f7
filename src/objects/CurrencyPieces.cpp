/*
 * Turns a tap on a piece of currency into a grant. Install enters one call for each row of the
 * table; Tap then refuses the piece with a hint to merge it, asks through OnAsk, or goes straight
 * to Take. Take sets the thing to dying first and grants only if that worked, so a second yes for
 * a thing that is already going pays nothing.
 */
#include "objects/CurrencyPieces.h"
#include "board/DrawnObject.h"
#include "definitions/EconTypes.h"
#include "definitions/MatchObjectDefinition.h"
#include "definitions/Rewards.h"
#include "engine/Sequence.h"
#include "foundation/Terms.h"
#include "motion/Effects.h"
#include "objects/TapCalls.h"
#include "ui/AudioManager.h"
#include "ui/Icons.h"
#include "ui/Toast.h"
#include "ui/VibrateSystem.h"

namespace {
struct Piece {
    const char* call;
    const char* currency;
    bool isSaved = false;   // the player may wish to be asked before it goes
    bool startsBig = false; // the first of the chain is only there to be merged
    int atLeast = 1;
};
// The lambdas in Install and Tap keep references into this table, which works because it has
// static storage and outlives them.
constexpr Piece pieces[] = {
    {"CustomCall_CoinsTapped", "coins", true, true},
    {"CustomCall_CrystalsTapped", "gems", true, true},
    {"CustomCall_ManaTapped", "magicwand", true},
    {"CustomCall_EnergyItemTapped", "energy"},
    {"CustomCall_AddEventPhysical", "npceventenergy", false, false, 5},
};

// Off the board at once, so that no second tap finds it; whatever it gives has to come in the same breath.
bool TakeAway(DrawnObject& thing) {
    if (!thing.TrySetToSetToDying(DeathReasonID::ReachedTarget, 0.2f)) return false;
    AudioManager::Play(AudioPlayID::Collect, thing.Position2D());
    Tweens::New().Wait(0.5f).Call([] { AudioManager::Play(AudioPlayID::FlyProp); });
    Effects::Play(ParticleSystemConfig::CurrencyTounched, thing.Position2D());
    return true;
}

bool MustBeMerged(const DrawnObject& thing) {
    const MatchObjectDefinition& kind = *thing.OriginalDefinition();
    if (kind.ChainPosition != 1 || !kind.Matchable()) return false;
    const auto picture = [](const std::string& name) { return "<sprite name=" + name + ">"; };
    // The hint needs exactly one output to name; otherwise the tap is still refused, but without a
    // word.
    if (const auto outputs = kind.GetMatchOutputList(); outputs.size() == 1)
        Toast::ShowScreenFlyTip(Say("message.error.zeroCurrency", picture(kind.PrefabName), picture(outputs.front())),
                                InfoTextColorID::White);
    return true;
}

void Take(const Piece& piece, int amount, DrawnObject& thing) {
    const WorldPoint at = thing.DrawnObjectPosition2D();
    if (!TakeAway(thing)) return;
    if (piece.isSaved) VibrateSystem::Haptic(HapticType::Selection);
    Rewards::Grant({{piece.currency, amount}}, EnumEconEarnType::COLLECT, at);
}
void Tap(const Piece& piece, DrawnObject& thing) {
    if (piece.startsBig && MustBeMerged(thing)) return;
    // A Strength of 0 gives 1; for npceventenergy 3 is raised to 5, while 8 stays 8.
    const int amount = std::max(piece.atLeast, int(thing.Strength()));
    if (!piece.isSaved || !*DrawnObject::IsTapConfirm) return Take(piece, amount, thing);
    // The amount is fixed when the question is put. The answer may come after the thing is gone,
    // so the Ref is tested again before Take.
    CurrencyPieces::OnAsk->Raise(thing, {UIHelper::GetPrefabNameByString(piece.currency), amount},
                                 [&piece, amount, thing = Ref<DrawnObject>(thing)] {
                                     if (thing) Take(piece, amount, *thing);
                                 });
}
} // namespace

void CurrencyPieces::Install() {
    for (const Piece& piece : pieces) TapCalls::Add(piece.call, [&piece](DrawnObject& thing) { Tap(piece, thing); });
}
