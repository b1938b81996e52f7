/*
 * Hands out one lasting component and creates its host object whenever none is alive.
 */
#include "foundation/SceneAttachment.h"

SceneAttachment& SceneAttachment::Instance() {
    static PerRun<Ref<SceneAttachment>> instance;
    if (!*instance) {
        Object& host = Scene::Instance().Create("SceneAttachment");
        host.Keep();
        *instance = host.Add<SceneAttachment>();
    }
    return **instance;
}
