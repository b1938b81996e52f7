#pragma once
#include "definitions/Catalogue.h"
#include "foundation/DateTime.h"
#include <map>

// Players are told apart by what they spend. For each kind there may be packs of its own: the server defines them,
// under their names, with what they hold on the first, second ... day, and for how long they are shown each day.
class UserLayer : public Singleton<UserLayer> {
public:
    using Pack = PremiumCurrencyPackDefinition;

    // 1: he has bought nothing yet, 101: something, 100: for more than 100 dollars. Others are the server's own.
    static int GetUserLayer();
    static bool IsPayUser();

    // ---- Packs by their names; none for one that the server doesn't define

    static const Pack* GetUserPack(const std::string& name);
    static bool IsShowingTime(const std::string& name);
    static bool IsPayToday(const std::string& name);
    static DateTime GetUserPackEndTime(const std::string& name);
    static void OnPaySuccess(const Pack& pack);

    // ---- Nothing uses these yet
    static bool IsUserPackName(const std::string& name) { return Instance().definitions.contains(name); }
    static bool CanPackShowTodayOrPayToday(const std::string& name) { return !IsPayToday(name) && IsShowingTime(name); }
    // Packs of a layer, or what everybody else gets.
    static const Pack* GetHomePack(int layer) { return PackOf("homepack_", layer, "Gems2"); }
    static std::string GetHomePackDiscount(int layer); // "50%"
    static bool IsShowHomePack() { return CanPackShowTodayOrPayToday(HomePack()); }
    static DateTime GetHomePackShowingEndTime() { return GetUserPackEndTime(HomePack()); }
    // True: the layer has one of its own.
    static bool GetHomePackV2(int layer, const Pack*& pack) { return IsOwn("homepack_new", layer, pack); }
    static bool GetHomePackV2_Gems(int layer, const Pack*& pack) { return IsOwn("homepack_gem", layer, pack); }
    static const Pack* GetDailyPack1(int layer) { return PackOf("daily1_", layer, "dailypack"); }
    static const Pack* GetDailyPack2(int layer) { return PackOf("daily2_", layer, "dailypack2"); }

private:
    // How far the player is with a pack, on this device.
    struct ShowData {
        int itemsIndex = 0;
        DateTime showBeginTime, payTime;
    };
    static std::string HomePack() { return "homepack_" + std::to_string(GetUserLayer()); }
    static const Pack* PackOf(const std::string& prefix, int layer, const char* otherwise);
    static bool IsOwn(const std::string& name, int layer, const Pack*& pack);
    static const Json* FindDefinition(const std::string& name);
    static ShowData GetShowUserPack(const std::string& name);
    static void Save(const std::string& name, const ShowData& data);
    int localUserLayer = 0;
    std::map<std::string, Json> definitions;
};
