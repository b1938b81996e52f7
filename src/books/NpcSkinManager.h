#pragma once
#include "definitions/Table.h"
#include "engine/Run.h"
#include "engine/Signal.h"
#include <map>

// What the neighbours can wear beside their own clothes: what the player has of it, who wears what, and what was
// never put on. Whoever draws a neighbour asks NPCObject::SkinOf, and gets him as he is dressed now.
class NpcSkinManager : public Singleton<NpcSkinManager> {
public:
    // The first clothes of all are there: somebody may want to explain them.
    inline static PerRun<Signal<>> OnFirst;

    // One of a neighbour's looks, as the book offers it. The first one is his own, and bears his name.
    struct Coat {
        std::string skinName, picture;
        bool isHave = true, isOn = false, isNew = false;
    };
    static std::vector<Coat> CoatsOf(const std::string& npc);

    // The player gets it. False: nobody knows it yet.
    static bool AddSkin(const std::string& skinName);
    static bool IsHaveSkin(const std::string& skinName);
    // He puts it on; his own name gives him his own clothes back. The player's picture changes with him.
    static void ChangeSkin(const std::string& npc, const std::string& skinName);
    // The player has chosen a picture for himself: whose it is wears what it shows.
    static void DressAs(const std::string& profilePicture);

    // Something that was never put on: of one neighbour, or of anybody.
    static bool IsHavePip(const std::string& npc = {});

    static void Install();

    // A skin, and for each picture of the neighbour the one that takes its place.
    struct SkinData {
        static constexpr SheetInfo Sheet{.name = "Outfits", .required = false};
        const std::string& Key() const { return skinName; }
        void Read(const SheetRow& cell);

        std::string npcName, skinName, dialogPrefabName, oldDialogPrefabName, profilePrefabName, oldProfilePrefabName,
            profileSpriteName, oldProfileSpriteName;
        template <class Archive> void Fields(Archive& archive) {
            archive(npcName, skinName, dialogPrefabName, oldDialogPrefabName, profilePrefabName, oldProfilePrefabName,
                    profileSpriteName, oldProfileSpriteName);
        }
    };
    static const SkinData* OfPicture(const std::string& profilePicture); // that shows him in it

    // Saved as "mk_npcskin". Who wears something keeps it as it was when he put it on, whatever is known of it today.
    static constexpr const char* ReadError = "ReadStream error in NpcSkinManager";
    template <class Archive> void Fields(Archive& archive) {
        archive.Version(std::uint8_t(1));
        archive.Array(nowSkinDic);
        archive.Array(ownSkins);
        archive.Array(waitClickSkin);
    }

    // ---- Nothing uses it yet
    // A neighbour's profile icon, "AlbumMan1", in what he wears now. The player's own first picture has this name, too,
    // and stays as it is.
    static std::string TryFindChangeProfile(const std::string& profileName);

private:
    static std::string Dressed(const std::string& picture);
    std::map<std::string, SkinData> nowSkinDic; // by neighbour
    std::vector<std::string> ownSkins, waitClickSkin;
};
