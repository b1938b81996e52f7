/*
 * Boots the stats service first, then the services entered through Add, and announces the end.
 */
#include "foundation/QZServices.h"
#include "foundation/EventDispatcher.h"

void QZServices::Init(std::function<void()> ready) {
    auto& self = Instance();
    Guarded("InitQZAppCallback", [&] {
        GetGameStatsService();
        // Taking the rows out leaves none for a second Init. An error in here skips the next line,
        // so IsReady stays false.
        ServiceLocator::Instance().LoadServices(std::exchange(self.rows, {}));
        self.ready = true;
    });
    EventDispatcher::DispatchEvent("qzapp-init-complete");
    if (ready) ready();
}
GameStatsService& QZServices::GetGameStatsService() {
    ServiceLocator& locator = ServiceLocator::Instance();
    if (!locator.HasService<GameStatsService>())
        locator.BootService(ServiceLocator::As(std::make_shared<GameStatsService>()));
    return *locator.GetService<GameStatsService>();
}
