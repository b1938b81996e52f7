#include "events/FlyingPoints.h"
#include "engine/Run.h"
#include "engine/Time.h"
#include "motion/EffectManager.h"
#include "ui/Popups.h"

namespace {
struct Flight {
    std::string to;
    int points, icons;   // that haven't arrived
    double awaited = -1; // until then windows wait for it
};
PerLevel<std::vector<std::shared_ptr<Flight>>> flights; // what flies is gone with the area
} // namespace

void FlyingPoints::Send(const std::string& icon, const std::string& to, int points, int icons,
                        const Rewards::From& from) {
    const auto flight = std::make_shared<Flight>(to, points, std::min(points, icons));
    const int count =
        EffectManager::Fly({.icon = icon, .to = to, .count = flight->icons, .from = from, .onHit = [flight] {
                                flight->points -= flight->points / std::max(1, flight->icons--);
                                if (flight->icons < 1) std::erase(*flights, flight);
                            }});
    if (count > 0) flights->push_back(flight);
}
int FlyingPoints::To(const std::string& target) {
    int points = 0;
    for (const auto& flight : *flights)
        if (flight->to == target) points += flight->points;
    return points;
}
// Those that come later keep nothing away: who goes on and on would never see a window.
void FlyingPoints::Await() {
    constexpr double patience = 5;
    for (const auto& flight : *flights) flight->awaited = Time::UnscaledNow() + patience;
}
void FlyingPoints::Install() {
    Popups::InTheWay.Enter("points that are counted", [] {
        return std::ranges::any_of(*flights, [](auto& flight) { return Time::UnscaledNow() < flight->awaited; });
    });
}
