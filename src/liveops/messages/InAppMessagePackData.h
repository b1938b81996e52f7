#pragma once
#include "definitions/RewardItem.h"
#include "engine/Json.h"
#include "foundation/PaidTime.h"

// What a pack costs, or who shows it.
enum class InAppMessagePackType : std::int32_t {
    None,
    Gems,
    Coins,
    Pay,
    AD,
    Free,
    UI,            // hangs on the main screen only
    remote_config, // a remote value says the rest
    CrossPromotion,
    CycleGift,
    Event // nothing to be had: the game hears of something
};

// What a message brings. Its action says all but the words:
//     hollowby://inappmessage?type=gems&num=20&lt=86400&rewards=energy:200&icon=Offer_Energy&hero=NPC_D_Dialog&area=zoo
struct InAppMessagePackData {
    using Type = InAppMessagePackType;
    std::string id, catalog;
    Type packType = Type::None;
    int costNum = 0;
    float discount = 2;
    std::string payID;             // the product of the store
    std::string titleStr, bodyStr; // terms, or words
    std::string imageStr;
    int lifeTime = -1; // seconds from the moment when it is first shown; without any it ends there
    std::string itemid, uiType, remoteConfigKey;
    std::vector<RewardItem> rewards;
    std::string packArea, flagType; // where it is offered, and what is for the board goes
    int sort = 0;
    bool hasShow = false;
    DateTime ShowEndDate;
    // The same, whatever the device's clock did meanwhile.
    DateTime End() const { return PaidTime{ShowEndDate, double(lifeTime)}.End(); }
    std::string ExtraParameter1, ExtraParameter2; // its picture on the main screen; who offers it
    std::string actionStr;
    std::string crossPromotion_packageID;
    std::string cycleGift_RemoteConfig, cycleGift_RemoteConfigKey;

    bool IsValid() const { return !id.empty() && packType != Type::None; }
    RewardTargetType Area() const;

    // Throws for what is no message, and for one that offers what can't be had.
    static InAppMessagePackData Parse(const std::string& message);
    void Check() const;

    // As it is kept.
    Json Write() const;
    static std::optional<InAppMessagePackData> Read(const Json& kept);

private:
    void ParseActionStr(const std::string& action);
    void TakeGeneral(const struct ActionLink& link);
    template <class Pack, class Each> static void ForEachMember(Pack& pack, const Each& each);
};
