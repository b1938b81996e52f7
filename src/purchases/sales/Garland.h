#pragma once
#include "purchases/OfferPanel.h"
#include "purchases/sales/CyclePack.h"

// Gifts in a row, with the buttons that take them. Whoever has them says how far the player is, and keeps that.
struct Garland {
    std::vector<CyclePack> gifts;
    int taken = 0;
    std::string saveID;               // how the names of those begin that are sold; their number follows
    DateTime end;                     // a film that began before brings its gift also after that
    std::function<bool(int)> canTake; // still, when the film is over
    std::function<void()> goOn;       // the next one is his: saved together with what it brings
    std::function<void()> refresh;    // and then
    std::vector<Pack> NextPacks() const;
    // One that was sold. An order may come when the player has gone on, or twice.
    void Paid(const PremiumCurrencyPackDefinition& pack) const;

private:
    Pack CardOf(int gift) const;
    void Take(int gift, const PrefabItem& price, const Rewards::From& from) const;
    void Seen(int gift, const Rewards::From& from) const;
};

// One lantern after the other, on a string: the first can be taken now.
class GarlandPanel : public OfferPanel {
public:
    struct Data {
        OfferLook offer;
        std::vector<Pack> packs; // the next ones
        int taken = 0;           // so many before them: when there is one more, it goes, and the others move up
    } data;
    void InitPanel() override;
    void OnRefresh() override;

private:
    void StartAnimation();
    std::vector<Rect> places;
    Pack first; // as it hangs there
    int shown = 0;
    bool isMoving = false;
};
