#include "foundation/QZServices.h"
#include "foundation/EventDispatcher.h"

void QZServices::Init(std::function<void()> ready) {
    auto& self = Instance();
    Guarded("InitQZAppCallback", [&] {
        ServiceLocator& locator = ServiceLocator::Instance();
        locator.BootService(ServiceLocator::As(std::make_shared<GameStatsService>()));
        locator.LoadServices(std::exchange(self.rows, {}));
        self.ready = true;
    });
    EventDispatcher::DispatchEvent("qzapp-init-complete");
    if (ready) ready();
}
GameStatsService& QZServices::GetGameStatsService() {
    return *ServiceLocator::Instance().GetService<GameStatsService>();
}
