/*
 * Plays effects that last and effects that burst once. A lasting one is kept in a map under its
 * name and either its thing or the key of its place, and the same pair is needed to remove it.
 * Bursts are played and forgotten, some with words that rise above them and destroy themselves at
 * the end.
 */
#include "motion/ParticleManager.h"
#include "engine/Random.h"
#include "engine/Screen.h"
#include "engine/Sequence.h"
#include "foundation/Terms.h"
#include "motion/WorldText.h"
#include "ui/Popups.h"
#include "ui/Skin.h"

namespace {
// Compared by name, then thing, then key, so one effect can be on many things but only once on
// each.
struct Owner { // a thing, or the key of a place
    std::string name;
    Object* on = nullptr;
    std::string key;
    auto operator<=>(const Owner&) const = default;
};
using Attached = std::map<Owner, Ref<Object>>;
// Each call first sweeps out entries whose object is gone. An effect destroyed along with its
// thing thus stops counting as a duplicate or towards the limit in Add.
Attached& ThatLive() {
    static PerRun<Attached> attached;
    std::erase_if(*attached, [](const auto& entry) { return !entry.second || entry.second->Destroyed(); });
    return *attached;
}
Ref<Object> Add(const Owner& owner, WorldPoint at, Object* below) {
    constexpr int Most = 36; // of one name
    Attached& attached = ThatLive();
    // A duplicate is logged, and the caller gets the one that is there already, left where it is.
    if (const auto found = attached.find(owner); found != attached.end()) {
        Log::Error("Trying to add duplicate particle system " + owner.name +
                   (owner.on ? " to " + owner.on->Parent()->Name() : " with key " + owner.key));
        return found->second;
    }
    // The 37th of a name isn't made and an empty Ref comes back, so callers must check what they
    // get.
    if (std::ranges::count(attached, owner.name, [](const auto& entry) { return entry.first.name; }) >= Most) return {};
    Object& object = Scene::Instance().Create(owner.name, below);
    object.SetWorldPosition(Vec3(at));
    object.Add<Effects>(Effects::Find(owner.name), 1, true);
    return attached[owner] = object;
}
// Destroys the object but leaves its entry in the map, for a later ThatLive to sweep out.
void Remove(const Owner& owner, bool report) {
    const Attached& attached = ThatLive();
    if (const auto found = attached.find(owner); found != attached.end())
        Scene::Instance().Destroy(*found->second);
    else if (report)
        Log::Error("Trying to remove particle system " + owner.name + " with key: " + owner.key +
                   ", but none was found.");
}

// They rise over what happened, the first line golden and large.
void LetWordsRise(WorldPoint at, const std::string& words, float first, float seconds) {
    Object& object = Scene::Instance().Create("Praise");
    object.SetPosition(Vec3(at + Vec2{0, 1.5f}));
    WorldText& praise = object.Add<WorldText>(words, Skin::Heading);
    praise.order = 1; // over bubbles
    praise.first = first;
    praise.firstColour = Skin::Style(Look::Sun).face;
    // The fade fills the second half of the rise: of 3 seconds, it takes the last 1.5. Both end
    // together, and only then is the object destroyed.
    Tweens::New(object)
        .Append(object, seconds, MoveTo(Vec3(at + Vec2{0, 2.1f})))
        .Insert(seconds / 2, object, seconds / 2, FadeTo(0))
        .OnEnd([&object] { Scene::Instance().Destroy(object); });
}
} // namespace

Ref<Object> ParticleManager::AddLoopedParticlesTo(const std::string& name, ObjectBody& body) {
    Object& on = body.LocalPositionAnimTarget();
    return Add({name, &on, ""}, body.Position2D(), &on);
}
void ParticleManager::RemoveLoopedParticlesFrom(const std::string& name, ObjectBody& body) {
    Remove({name, &body.LocalPositionAnimTarget(), ""}, false);
}
Ref<Object> ParticleManager::AddLoopedParticlesAt(const std::string& name, WorldPoint at, const std::string& key,
                                                  Object* below) {
    return Add({name, nullptr, key}, at, below);
}
void ParticleManager::RemoveLoopedParticlesFrom(const std::string& name, const std::string& key, bool report) {
    Remove({name, nullptr, key}, report);
}

void ParticleManager::CreateMergeFiveOrOverParticle(WorldPoint at, int mergeCount) {
    // Only whole fives are praised: 5, 10 and 15 pass, 7 doesn't.
    if (mergeCount < 5 || mergeCount % 5 != 0) return;
    Effects::Play(ParticleSystemConfig::MergeFiveOrOver, at);
    LetWordsRise(at, Say("announcer.merge5", std::to_string(mergeCount) + "\n"), 2, 1.5f);
}
void ParticleManager::Celebrate(WorldPoint at, const std::string& name, int steps) {
    if (!IsGrand(steps)) return;
    constexpr float seconds = 3;
    // Turned into a float before dividing, so the fraction isn't cut off; all three effects share
    // this size.
    const float size = float(steps) / Grand;
    Effects::Play("GrandRays", at + Vec2{0, 0.5f}, size);
    Effects::Play(ParticleSystemConfig::FogClearParticlePrefabName, at, size);
    Effects::Play(ParticleSystemConfig::CastleBuildStars, at + Vec2{0, 0.5f}, size);
    LetWordsRise(at, name, 1.5f, seconds);
    Popups::LeaveSeen(seconds);
}
void ParticleManager::PlaySingleFireworkAt(bool scatterAroundScreen, WorldPoint at) {
    const auto& screen = Screen::Instance();
    Random& chance = Random::Looks();
    // The place passed in is then ignored. On a screen 1000 pixels wide, x falls between 100 and
    // 900, which keeps clear of the sides.
    if (scatterAroundScreen)
        at = View::ToWorld(
            PixelPoint(float(screen.width) * chance.Range(0.1f, 0.9f), float(screen.height) * chance.Range(0.5f, 1.f)));
    Effects::Play("FireworksFX", at);
}
