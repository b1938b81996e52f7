#include "motion/ParticleManager.h"
#include "engine/Sequence.h"
#include "foundation/Terms.h"
#include "motion/WorldText.h"
#include "ui/Skin.h"

std::map<ParticleManager::Key, Ref<Object>>& ParticleManager::Attached() {
    static PerRun<std::map<Key, Ref<Object>>> attached;
    std::erase_if(*attached, [](const auto& entry) { return !entry.second || entry.second->Destroyed(); });
    return *attached;
}
Ref<Object> ParticleManager::Add(const Key& key, WorldPoint at, float scale) {
    constexpr int Most = 36; // of one name
    auto& attached = Attached();
    if (const auto found = attached.find(key); found != attached.end()) {
        Log::Error("Trying to add duplicate particle system " + key.name +
                   (key.on ? " to " + key.on->Parent()->Name() : " with key " + key.key));
        return found->second;
    }
    if (std::ranges::count(attached, key.name, [](const auto& entry) { return entry.first.name; }) >= Most) return {};
    Object& object = Scene::Instance().Create(key.name, key.on);
    object.SetWorldPosition(Vec3(at));
    object.Add<Effects>(Effects::Find(key.name), scale, true);
    return attached[key] = object;
}
void ParticleManager::Remove(const Key& key, bool report) {
    auto& attached = Attached();
    const auto found = attached.find(key);
    if (found != attached.end())
        Scene::Instance().Destroy(*found->second);
    else if (report)
        Log::Error("Trying to remove particle system " + key.name + " with key: " + key.key + ", but none was found.");
}

void ParticleManager::CreateMergeFiveOrOverParticle(WorldPoint at, int mergeCount) {
    if (mergeCount < 5 || mergeCount % 5 != 0) return;
    Effects::Play(ParticleSystemConfig::MergeFiveOrOver, at);
    constexpr float Seconds = 1.1f;
    Object& object = Scene::Instance().Create("MergeFiveOrMore");
    object.SetPosition(Vec3(at + Vec2{0, 1.5f}));
    const std::string count = std::to_string(mergeCount) + "\n";
    object.Add<WorldText>(ScriptLocalization::Get("announcer.merge5", count), Skin::Heading).order = 1; // over bubbles
    Tweens::New(object)
        .Append(object, Seconds, MoveTo(Vec3(at + Vec2{0, 2.1f})))
        .Insert(Seconds / 2, object, Seconds / 2, FadeTo(0))
        .OnEnd([&object] { Scene::Instance().Destroy(object); });
}
