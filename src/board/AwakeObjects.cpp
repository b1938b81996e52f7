#include "board/AwakeObjects.h"
#include "board/DrawnObject.h"
#include "foundation/Game.h"

namespace {
PerRun<Ref<AwakeObjects>> current; // goes with the scene
}

void AwakeObjects::Add(DrawnObject& object) {
    if (!*current) *current = Scene::Instance().Create("AwakeObjects").Add<AwakeObjects>();
    (*current)->awake.push_back(object);
}
std::size_t AwakeObjects::Count() {
    return *current ? (*current)->awake.size() : 0;
}

void AwakeObjects::Update() {
    if (Game::IsSimulationPausedNew()) return; // behind panels things go on moving
    // What wakes up now has its turn in the next frame.
    for (std::size_t i = 0, n = awake.size(); i < n; ++i) {
        DrawnObject* object = awake[i].Get();
        if (object && object->awake && object->initialized)
            Guarded("DrawnObject.Update", [&] { object->UpdateObject(); });
    }
}

void AwakeObjects::LateUpdate() {
    std::erase_if(awake, [](const Ref<DrawnObject>& ref) {
        DrawnObject* object = ref.Get();
        if (!object) return true;
        if (object->awake) {
            object->UpdateZ();
            return false;
        }
        object->listedAsAwake = false;
        return true;
    });
}
