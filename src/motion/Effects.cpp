/*
 * Draws short showers of little pictures, their looks taken from one table by name. Play gives a
 * new object this component and a timer that destroys the object again. Nothing is stored per
 * piece: Draw takes the effect's age, works out how far along a piece is, and PieceAt turns that
 * into place, size and angle. So begin and the later time must come from the same clock, and the
 * random turn must stay as it was drawn at the start.
 */
#include "motion/Effects.h"
#include "engine/Canvas.h"
#include "engine/Random.h"
#include "engine/Screen.h"
#include "engine/Sequence.h"
#include "engine/Time.h"
#include <numbers>

namespace {
using enum Effects::Way;
using Config = ParticleSystemConfig;
constexpr float Turn = 2 * std::numbers::pi_v<float>;

// The first row is also what Find gives for an unlisted name, so a new row can't simply go on top.
// Values left out at the end of a row get the defaults of Look. Draw divides by seconds, which
// therefore can't be 0.
constexpr Effects::Look looks[] = {
    // name, picture, count, seconds, reach, size, rise, stagger, behind, way, colours, spin
    {Config::DrawnObjectCreatePos, "fx_Spark", 7, 0.5f, 1.5f, 0.45f},
    {Config::MatchEffect, "fx_Glow", 1, 0.35f, 0, 3.4f, 0, 0, true},
    {Config::MatchMagicBuffBlue2, "fx_Spark", 9, 0.5f, 1.9f, 0.5f, 0.3f},
    {"MergeRays", "fx_Rays", 1, 0.5f, 0, 4.6f, 0, 0, true}, // behind what comes out of a merge
    {"GrandRays", "fx_Rays", 1, 2.4f, 0, 8, 0, 0, true},
    {Config::CurrencyTounched, "fx_Glow", 1, 0.4f, 0, 3, 0, 0, true},
    {Config::DupeWaitTo, "fx_Star", 6, 0.6f, 1.2f, 0.6f, 0.3f},
    {Config::DupeAppear, "fx_Star", 8, 0.7f, 1.6f, 0.7f, -0.4f},
    {Config::ObstacleClearEmpty, "fx_Star", 12, 0.8f, 2, 0.8f, -0.6f},
    {Config::DropStarBurst2D, "fx_Star", 5, 0.5f, 0.9f, 0.5f, -0.3f},
    {Config::OpenChestPaticle, "fx_Spark", 12, 0.8f, 1.9f, 0.6f, 0.8f, 0.2f},
    {Config::CastleBuildStars, "fx_Star", 26, 1.4f, 4.2f, 0.95f, 0.4f, 0.4f},
    {Config::MineBuildRelease, "fx_Star", 8, 0.7f, 1.8f, 0.6f, 0.3f},
    {Config::MergeFiveOrOver, "fx_Confetti", 34, 1.4f, 3.6f, 0.62f, -1.4f, 0.1f, false, Burst, 1, 400},
    {Config::FogClearParticlePrefabName, "fx_Confetti", 30, 1.4f, 3.4f, 0.6f, -1.5f, 0.2f, false, Burst, 1, 500},
    {"ParticleRoot_PremiumFogCleared", "fx_Star", 16, 1.2f, 3, 0.8f, -1.2f, 0.2f},
    {"ParticleRoot_FogCleared_CloudDungeon", "fx_Spark", 14, 1, 2.6f, 0.7f, 0.4f, 0.2f},
    {"ParticleRoot_KeyholeUnlock_CloudDungeon", "fx_Star", 9, 0.8f, 1.7f, 0.6f, -0.6f},
    {"FireworksFX", "fx_Spark", 30, 1.5f, 3.2f, 0.55f, -1.3f, 0.1f, false, Burst, 1},
    {Config::BalloonCollectFx, "fx_Spark", 14, 0.9f, 2.2f, 0.5f, -0.7f},
    {Config::PlantLeaves, "fx_Herb", 9, 0.8f, 1.6f, 0.85f, -0.5f, 0.1f, false, Burst, 0, 200},
    {Config::DropStarBurst2D_Event, "fx_Leaf", 7, 0.7f, 1.1f, 0.5f, -0.5f, 0, false, Burst, 0, 200},
    {Config::DropTrail_Event, "fx_Leaf", 6, 0.5f, 0.5f, 0.5f, -0.5f, 0.3f, false, Burst, 0, 150},
    {"ParticleRoot_TileRestored", "fx_Spark", 5, 0.5f, 0.9f, 0.5f, 0.3f, 0.2f}, // land comes alive
    {Config::UnMatchParticle, "fx_Spark", 3, 0.7f, 0.55f, 0.6f, 0, 0.35f},
    {"Trail", "fx_Spark", 6, 0.45f, 0.3f, 0.5f, -0.3f, 0.3f},
    {Config::WorkerAppear, "fx_Dust", 6, 0.5f, 0.8f, 0.8f, 0.4f},
    {Config::WorkerDisappear, "fx_Dust", 6, 0.5f, 0.8f, 0.8f, 0.6f},
    {Config::WorkerDoingRelease, "fx_Dust", 7, 0.6f, 1, 0.9f, 0.3f},
    {Config::MineCollectRelease, "fx_Dust", 9, 0.8f, 1.5f, 1.1f, 0.4f},
    {Config::HealStream2, "fx_Spark", 9, 1.2f, 0.7f, 0.4f, 1.8f, 0.6f, false, Rise},
    {Config::KissAnimalZoo, "fx_Heart", 5, 1.3f, 0.6f, 0.6f, 1.6f, 0.5f, false, Rise},
    // Those that go on.
    {Config::CastleCanCollect, "fx_Spark", 5, 1.8f, 0.9f, 0.4f, 1.2f, 0, false, Rise},
    {Config::CloudSmoke, "fx_Smoke", 4, 2.6f, 0.6f, 1.1f, 1.2f, 0, false, Rise},
    {Config::IsolatedEffect, "fx_Haze", 3, 5, 0.5f, 1.5f, 0.9f, 0, false, Rise},
    {Config::LevelIsDying, "fx_Smoke", 9, 5, 5, 1.6f, 2.2f, 0, false, Rise},
    {"ParticleRoot_TileDeadeningInProgress", "fx_Smoke", 4, 1.6f, 0.6f, 0.5f, 1, 0, false, Rise},
    {Config::WindLootCarries, "fx_Spark", 4, 1.2f, 0.5f, 0.35f, -0.5f, 0, false, Rise},
    {"ParticleRoot_KeyIndicator", "fx_Spark", 3, 1.8f, 0.5f, 0.35f, 0.6f, 0, false, Rise},
    {"ParticleRoot_KeyholePendingMatch", "fx_Star", 4, 1.4f, 0.6f, 0.4f, 1.1f, 0, false, Circle},
    {Config::StunnedCirclingStars, "fx_Star", 4, 1.6f, 0.55f, 0.4f, 1.1f, 0, false, Circle},
    {Config::SeaWaveRight, "fx_Ripple", 3, 3, 0.5f, 1.2f, 0, 0, true, Rise},
};
} // namespace

const Effects::Look& Effects::Find(const std::string& name) {
    const auto found = std::ranges::find(looks, name, [](const Look& look) { return std::string_view(look.name); });
    return found != std::end(looks) ? *found : looks[0];
}
void Effects::Play(const std::string& name, WorldPoint at, float scale, Object* on) {
    const Look& look = Find(name);
    Object& object = Scene::Instance().Create(name, on);
    object.SetWorldPosition(Vec3(at));
    Effects& effect = object.Add<Effects>(look, scale);
    // The last piece starts a little before stagger is over, so none is cut off: 26 pieces with
    // 1.4 s and a stagger of 0.4 have their last start at 25/26 * 0.4 = 0.385 and end at 1.785;
    // the object goes at 1.8.
    Tweens::After(effect, look.seconds + look.stagger, [&object] { Scene::Instance().Destroy(object); });
}

// begin asks Now, which reads look and endless. Both are declared ahead of begin in the class and
// so are set by then; that order has to stay.
Effects::Effects(const Look& look, float scale, bool endless)
    : look(look), scale(scale), endless(endless), begin(Now()), turn(Random::Looks().Range(0.f, 1.f)) {
    layer = look.behind ? SortingLayer::Default : SortingLayer::Effects;
    order = look.behind ? -1 : 0;
}

// What goes on for ever rests with the land, and haze moves as slowly as plants do.
double Effects::Now() const {
    constexpr float haze = 5; // seconds of a piece
    if (!endless) return Time::Now();
    return look.seconds < haze ? Time::Living() : Time::Slowly();
}
// Grown at once, then shrinking away.
Effects::Piece Effects::PieceAt(int i, float t) const {
    const float share = float(i) / float(look.count), angle = (share + turn) * Turn;
    // Both halves give 1 at t = 0.15; from there it falls evenly, to 0.5 at t = 0.575 and to 0 at
    // the end.
    const float size = t < 0.15f ? t / 0.15f : (1 - t) / 0.85f;
    switch (look.way) {
    case Way::Rise: { // one beside the other, swaying upwards
        // The factor scatters neighbours instead of lining them up: with 5 pieces and turn 0,
        // aside runs -1, 0.05, -0.91, 0.14, -0.81.
        const float aside = std::fmod(share * 2.618f + turn, 1.f) * 2 - 1;
        return {{aside * look.reach + 0.12f * std::sin(angle + t * 5), look.rise * t}, size};
    }
    case Way::Circle: {
        // Goes by the age and not by t. In an endless effect t lags by the piece's share, which
        // would cancel the share in angle and put the whole circle on one spot.
        const float round = angle + float(Now() - begin) / look.seconds * Turn;
        return {{std::cos(round) * look.reach, look.rise + std::sin(round) * look.reach * 0.4f}, 1};
    }
    default: { // out fast, then slower
        // Odd pieces fly the full reach and even ones 0.7 of it, which fills the inside too. They
        // begin at 30 % of their way and have done 82.5 % at half time.
        const float reach = look.reach * (i % 2 ? 1 : 0.7f) * (0.3f + 0.7f * t * (2 - t));
        const Vec2 at{std::cos(angle) * reach, std::sin(angle) * reach * 0.7f + look.rise * t * t};
        if (look.spin == 0) return {at, size};
        // No two alike, and each to its own side.
        const float own = float(i) * 137, turned = own + (i % 2 ? look.spin : -look.spin) * t;
        return {at, size, turned, 0.35f + 0.65f * std::abs(std::cos((own + 1.5f * turned) / 360 * Turn))};
    }
    }
}
void Effects::Draw(Canvas& canvas) {
    const float age = float(Now() - begin), pixels = View::PixelsPerUnit();
    const float scale = this->scale * std::abs(GetObject().World().scale.y); // of what it belongs to
    const WorldPoint centre(GetObject().World().position.XY());
    for (int i = 0; i < look.count; ++i) {
        const float share = float(i) / float(look.count);
        // Endless pieces are spread over one whole life, so that the stream is even: 4 pieces of
        // 2.6 s start 0.65 s apart.
        float t = (age - share * (endless ? look.seconds : look.stagger)) / look.seconds;
        // A piece whose first start is still to come keeps its negative t and is skipped below, so
        // an endless effect fills up gradually.
        if (endless && t > 0) t -= std::floor(t);
        if (t < 0 || t >= 1) continue;
        const Piece piece = PieceAt(i, t);
        canvas.DrawPicture(look.picture, View::ToPixels(centre + piece.at * scale), look.size * scale * pixels,
                           {.hue = look.colours * share}, 1, piece.angle, false,
                           {piece.size * piece.breadth, piece.size});
    }
}
// Wide enough for the whole flight, so it needs no piece's position. A Way that carries pieces
// farther than reach, rise and size together needs more here.
Bounds Effects::WorldBounds() const {
    const float reach = (look.reach + std::abs(look.rise) + look.size) * scale * std::abs(GetObject().World().scale.y);
    return {GetObject().World().position.XY(), {reach, reach}};
}
