#pragma once
#include "purchases/OfferPanel.h"

// Where energy comes from: for money, for coins, for a film, and by luck.
class UIPanel_EnergyShop : public OfferPanel {
public:
    struct Data {
        std::vector<Pack> packs; // up to four
        DateTime refresh;        // when coins buy as much as in the morning again; none while they do
        int pointAt = 0;         // a new player is led to this one, from 1 on
    } data;
    static Data Now();
    // The player looks for energy on an island where coins buy little of it by now: its own offer may help.
    inline static PerRun<Signal<>> OnDear;

    void InitPanel() override;
    void OnRefresh() override;
    void OnOpened() override;

private:
    Rect room;
    std::size_t laid = 0; // so many packs have their places
};

// One of the cells is scratched free, and what lies below is the player's.
class UIPanel_ScratchCard : public OfferPanel {
public:
    static constexpr int Cells = 9, Unknown = -1;
    struct Data {
        OfferLook offer;
        std::vector<int> cells; // the energy below; 0: nobody has looked yet
        bool isUsed = false;    // one each time
        // What is there is his, and flies from there.
        std::function<void(int, const Rewards::From&)> scratch = [](int, const Rewards::From&) {};
    } data;
    static Data Now();
    void InitPanel() override;
    void OnRefresh() override;
    void OnShowBegin() override;
    void Update() override;
    Routine HidePopupTween() override;

private:
    void Slide(Vec3 from, Vec3 to, float seconds);
    Rect room;
    Ref<Object> hero;
    Vec3 place; // where he stands
};
