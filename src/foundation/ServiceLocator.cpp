/*
 * Boots services one after another, finds them by type and ends them in the order they were
 * booted. GameStatsService keeps values by name and tells listeners of new ones.
 */
#include "foundation/ServiceLocator.h"

bool ServiceLocator::LoadServices(std::vector<Row> rows, const std::function<bool()>& afterBoot) {
    for (Row& row : rows) BootService(std::move(row));
    booted = true;
    return !afterBoot || afterBoot();
}
bool ServiceLocator::BootService(Row row) {
    // A type stays taken even after Destroy, as its entry remains in the list.
    if (!row.service || Find(row.type, false)) return false;
    row.service->Awake();
    row.service->Start();
    // Entered only now, so a service can't be found during its own Awake and Start, nor after an
    // error there.
    entries.push_back({std::move(row), EnumServiceStatus::STARTED});
    return true;
}
IService* ServiceLocator::Find(std::type_index type, bool report) const {
    for (const Entry& entry : entries)
        if (entry.type == type) return entry.service.get();
    if (report) Log::Error(std::string("i_serviceType name:") + type.name());
    return nullptr;
}
EnumServiceStatus ServiceLocator::GetServiceStatus(std::type_index type) const {
    for (const Entry& entry : entries)
        if (entry.type == type) return entry.status;
    return EnumServiceStatus::NOT_STARTED;
}
void ServiceLocator::Destroy() {
    for (Entry& entry : entries) {
        entry.status = EnumServiceStatus::DESTROYING;
        Guarded("ServiceLocator.Destroy", [&] { entry.service->Destroy(); });
        entry.status = EnumServiceStatus::DESTROYED;
    }
    booted = false;
}

void GameStatsService::TrackStat(const std::string& key, Callback callback) {
    if (!key.empty() && callback) callbacks[key].Connect(std::move(callback));
}
void GameStatsService::Update(const std::string& key, Json value) {
    if (key.empty()) return;
    // Stored before the listeners hear of it, so one that asks for Value gets the new number.
    stats.Set(key, value);
    if (auto heard = callbacks.find(key); heard != callbacks.end()) heard->second.Raise(key, value);
}
