/*
 * Sets up the services that bring content from outside into the running game, all from one call.
 * The steps run in the order written.
 */
#include "liveops/Install.h"
#include "liveops/activities/Activity_CrossPromotion.h"
#include "liveops/activities/Activity_CycleGift.h"
#include "liveops/activities/ActivitySystem.h"
#include "liveops/messages/InAppMessageEvent.h"
#include "liveops/messages/InAppMessageSystem.h"
#include "liveops/messages/UIPanel_GiftsInARow.h"
#include "liveops/promotion/CrossPromotionSystem.h"
#include "liveops/promotion/OtherGames.h"
#include "liveops/RemoteConfigSystem.h"
#include "liveops/social/ChatModule.h"

void InstallLiveOps() {
    // Comes first, so that its handler for new server texts is connected before the activities and
    // messages below are installed.
    RemoteConfigSystem::Initialize();
    ActivitySystem::Install();
    ActivitySystem::Add<Activity_CrossPromotion>("activity_cross_promotion", "CrossPromotion");
    ActivitySystem::Add<Activity_CycleGift>("activity_cycle_gift", "cycle_gift");
    GameMessageUtil::Install();
    InAppMessageEvent::Install();
    InAppMessageSystem::Install();
    UIPanel_GiftsInARow::Install();
    CrossPromotionSystem::Install();
    UIPanel_CrossPromotion::Install();
    ChatModuleBase::Install();
}
