#include "motion/ParticleManager.h"
#include "engine/Sequence.h"
#include "foundation/Terms.h"
#include "motion/WorldText.h"
#include "ui/Skin.h"

namespace {
using Attached = std::map<std::pair<std::string, Object*>, Ref<Object>>;
Attached& ThatLive() {
    static PerRun<Attached> attached;
    std::erase_if(*attached, [](const auto& entry) { return !entry.second || entry.second->Destroyed(); });
    return *attached;
}
} // namespace

Ref<Object> ParticleManager::AddLoopedParticlesTo(const std::string& name, ObjectBody& body) {
    constexpr int Most = 36; // of one name
    Attached& attached = ThatLive();
    Object& on = body.LocalPositionAnimTarget();
    if (const auto found = attached.find({name, &on}); found != attached.end()) {
        Log::Error("Trying to add duplicate particle system " + name + " to " + on.Parent()->Name());
        return found->second;
    }
    if (std::ranges::count(attached, name, [](const auto& entry) { return entry.first.first; }) >= Most) return {};
    Object& object = Scene::Instance().Create(name, &on);
    object.SetWorldPosition(Vec3(body.Position2D()));
    object.Add<Effects>(Effects::Find(name), 1, true);
    return attached[{name, &on}] = object;
}
void ParticleManager::RemoveLoopedParticlesFrom(const std::string& name, ObjectBody& body) {
    const Attached& attached = ThatLive();
    const auto found = attached.find({name, &body.LocalPositionAnimTarget()});
    if (found != attached.end()) Scene::Instance().Destroy(*found->second);
}

void ParticleManager::CreateMergeFiveOrOverParticle(WorldPoint at, int mergeCount) {
    if (mergeCount < 5 || mergeCount % 5 != 0) return;
    Effects::Play(ParticleSystemConfig::MergeFiveOrOver, at);
    constexpr float Seconds = 1.5f;
    Object& object = Scene::Instance().Create("MergeFiveOrMore");
    object.SetPosition(Vec3(at + Vec2{0, 1.5f}));
    const std::string count = std::to_string(mergeCount) + "\n";
    WorldText& praise = object.Add<WorldText>(ScriptLocalization::Get("announcer.merge5", count), Skin::Heading);
    praise.order = 1; // over bubbles
    praise.first = 2;
    praise.firstColour = Skin::Style(Look::Sun).face;
    Tweens::New(object)
        .Append(object, Seconds, MoveTo(Vec3(at + Vec2{0, 2.1f})))
        .Insert(Seconds / 2, object, Seconds / 2, FadeTo(0))
        .OnEnd([&object] { Scene::Instance().Destroy(object); });
}
