/*
 * Shows one neighbour: his portrait and name, and below them his coats, a text, or the things that
 * lead to him. Set throws the old page away and builds a new one from the states in the chain;
 * self and isDressing outlive that, the widgets don't. Taps change the state first and then call
 * onChanged, through which the owner is expected to call Set again. Set has to run before Unlock,
 * which reads the chain, and onChanged must be filled before anything is tapped, as it is called
 * unchecked.
 */
#include "books/UI_Book_CharacterContainer.h"
#include "books/PlayerCharacterData.h"
#include "books/UI_Book_Item.h"
#include "definitions/MatchObjectDefinition.h"
#include "engine/Quiet.h"
#include "foundation/Terms.h"
#include "hud/MainScreen.h"
#include "objects/ItemsDiscovered.h"
#include "persistence/Commit.h"
#include "ui/AudioManager.h"
#include "ui/FaceCard.h"
#include "ui/Toast.h"

using enum DiscoveryItemStateID;

void UI_Book_CharacterContainer::Set(const DiscoveryChain::Members& chain) {
    // Another neighbour starts without the wardrobe, while a refresh of the same one leaves it
    // open. An empty self is let through, so that ShowCoats also works before the first Set.
    if (!self.empty() && self != chain) isDressing = false;
    self = chain;
    const MatchObjectDefinition& npc = *self.back();
    const bool isHome = npc.DiscoveryState == Discovered;
    coats = NpcSkinManager::CoatsOf(npc.PrefabName);
    // A single coat leaves nothing to choose, so the button needs two.
    const bool hasCoats = coats.size() > 1;

    // The list of items goes together with the page: ChangeIn and Unlock read it and must not meet
    // widgets of the old one.
    if (page) Scene::Instance().Destroy(page->GetObject());
    bookItems.clear();
    page = Add<Panel>("page", Area().Moved(0, 3));
    Rect room = page->Area().Inside(24);
    Rect below = room.CutBottom(264);
    AddPortrait(room);
    page->Add<Ribbon>("label_Title", {{0, room.Bottom() - 6}, {room.Width() - 110, Ribbon::Height - 14}},
                      isHome ? Look::Leaf : Look::Off, isHome ? npc.ChainName() : Say("piece.name.NPC_Locked"))
        .caption.style.size = 40;
    if (hasCoats) {
        RoundButton& button =
            page->Add<RoundButton>("skinButton", room.AtRight(112).AtTop(112), isDressing ? "icon_Book" : "icon_Coat");
        button.SetDot(std::ranges::any_of(coats, &NpcSkinManager::Coat::isNew) ? "!" : "");
        button.onClick = [this] {
            isDressing = !isDressing;
            // The chain equals itself, so Set keeps the flag that was just turned.
            Set(self);
        };
    }
    // Left free for the name ribbon, which reaches over the seam between the two parts.
    below.CutTop(70);
    const auto hasOne = [this](DiscoveryItemStateID state) {
        return Contains(self, state, &MatchObjectDefinition::DiscoveryState);
    };
    // The text is for one who is home with no gift waiting, or of whom nothing is found or waiting
    // yet. Someone at home with one unopened gift still gets his things, and so does a stranger
    // with two of them found.
    if (hasCoats && isDressing)
        AddCoats(below);
    else if (!hasOne(JustDiscoveredAndUnlockable) && (isHome || !hasOne(Discovered)))
        AddStory(below);
    else
        AddPieces(below);
}
void UI_Book_CharacterContainer::AddPortrait(Rect room) {
    const MatchObjectDefinition& npc = *self.back();
    const bool isHome = npc.DiscoveryState == Discovered;
    const float side = std::min(room.Width(), room.Height() - 20);
    // Needs the coats that Set has just fetched. If none is worn, his usual picture is taken.
    const auto worn = std::ranges::find(coats, true, &NpcSkinManager::Coat::isOn);
    Button& portrait = page->Add<Button>("sprite_CharacterIcon", room.Middle(side, side));
    sprite_CharacterIcon = portrait;
    Thing& figure = portrait.Add<Thing>("drawnObject_MainIcon", portrait.Area(),
                                        worn == coats.end() ? npc.PrefabName + "_Dialog" : worn->picture);
    figure.alignToBottom = true;
    figure.hasGlow = isHome;
    if (isHome) return;
    figure.tint = {.look = Tint::Look::Outline};
    if (npc.DiscoveryState == JustDiscoveredAndUnlockable) {
        const auto fade = [](Object& shape, float t) {
            // At full liveliness the figure goes from 0.2 to fully visible; at zero it stays fully
            // visible.
            shape.SetAlpha(1 - 0.8f * (1 - t) * Quiet::Liveliness()); // while nobody touches anything, it stays
        };
        Tweens::New(figure).Unscaled().Append(figure.GetObject(), 1, fade, InOutSine).Loop(-1, true);
        UI_Book_Item::AddGift(portrait, portrait.Area().Middle(190, 190));
    } else
        portrait.Add<Label>("character_quest", portrait.Area(), "?", Skin::Light(150, Look::Off));
    // Set for anyone not yet home. Unlock itself turns away those who aren't waiting to be
    // greeted.
    portrait.onClick = [this] { Unlock(); };
}
void UI_Book_CharacterContainer::AddStory(Rect room) {
    const bool isHome = self.back()->DiscoveryState == Discovered;
    page->Add<Label>("label_Info", room.Inside(8, 0),
                     Say("piece.description." + (isHome ? self.back()->PrefabName : "NPC_Locked")), Skin::Dark(30));
}
// Not while a finger is on one of them: the page is made anew, and the tap would be lost.
void UI_Book_CharacterContainer::ChangeIn(float seconds) {
    // A pressed widget puts the change off by 0.05 seconds at a time until the finger is gone. The
    // wait hangs on this container and not on the page, which may be replaced meanwhile.
    Tweens::After(GetObject(), seconds, [this] {
        constexpr float soon = 0.05f;
        const auto isPressed = [](const Ref<Widget>& one) { return one && one.As<TouchArea>()->Pressed(); };
        if (isPressed(sprite_CharacterIcon) || std::ranges::any_of(bookItems, isPressed)) return ChangeIn(soon);
        onChanged();
    });
}
// His things lead to him.
void UI_Book_CharacterContainer::AddPieces(Rect room) {
    constexpr float sparks = 0.7f; // seconds: as long as the opened gift is seen to go
    constexpr float end = 96;      // units: for himself
    room = room.Inside(-16, 0);
    // The last of the chain is he himself and gets the end piece. In 800 units, four things take
    // (800 - 96) / 4 = 176 each; two would get 352 and are held to 180.
    const float things = float(self.size() - 1), width = std::min((room.Width() - end) / things, 180.f);
    room = room.Middle(width * things + end, UI_Book_Item::Height);
    for (std::size_t i = 0; i + 1 < self.size(); ++i) {
        UI_Book_Item& item = page->Add<UI_Book_Item>("UI_Book_Item" + std::to_string(i), room.CutLeft(width));
        item.Set(*self[i], i == 0);
        // The change waits, since making the page anew at once would take the burst away with the
        // item.
        item.onOpened = [this] { ChangeIn(sparks); };
        // Added in the order of the chain, so that an index means the same thing in both; Unlock
        // counts on it.
        bookItems.push_back(item);
    }
    // Without the strip for words, so that the arrow and his picture stand level with the pictures
    // of the things.
    room = room.AtTop(UI_Book_Item::Height - UI_Book_Item::WordsHeight);
    room.CutRight(10);
    page->Add<Label>("icon_Arrow", room.AtLeft(0).Middle(40, 80), "›", UI_Book_Item::Arrow);
    Pane& last = page->Add<Pane>("last_ubi", room.AtRight(end - 22).Inside(0, 12), Skin::Style(Look::CardPass));
    last.Add<Thing>("icon_Character", last.Area().Moved(0, 3).Middle(0.7f * end, 0.7f * end),
                    self.back()->PrefabName + "_Dialog")
        .tint = {.look = Tint::Look::Outline};
}
void UI_Book_CharacterContainer::AddCoats(Rect room) {
    constexpr Vec2 card{168, 176};
    // Three coats take 3 * 168 units and two gaps, in the middle of the room.
    room = room.Middle(float(coats.size()) * (card.x + Skin::Cards) - Skin::Cards, card.y);
    for (const NpcSkinManager::Coat& coat : coats) {
        FaceCard& slot = page->Add<FaceCard>("UI_SkinSlot_" + coat.skinName, room.CutLeft(card.x, Skin::Cards));
        slot.Show({.picture = coat.picture, .isChosen = coat.isOn, .isLocked = !coat.isHave, .isNew = coat.isNew});
        // The coat is captured as a copy, because Set replaces the list it comes from.
        slot.onClick = [this, coat] {
            if (!coat.isHave)
                return void(Toast::ShowScreenTipFlyTip(Say("Obj/XmasPack/SkinTips"), InfoTextColorID::Red));
            NpcSkinManager::ChangeSkin(self.back()->PrefabName, coat.skinName);
            onChanged();
        };
    }
}

void UI_Book_CharacterContainer::Unlock() {
    const std::string& npc = self.back()->PrefabName;
    if (self.back()->DiscoveryState != JustDiscoveredAndUnlockable) return;
    // Each gift flies from its own thing, if that is seen.
    for (std::size_t i = 0; i < self.size(); ++i) {
        // Things that were never found are raised to waiting first, so that they are opened along
        // with the others.
        if (!self[i]->IsDiscovered()) self[i]->DiscoveryState = JustDiscoveredAndUnlockable;
        // With five in the chain there are four items, so the fifth, he himself, starts from the
        // portrait. While his coats are shown there are no items, and all gifts start there.
        const Ref<Widget> from = i < bookItems.size() ? bookItems[i] : sprite_CharacterIcon;
        UIHelper::OnLockObjectDefinition(*self[i], UIPoint(from->GetObject().World().position.XY()));
    }
    PlayerCharacterData::AddCharacterAvatorList(npc);
    Commit();
    MainScreen::Refresh();
    AudioManager::Play(AudioPlayID::BookGiftBreak);
    // Comes last and once: it leads to a new page, and the loop above still needs the old widgets
    // for its places.
    onChanged();
}
