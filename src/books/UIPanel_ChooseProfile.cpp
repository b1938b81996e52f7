/*
 * The panel shows the player's picture at the left and a grid of all pictures at the right.
 * Whether a picture is open, waiting or new is worked out from the discoveries, the event profiles
 * and the list of new names. A tap goes to Choose, which opens the book, tells how to get the
 * picture, or takes it and dresses the neighbour it shows. OnRefresh then brings the large picture
 * and the grid up to date.
 */
#include "books/UIPanel_ChooseProfile.h"
#include "books/EventProfileManager.h"
#include "books/NpcSkinManager.h"
#include "books/PlayerCharacterData.h"
#include "books/UIPanel_MergePellimarBook.h"
#include "definitions/MatchObjectDefinition.h"
#include "definitions/ProfileDefinition.h"
#include "foundation/Terms.h"
#include "hud/PipManager.h"
#include "motion/Tween.h"
#include "persistence/Commit.h"
#include "persistence/Player.h"
#include "ui/GardenName.h"
#include "ui/Toast.h"

namespace {
using enum ProfileDefinition::ProfileUnlockType;

// Event pictures ask only the event profiles, and those of type Unlock are open from the start.
// The others need their thing to be discovered, and stay locked if no such thing is defined.
bool IsOpen(const ProfileDefinition& picture) {
    if (picture.unlockType == Event) return EventProfileManager::IsUnlockProfile(picture.iconName);
    const auto* thing = MatchObjectDefinition::GetDefinition(picture.unlockPrefab);
    return picture.unlockType == Unlock || (thing && thing->DiscoveryState == DiscoveryItemStateID::Discovered);
}
// It comes with the present that lies at the thing in the album.
bool Waits(const ProfileDefinition& picture) {
    const auto* thing = MatchObjectDefinition::GetDefinition(picture.unlockPrefab);
    return thing && thing->DiscoveryState == DiscoveryItemStateID::JustDiscoveredAndUnlockable;
}
bool IsNew(const ProfileDefinition& picture) {
    return PlayerCharacterData::IsNew(picture.iconName) || PlayerCharacterData::IsNew(picture.unlockPrefab);
}
// What is to be done for it.
std::string HowToGet(const ProfileDefinition& picture) {
    // A thing that unlocks the picture is named in the hint. Without one, a skin's icon gets its
    // own hint and the rest share a general one.
    if (const auto* thing = MatchObjectDefinition::GetDefinition(picture.unlockPrefab))
        return Say("Script/HardIcon/tips1", thing->ChainName());
    return Say(NpcSkinManager::OfPicture(picture.iconName) ? "Obj/XmasPack/SkinTips" : "Script/HardIcon/tips2");
}
// A neighbour in other clothes stands beside himself.
std::vector<const ProfileDefinition*> AllPictures() {
    std::vector<const ProfileDefinition*> all;
    for (const ProfileDefinition* picture : ProfileDefinition::ProfileDefinitionList()) {
        const auto* skin = NpcSkinManager::OfPicture(picture->iconName);
        // For a picture that shows no skin this finds nothing, and it goes to the end. With own
        // icon, another, then the skin in the list, the result is own icon, skin, another. Two
        // skins of one neighbour end up in reverse order, as each goes directly behind him. His
        // own icon must come earlier in the list to be found.
        const auto own = std::ranges::find_if(
            all, [&](auto* other) { return skin && other->iconName == skin->oldProfileSpriteName; });
        all.insert(own == all.end() ? own : own + 1, picture);
    }
    return all;
}
// A saved name without a definition falls back to the first picture. That one is static because a
// reference to it is returned.
const std::string& Chosen() {
    static const std::string first = "AlbumMan1";
    const std::string& chosen = QZUserModel::Player::Instance().ProfilePicUrl;
    return ProfileDefinition::GetDefinition(chosen) ? chosen : first;
}
} // namespace

void UIPanel_ChooseProfile::Install() {
    Templates::Add<UIPanel_ChooseProfile>();
    PipManager::Add("btn_Profile", [] { return *PlayerCharacterData::canShowAvatorPip; });
}

void UIPanel_ChooseProfile::InitPanel() {
    Rect room = AddWindow({1560, 900}, Look::Sun, Say("screen.profile.title"));
    // The grid's function below reads this list by index, so it is filled first.
    all = AllPictures();
    const QZUserModel::Player& player = QZUserModel::Player::Instance();

    const Rect me = room.CutLeft(std::min(440.f, room.Width() * 0.3f), Skin::Padding);
    Container().Add<Box>("me", me, Skin::Style(Look::Card));
    const float side = me.Width() - 80;
    sprite_Profile = Container().Add<Sprite>("sprite_Profile", me.Moved(0, 84).Middle(side, side));
    const Rect below({me.centre.x, me.Bottom() + 176}, {me.Width() - 150, Ribbon::Height - 14});
    const Ribbon& ribbon = Container().Add<Ribbon>("ribbon", below, Look::Leaf, "");
    TextStyle letters = ribbon.caption.style;
    letters.size = 40;
    Container().Add<GardenName>("label_Name", below.Inside(26, 0), player.Name, letters);
    Container().Add<Label>("label_Level", me.AtBottom(110).Moved(0, 6),
                           "<sprite name=icon_Level>" + Say("common.message.level", player.curentLevel),
                           Skin::Dark(Skin::Value));

    Container().Add<Box>("inset", room.Inside(-8, -6), Skin::Style(Look::Inset));
    grid = Container().Add<FaceGrid>("grid", room, Vec2{150, 156}, [this](FaceCard& card, int i) {
        const ProfileDefinition& picture = *all[std::size_t(i)];
        // A picture with a waiting present is marked new although it may still be locked.
        // Otherwise only an open one can be new, so a name on the new list doesn't light up a
        // locked card.
        card.Show({.picture = picture.iconName,
                   .isChosen = picture.iconName == Chosen(),
                   .isLocked = !IsOpen(picture),
                   .isNew = Waits(picture) || (IsOpen(picture) && IsNew(picture)),
                   .badge = Waits(picture) ? "icon_gift" : ""});
        card.GetObject().SetName(picture.iconName);
        // The reference leads to the definition itself and not to a slot of the list, so the click
        // doesn't depend on the card's index.
        card.onClick = [this, &picture] { Choose(picture); };
    });
}
void UIPanel_ChooseProfile::Choose(const ProfileDefinition& picture) {
    // This comes before the lock is checked, since a waiting picture is usually not open yet and
    // would only get the hint. The panel closes only if the book did open.
    if (Waits(picture)) {
        if (UIPanel_MergePellimarBook::Open(picture.unlockPrefab)) UIManager::CloseUIPanel(*this, false);
        return;
    }
    if (!IsOpen(picture)) return void(Toast::ShowScreenTipFlyTip(HowToGet(picture), InfoTextColorID::Red));
    // The name of the thing and that of the icon both go, because IsNew accepts either.
    PlayerCharacterData::RemoveCharacterAvatorList(picture.unlockPrefab, picture.iconName);
    // Set before DressAs. If the old picture were still there, ChangeSkin would remember it as the
    // one to return to, although the player has just replaced it.
    QZUserModel::Player::Instance().ProfilePicUrl = picture.iconName;
    AutoCommit::Soon();
    NpcSkinManager::DressAs(picture.iconName);
    Refresh();
    Tween::PunchScale(sprite_Profile->GetObject(), "chosen", 0.6f, {0.15f, 0.15f});
}
// Having the panel open is enough to put out the pip on the main screen. The names stay on the
// list, so the cards keep their marks until they are tapped.
void UIPanel_ChooseProfile::OnRefresh() {
    *PlayerCharacterData::canShowAvatorPip = false;
    sprite_Profile->name = Chosen();
    grid->SetCount(all.size());
}
