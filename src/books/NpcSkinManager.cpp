/*
 * Skins read from a sheet are granted by AddSkin, put on or taken off by ChangeSkin and offered to
 * the book by CoatsOf. They share three saved containers: who wears what, what the player has, and
 * what was not yet put on. ChangeSkin also keeps the player's own picture in step, then tells the
 * neighbours on the board to dress again and asks for a commit. Names of pictures are translated
 * by Dressed, which Install ties to NPCObject::SkinOf.
 */
#include "books/NpcSkinManager.h"
#include "board/DrawnObject.h"
#include "books/EventProfileManager.h"
#include "books/PlayerCharacterData.h"
#include "definitions/Rewards.h"
#include "engine/Moments.h"
#include "objects/NPCObject.h"
#include "persistence/Commit.h"
#include "persistence/Player.h"
#include "persistence/Prefs.h"
#include "persistence/SavedModules.h"

namespace {
using SkinData = NpcSkinManager::SkinData;

// The column to search comes as a member pointer, so one search serves the skin's pictures and the
// neighbour's own ones. The first match wins. An empty name finds nothing, even where a row has
// that cell empty.
const SkinData* FindSkin(std::string SkinData::* field, const std::string& name) {
    const auto& all = Table<SkinData>::All();
    const auto found = std::ranges::find(all, name, field);
    return name.empty() || found == all.end() ? nullptr : *found;
}
const SkinData* GetSkinData(const std::string& skinName) {
    return Table<SkinData>::Find(skinName);
}
// What the player had chosen for himself before he dressed a neighbour, and with him his own picture.
constexpr const char* Before = "user_profile_before";

void ChooseFace(const std::string& npc, const std::string& picture) {
    PlayerCharacterData::RemoveCharacterAvatorList(npc, picture);
    QZUserModel::Player::Instance().ProfilePicUrl = picture;
}
} // namespace

// Each "Own" column names what the neighbour has without the skin, and its partner names what
// replaces it. Dressed and TryFindChangeProfile look for the first and return the second.
void SkinData::Read(const SheetRow& cell) {
    cell("Prefab", skinName);
    cell("NPC", npcName);
    cell("Dialog", dialogPrefabName);
    cell("Own Dialog", oldDialogPrefabName);
    cell("Profile", profilePrefabName);
    cell("Own Profile", oldProfilePrefabName);
    cell("Icon", profileSpriteName);
    cell("Own Icon", oldProfileSpriteName);
}

const SkinData* NpcSkinManager::OfPicture(const std::string& profilePicture) {
    return FindSkin(&SkinData::profileSpriteName, profilePicture);
}
bool NpcSkinManager::IsHaveSkin(const std::string& skinName) {
    return Contains(Instance().ownSkins, skinName);
}
// An empty npc matches any neighbour. A waiting name that the table doesn't know is passed over
// and lights no pip.
bool NpcSkinManager::IsHavePip(const std::string& npc) {
    return std::ranges::any_of(Instance().waitClickSkin, [&](const std::string& name) {
        const SkinData* skin = GetSkinData(name);
        return skin && (npc.empty() || skin->npcName == npc);
    });
}

// His own clothes come first and are on exactly when nowSkinDic has no entry for him. The table's
// skins follow in table order. A worn skin that the table no longer knows is added last from the
// saved copy, so one coat is still shown as on.
std::vector<NpcSkinManager::Coat> NpcSkinManager::CoatsOf(const std::string& npc) {
    const auto& [worn, own, fresh] = std::tie(Instance().nowSkinDic, Instance().ownSkins, Instance().waitClickSkin);
    const auto now = worn.find(npc);
    std::vector<Coat> coats{{.skinName = npc, .picture = npc + "_Dialog", .isOn = now == worn.end()}};
    // What is worn counts as had, even if ownSkins doesn't list it.
    const auto add = [&](const SkinData& skin, bool isOn) {
        coats.push_back({skin.skinName, skin.dialogPrefabName, isOn || Contains(own, skin.skinName), isOn,
                         Contains(fresh, skin.skinName)});
    };
    for (const SkinData* skin : Table<SkinData>::All())
        if (skin->npcName == npc) add(*skin, now != worn.end() && now->second.skinName == skin->skinName);
    if (now != worn.end() && !GetSkinData(now->second.skinName)) add(now->second, true);
    return coats;
}

// In his own clothes he looks as he is called.
std::string NpcSkinManager::Dressed(const std::string& picture) {
    // For a neighbour in a skin, his name gives the skin's name, and his own dialog or icon gives
    // the skin's. A name that fits nobody who is dressed up comes back unchanged.
    for (const auto& [npc, skin] : Instance().nowSkinDic) {
        if (picture == npc) return skin.skinName;
        if (picture == skin.oldDialogPrefabName) return skin.dialogPrefabName;
        if (picture == skin.oldProfileSpriteName) return skin.profileSpriteName;
    }
    return picture;
}

std::string NpcSkinManager::TryFindChangeProfile(const std::string& profileName) {
    for (const auto& [npc, skin] : Instance().nowSkinDic)
        if (profileName == skin.oldProfilePrefabName) return skin.profilePrefabName;
    return profileName;
}

bool NpcSkinManager::AddSkin(const std::string& skinName) {
    const SkinData* skin = GetSkinData(skinName);
    // The pointer becomes the answer: false for an unknown skin, true for one he already has. A
    // second grant thus succeeds without a second entry.
    if (!skin || IsHaveSkin(skinName)) return skin;
    // Asked before the push, since afterwards the list can't be empty.
    const bool isFirst = Instance().ownSkins.empty();
    Instance().ownSkins.push_back(skinName);
    Instance().waitClickSkin.push_back(skinName);
    EventProfileManager::AddProfile(skin->profileSpriteName);
    AutoCommit::Soon();
    // Raised last, so whoever listens finds the skin already in both lists.
    if (isFirst) OnFirst->Raise();
    return true;
}
// The neighbour's own name undresses him, any other name dresses him. Nothing happens if he wears
// nothing to take off, or if the skin is unknown, not his, or not the player's.
void NpcSkinManager::ChangeSkin(const std::string& npc, const std::string& skinName) {
    auto& worn = Instance().nowSkinDic;
    if (skinName == npc) {
        const auto now = worn.find(npc);
        if (now == worn.end()) return;
        // Another picture that he has chosen since stays.
        if (QZUserModel::Player::Instance().ProfilePicUrl == now->second.profileSpriteName) {
            // An empty entry means that no earlier picture was kept. The player then gets the
            // neighbour's own icon.
            const std::string before = PlayerDataPrefs::Instance().GetString(Before);
            ChooseFace(npc, before.empty() ? now->second.oldProfileSpriteName : before);
        }
        // The entry goes only now, because the lines above still read the skin through this
        // iterator.
        worn.erase(now);
    } else {
        const SkinData* skin = GetSkinData(skinName);
        if (!skin || skin->npcName != npc || !IsHaveSkin(skinName)) return;
        // This overwrites a skin he may already wear, so changing from one to another needs no
        // undressing between.
        worn[npc] = *skin;
        // A picture that itself shows a skin is not remembered. Going from a first skin to a
        // second keeps the picture from before the first.
        if (const std::string& chosen = QZUserModel::Player::Instance().ProfilePicUrl; !OfPicture(chosen))
            PlayerDataPrefs::Instance().SetString(Before, chosen);
        ChooseFace(npc, skin->profileSpriteName);
        std::erase(Instance().waitClickSkin, skinName);
    }
    // The map has changed by now, so a neighbour who asks SkinOf gets the new clothes.
    for (const Ref<NPCObject>& one : DrawnObject::GetAllParts<NPCObject>()) one->PutOnSkin();
    AutoCommit::Soon();
}
// A picture chosen by hand makes the remembered one void, so that is cleared first. A skin's icon
// then dresses its neighbour, a neighbour's own icon undresses him, and any other picture leaves
// everybody as he is.
void NpcSkinManager::DressAs(const std::string& profilePicture) {
    PlayerDataPrefs::Instance().SetString(Before, "");
    if (const SkinData* skin = OfPicture(profilePicture))
        ChangeSkin(skin->npcName, skin->skinName);
    else if (const SkinData* own = FindSkin(&SkinData::oldProfileSpriteName, profilePicture))
        ChangeSkin(own->npcName, own->npcName);
}

void NpcSkinManager::Install() {
    Moments::Enter("load", "ProfileDefinition", Table<SkinData>::LoadData);
    SavedModules::Add<NpcSkinManager>("mk_npcskin");
    NPCObject::SkinOf.Answer(Dressed);
    // The receiver passes on AddSkin's answer, so a reward with an unknown skin reports false.
    Rewards::SetReceiver("skin",
                         [](const RewardItem& reward, const Rewards::From&) { return AddSkin(reward.PrefabName); });
}
