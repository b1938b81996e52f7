/*
 * Works out the picture and number a panel shows for a gift, merges reward lists, and hands
 * rewards on to Rewards. Both display functions let GetCurrencyIDByString decide whether a name is
 * money, and treat NONE as a thing.
 */
#include "ui/GiveReward.h"
#include "definitions/Currencies.h"
#include "definitions/EconTypes.h"
#include "engine/Text.h"
#include "foundation/NumberText.h"
#include "foundation/Terms.h"
#include "persistence/Prefs.h"
#include "ui/Icons.h"
#include "ui/Toast.h"

std::string UIGlobal::GetGiftRewardShowPrefabName(const GiftReward& gift) {
    const CurrencyID money = UIHelper::GetCurrencyIDByString(gift.PrefabName);
    return money == CurrencyID::NONE ? UIHelper::GetPrefabNameByString(gift.PrefabName)
                                     : UIHelper::GetCurrencyIDPrefabNameByCount(money, gift.Num);
}
std::string UIGlobal::GetGiftRewardShowCount(const GiftReward& gift) {
    // Below one there is no text at all, so neither "x0" nor a lone money sign appears.
    if (gift.Num < 1) return "";
    const std::string number = NumberText::Whole(gift.Num);
    const CurrencyID money = UIHelper::GetCurrencyIDByString(gift.PrefabName);
    if (money == CurrencyID::NONE) return "x" + number;
    return "<sprite name=" + std::string(UIHelper::GetPrefabNameByCurrencyID(money)) + ">" + number;
}
void UIGlobal::AddTo(std::vector<RewardItem>& list, const RewardItem& more) {
    const auto same = std::ranges::find(list, more.PrefabName, &RewardItem::PrefabName);
    // Only Num grows; the entry keeps its place in the list.
    if (same == list.end())
        list.push_back(more);
    else
        same->Num += more.Num;
}
void UIGlobal::GiveReward_WithTip(const std::vector<RewardItem>& list, const Rewards::From& from) {
    if (list.empty()) return;
    Rewards::Send(list, EnumEconEarnType::AD, from);
    Toast::ShowScreenTipFlyTip(Say("Script/RV_ChestRoom_Claimed"));
}

// "film:PR_A1,2|PR_C1,1;chest:A1,1"
void UIGlobal::PayOldRecords() {
    constexpr const char* key = "PlayerPrefs_GiveRewardInGarden";
    const std::string records = SaveUtils::GetString(key);
    if (records.empty()) return;
    // Deleted before anything is granted, so a second call finds no records and pays nothing.
    SaveUtils::DeleteKey(key);
    std::vector<RewardItem> owed;
    // The label before the colon is dropped: "chest:A1,1" leaves "A1,1". Without a colon, npos + 1
    // wraps to 0 and the whole record is read. Entries that give no valid reward are skipped.
    for (std::string_view record : Text::Split(records, ';'))
        for (std::string_view entry : Text::Split(record.substr(record.find(':') + 1), '|'))
            if (const RewardItem reward(entry); reward) owed.push_back(reward);
    Rewards::Grant(owed, EnumEconEarnType::AD, {}, RewardTargetType::Garden);
}
