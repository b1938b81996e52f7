#pragma once
#include "bridge/local/LocalServices.h"

// The documents of the cloud: one for each account and collection, and shared ones with a name of their own. What
// nobody has written yet stands in content/cloud.
class LocalDocuments {
public:
    explicit LocalDocuments(LocalServices& services);

    // Null: there is none. Everything here throws when the cloud can't be read or written, or for a name that can't be.
    static Json Read(const std::string& account, const std::string& collection, const std::string& id = {});
    // Throws also for a saved game that doesn't know the one which lies there.
    static void Set(const std::string& account, const std::string& collection, const std::string& json);
    // Changes single members; "billings.token" is one inside of another.
    static void Update(const std::string& account, const std::string& collection, const std::string& json);

private:
    void Answer(const std::string& collection, const std::string& id);
    // Says how the writing went: what + "Success" or "Fail".
    void Change(const std::function<void()>& write, const std::string& what, const std::string& about);
    void Look();
    struct Watched {
        std::string account, collection;
        Json last;
    };
    LocalServices& services;
    std::vector<Watched> watched;
};
