#include "liveops/Install.h"
#include "liveops/activities/Activity_CrossPromotion.h"
#include "liveops/activities/ActivitySystem.h"
#include "liveops/RemoteConfigSystem.h"

void InstallLiveOps() {
    RemoteConfigSystem::Initialize();
    ActivitySystem::Install();
    ActivitySystem::Add<Activity_CrossPromotion>("activity_cross_promotion", "CrossPromotion");
}
