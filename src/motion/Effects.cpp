#include "motion/Effects.h"
#include "engine/Canvas.h"
#include "engine/Random.h"
#include "engine/Screen.h"
#include "engine/Time.h"
#include "engine/Tween.h"
#include <numbers>

namespace {
constexpr Effects::Look looks[] = {
    {"SwordSpinYellow", "fx_Spark", 7, 0.5f, 1.5f, 0.45f},
    {"Hcheng_effect_01", "fx_Glow", 1, 0.35f, 0, 3.4f, 0, 0, true}, // a merge begins
    {"MagicBuffBlue2", "fx_Spark", 9, 0.5f, 1.9f, 0.5f, 0.3f},      // something new is there
    {"SwordHitGreenCritical_Pink", "fx_Star", 6, 0.6f, 1.2f, 0.6f, 0.3f},
    {"SoulExplosionOrange", "fx_Star", 12, 0.8f, 2, 0.8f, -0.6f},
    {"MagicCenterGlowYellow", "fx_Glow", 1, 0.4f, 0, 3, 0, 0, true},
    {"DustDirtyPoofSoft", "fx_Dust", 7, 0.6f, 1, 0.9f, 0.3f},
    {"ParticleRoot_TileRestored", "fx_Spark", 5, 0.5f, 0.9f, 0.5f, 0.3f, 0.2f}, // land comes alive
    {"Trail", "fx_Spark", 6, 0.45f, 0.3f, 0.5f, -0.3f, 0.3f},
    {"fx_LootBall_MapleLeaf_Trail01", "fx_Leaf", 6, 0.5f, 0.5f, 0.5f, -0.5f, 0.3f},
};
const Effects::Look& Find(const std::string& name) {
    const auto found = std::ranges::find(looks, name, [](const auto& look) { return std::string_view(look.name); });
    return found != std::end(looks) ? *found : looks[0];
}
} // namespace

void Effects::Play(const std::string& name, WorldPoint at, float scale, Object* on) {
    const Look& look = Find(name);
    Object& object = Scene::Instance().Create(name, on);
    object.SetWorldPosition(Vec3(at));
    Effects& effect = object.Add<Effects>(look, scale);
    Tweens::After(effect, look.seconds + look.stagger, [&object] { Scene::Instance().Destroy(object); });
}

Effects::Effects(const Look& look, float scale)
    : look(look), scale(scale), begin(Time::Now()), turn(Random::Looks().Range(0.f, 1.f)) {
    layer = look.behind ? SortingLayer::Default : SortingLayer::Effects;
    order = look.behind ? -1 : 0;
}
void Effects::Draw(Canvas& canvas) {
    const float age = float(Time::Now() - begin), pixels = View::PixelsPerUnit();
    const WorldPoint centre(GetObject().World().position.XY());
    for (int i = 0; i < look.count; ++i) {
        const float share = float(i) / float(look.count), t = (age - share * look.stagger) / look.seconds;
        if (t < 0 || t >= 1) continue;
        // Out fast, then slower; grown at once, then shrinking away.
        const float out = t * (2 - t), angle = (share + turn) * 2 * std::numbers::pi_v<float>;
        const float reach = look.reach * (i % 2 ? 1 : 0.7f) * (0.3f + 0.7f * out);
        const Vec2 way{std::cos(angle) * reach, std::sin(angle) * reach * 0.7f + look.rise * t * t};
        const float size = t < 0.15f ? t / 0.15f : (1 - t) / 0.85f;
        canvas.DrawPicture(look.picture, View::ToPixels(centre + way * scale), look.size * scale * pixels, {}, 1, 0,
                           false, {size, size});
    }
}
Bounds Effects::WorldBounds() const {
    const float reach = (look.reach + std::abs(look.rise) + look.size) * scale;
    return {GetObject().World().position.XY(), {reach, reach}};
}
