#pragma once
#include "purchases/PackCard.h"
#include "purchases/Stage.h"
#include "ui/UIManager.h"

// How all looks that is sold, or given for a film: on the left who offers it, what it is worth and until when; on the
// right a few words, what the player gets, and below it the button.
//     void InitPanel() override {
//         AddItems(AddOffer(data.offer), data.rewards);
//         AddButton<PriceButton>("btn_currency", data.price).onClick = [this] { Buy(); };
//     }
struct OfferLook {
    std::string title, text;
    std::string hero;     // a picture; people, "..._Dialog", are a little larger
    bool isAloft = false; // it floats
    Scenery scenery = Scenery::Meadow;
    Look look = Look::Coral;       // of the title
    std::string value, valueWords; // "3x", "value"; see ValueStar
    Countdown::How time;           // at its end the panel closes
    // How many times its price it is worth: "3", or "200%" more.
    void Praise(const std::string& times);
    // As other sheets write it: "More" 200, and anything else 3.
    void Praise(const std::string& type, const std::string& number) { Praise(type == "More" ? number + "%" : number); }
};

class OfferPanel : public PopupUIBase {
public:
    // If such a panel is open, it shows what is true now.
    template <class P> static void ShowWhatIsTrue() {
        if (const Ref<P> panel = UIManager::TryGetUI<P>()) panel->Refresh();
    }
    // The same, or it closes when nothing of its offer is left.
    template <class P> static void ShowWhatIsLeft(bool isLeft) {
        if (const Ref<P> panel = UIManager::TryGetUI<P>()) isLeft ? panel->Refresh() : UIManager::CloseUIPanel(*panel);
    }

protected:
    static constexpr Vec2 Wide{1500, 820}; // for several packs
    // The window. Gives all the room in it, below the title's height.
    Rect AddFrame(Vec2 wanted, Look look, std::string title);
    // The hero and his offer. Gives the room on the right, below the text.
    Rect AddOffer(const OfferLook& offer, Vec2 wanted = {1400, 760});
    // What it says there may have changed: how many are left.
    void ShowText(const OfferLook& offer);
    // Keeps the last line of a room for the buttons, and gives the rest.
    Rect LeaveFoot(Rect room);
    // Above that line: each thing on a card, in one row or in two.
    void AddItems(const Rect& room, const std::vector<RewardItem>& items, const std::string& pictureOfGems = "");
    static std::vector<Rect> ItemPlaces(Rect room, std::size_t count);
    // What its button does, the panel shows then.
    void ShowPack(PackCard& card, Pack pack);
    // Packs side by side; each is a PackCard of that name with its number.
    void ShowPacks(const Rect& room, const std::vector<Pack>& packs, const std::string& name = "pack_");

    // In that line, beside others perhaps. One of the same name is there already, and stays.
    template <class B, class... A> B& AddButton(const std::string& name, A&&... how) {
        B& button = Container().GetOrAdd<B>(name, foot, std::forward<A>(how)..., 42.f);
        if (!Contains(buttons, &button, [](auto& one) { return one.Get(); })) buttons.push_back(button);
        LayButtons();
        return button;
    }
    void LayButtons(); // after one was hidden or shown again
    // What a pack of the store costs; a tap buys it. One that was bought says so there.
    PushButton& ShowPrice(const PremiumCurrencyPackDefinition& pack, bool isBought = false);

    Rect stage; // what is free at the hero's feet

private:
    Rect foot;
    std::vector<Ref<PushButton>> buttons;
};
