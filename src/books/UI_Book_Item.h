#pragma once
#include "definitions/DiscoveryChain.h"
#include "engine/Sequence.h"
#include "ui/Parts.h"

// One thing of a chain: itself, a gift as long as the player hasn't looked at it, or the shape of what is to come.
class UI_Book_Item : public Button {
public:
    static constexpr float Height = 190, WordsHeight = 58;
    // As the pages of the album show it: with its name from the beginning, and the share of its room that it fills.
    struct OnPage {
        float share = 1;
        bool isNamed = false;
    };
    void Set(const MatchObjectDefinition& thing, bool isFirst, OnPage how);
    void Set(const MatchObjectDefinition& thing, bool isFirst) { Set(thing, isFirst, {}); }
    std::function<void()> onOpened;
    bool HasGift() const;
    bool Feels(PixelPoint) const override { return HasGift(); }
    void Click() override;
    void Draw(const Brush& brush) override;

    // A present that wants to be opened.
    static Widget& AddGift(Widget& to, const Rect& place);
    static constexpr TextStyle Arrow{.size = 54, .colour = Rgb(0xD9AE72)}; // before all but the first

private:
    const MatchObjectDefinition* self = nullptr;
    void Unwrap();
    bool icon_Arrow = false, questionIcon = false;
    OnPage how;
    Ref<Widget> icon_GiftBox;
    Ref<Sequence> giftBoxTween; // while the box that was opened is still there
};

// A chain, from the first thing to the last, and how much of it is known.
class UI_Book_ItemContainer : public Pane {
public:
    UI_Book_ItemContainer() : Pane(Skin::Style(Look::Card)) {}
    static float HeightOf(const DiscoveryChain::Members& chain);
    void Set(const DiscoveryChain::Members& chain, const std::function<void()>& onOpened);

    const MatchObjectDefinition* First() const { return first; }
    void OpenNext(); // its next gift, if there is one

private:
    std::vector<Ref<UI_Book_Item>> items; // also those that only a longer chain needs
    const MatchObjectDefinition* first = nullptr;
};
