#pragma once
#include "books/NpcSkinManager.h"
#include "definitions/DiscoveryChain.h"
#include "ui/Parts.h"

// The neighbour that is chosen in the album: who it is, what is still missing until he comes home, and his clothes.
class UI_Book_CharacterContainer : public Pane {
public:
    UI_Book_CharacterContainer() : Pane(Skin::Style(Look::Card)) {}
    std::function<void()> onChanged;
    void Set(const DiscoveryChain::Members& chain);
    void ShowCoats() { isDressing = true; }
    // He is greeted, with the gifts of all his things. Nothing happens when he isn't new.
    void Unlock();

private:
    void AddPortrait(Rect room);
    void AddStory(Rect room);
    void AddPieces(Rect room);
    void AddCoats(Rect room);
    void ChangeIn(float seconds);
    DiscoveryChain::Members self;
    std::vector<NpcSkinManager::Coat> coats;
    bool isDressing = false;
    Ref<Panel> page;
    Ref<Widget> sprite_CharacterIcon;
    std::vector<Ref<Widget>> bookItems; // his things, as far as they are seen
};
