#pragma once
#include "definitions/ReadGoods.h"
#include "definitions/Remote.h"

// More that the server may tune; nothing uses it yet.
//
// Each with what counts without an answer. Whoever begins to use some takes their lines with him.
namespace RemoteToCome {
using Remote = RemoteConfig;

// ---- Gifts for who comes back on each of seven days
inline bool TryGet_IsDisplayRetentionOffer() {
    return Remote::Int("display_retention_offer", 0, 0) == 2;
}
inline int TryGet_IsDisplayRetentionOfferUIType() {
    return Remote::Int("retention_offer_ui", 0, 0);
}
inline std::string TryGetRetentionDesc() {
    return Remote::TextOr("retention_desc", "^_^， Come back tomorrow and claim more rewards~");
}
// {"1": "gems,5;PR_A1,2", "2": ...}; none without an answer.
inline std::optional<std::array<std::vector<RewardItem>, 7>> TryGet_DisplayRetentionReward() {
    const Json& document = Remote::Document("retention_offer");
    if (!document.IsObject()) return {};
    std::array<std::vector<RewardItem>, 7> days;
    for (std::size_t day = 0; day < days.size(); ++day) days[day] = ReadGoods(document[std::to_string(day + 1)]);
    return days;
}

// ---- A market that sells cheaper
inline int MarketGems() {
    const int gems = Remote::Int("market_gems", 0, 0);
    return gems == 0 ? 30 : gems;
}
inline float MarketDiscount() {
    return std::clamp(float(Remote::Int("market_discount", 50, 0)) / 100, 0.1f, 1.f);
}
inline std::vector<std::string> MarketShowElements() {
    return Remote::Texts(Remote::Document("market_show")["show"]);
}

// ---- Accounts, versions, reports
inline bool OffAnnoymous() {
    return Remote::GetText("off_annoymous") == "true";
}
// Without an answer nobody may be kept out by it: that one is newer than the game.
inline std::string GetRequireUpdateVersion() {
    const Json& document = Remote::Document("check_version");
    return document.IsObject() ? document.GetString("android") : "1.2.9";
}
// Things that are called otherwise there: {"old": "new"}.
inline const Json& GetConvertPrefabNames() {
    return Remote::Document("convert_prefabname");
}
// Whether the server wants to hear that the player reached this level.
inline bool IsDotCompleteLevel(int level) {
    const Json& levels = Remote::Document("conversion_levels");
    return levels.Items().empty() ? level == 11 : Contains(levels.Items(), Json(level));
}
inline int TryGet_AD_Energy_Limit() {
    return Remote::Int("ad_energy_limit", 0, 0);
}
// Where remote pictures lie.
inline std::string GetRemoteTexturePathPrefix() {
    return Remote::TextOr("base_assets_url", "local:pictures");
}
} // namespace RemoteToCome
