#pragma once
#include "definitions/Catalogue.h"
#include "definitions/Rewards.h"
#include "ui/Parts.h"

// Things that are given together, and how it stands with them.
struct Pack {
    enum class State : std::uint8_t { Plain, Ready, Premium, Locked, Taken };
    std::string name, note;
    std::string picture;                         // above what lies in it, if it has one of its own
    std::vector<RewardItem> rewards;             // of what the store doesn't sell: a product says itself what it holds
    std::map<std::string, std::string> pictures; // of some of them, by their names, where they have their own
    State state = State::Plain;
    std::string taken;             // what it says in the button's place when it was: "Claimed". None: it has a tick
    std::string worth;             // so many times its price, as ValueStar tells it: "2x"
    std::string value;             // other praise: "+5"
    std::string mark;              // a picture in its corner
    Countdown::How time;           // until it goes, or until it comes
    std::string until;             // over its clock: "Changes in"
    std::optional<float> progress; // as long as it isn't earned
    std::string count;             // of that: "7/12"
    std::string dot;               // "!", or a number

    PremiumCurrencyPackDefinition product; // a pack of the store has its price there, and is bought by a tap
    PrefabItem price;                      // others cost this
    std::string button;                    // or say that: "Collect"
    Look buttonLook = Look::Leaf;
    std::function<void()> take; // charges the price or shows the film, and gives all of it; of a locked one: says why
    std::function<void(const Rewards::From&)> takeFrom; // in its place, for who lets it fly out of the card's button
    bool leavesPicture = false;                         // it flies out of that, and not of the button

    bool IsSold() const { return !product.OrvelID.empty(); }
    std::vector<RewardItem> Items() const;
};

class PackCard : public GoodsPane {
public:
    void Set(Pack pack);

protected:
    void Lay() override;

private:
    float LayStar(Rect& room); // gives how much of the upper edge it takes
    Pack pack;
    Ref<class Contents> contents;
    Ref<class ValueStar> star;
};

// What lies in a pack, each with its number, as large as fits: in a row or in two, or as a line of text.
class Contents : public Widget {
public:
    static constexpr float LineHeight = 60;
    void Set(const std::vector<RewardItem>& rewards, const std::map<std::string, std::string>& pictures = {});
};

// Money by its amount, things as "x3".
std::string NumberOf(const RewardItem& reward);
// The same with its picture, within a text.
std::string Inline(const RewardItem& reward);
// Where a tag hangs like a flag, on the upper edge of a card or a button.
Rect FlagOn(const Rect& card, const std::string& text);
