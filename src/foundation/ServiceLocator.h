#pragma once
#include "engine/Json.h"
#include <typeindex>

// A long-lived part of the game that others ask for by its interface.
class IService {
public:
    virtual ~IService() = default;
    virtual void Awake() {}
    virtual void Start() {}
    virtual void Destroy() {}
};

enum class EnumServiceStatus : std::int32_t { NOT_STARTED, AWAKING, AWAKE, STARTING, STARTED, DESTROYING, DESTROYED };

// The services of the run, by interface. Each is awake and started before the next one begins.
class ServiceLocator : public Singleton<ServiceLocator> {
public:
    struct Row {
        std::type_index type;
        std::shared_ptr<IService> service;
    };
    // Rows whose type is taken already are passed over. An error leaves the call: that service and those behind it
    // stay unregistered. The answer is that of the call after the boot, or true.
    bool LoadServices(std::vector<Row> rows, const std::function<bool()>& afterBoot = {});
    bool BootService(Row row);
    template <class T> static Row As(std::shared_ptr<T> service) { return {typeid(T), std::move(service)}; }

    // None, and an error in the log, when nobody registered it.
    template <class T> T* GetService() const { return dynamic_cast<T*>(Find(typeid(T), true)); }
    template <class T> bool HasService() const { return Find(typeid(T), false) != nullptr; }
    EnumServiceStatus GetServiceStatus(std::type_index type) const;
    // They stay registered.
    void Destroy();

    // ---- Nothing uses it yet
    bool IsServiceStarted(std::type_index type) const { return GetServiceStatus(type) == EnumServiceStatus::STARTED; }

private:
    struct Entry : Row {
        EnumServiceStatus status;
    };
    IService* Find(std::type_index type, bool report) const;
    std::vector<Entry> entries;
    bool booted = false;
};

// Counters by name, and who wants to know of them.
class GameStatsService : public IService {
public:
    using Callback = std::function<void(const std::string& key, const Json& value)>;
    void Update(const std::string& key, Json value);
    int Value(const std::string& key) const { return stats.GetInt(key); }

    // ---- Nothing uses these yet
    void TrackStat(const std::string& key, Callback callback);
    void Increment(const std::string& key, int by) { Update(key, Value(key) + by); }

private:
    Json stats;
    std::map<std::string, Signal<const std::string&, const Json&>> callbacks;
};
