#pragma once
#include "foundation/ServiceLocator.h"

// The start of the service layer. Features above enter their service before the game boots; all are awake and started
// when Init returns.
class QZServices : public Singleton<QZServices> {
public:
    template <class T> static void Add(std::shared_ptr<T> service) {
        Instance().rows.push_back(ServiceLocator::As<T>(std::move(service)));
    }
    // Announces "qzapp-init-complete" and calls back in any case: the boot goes on without a service that failed.
    static void Init(std::function<void()> ready);
    static bool IsReady() { return Instance().ready; }
    static GameStatsService& GetGameStatsService(); // the first one; it is there whenever it is asked for

private:
    std::vector<ServiceLocator::Row> rows;
    bool ready = false;
};
