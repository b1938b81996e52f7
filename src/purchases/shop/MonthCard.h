#pragma once
#include "purchases/OfferPanel.h"
#include "ui/MessagePanel.h"

// The monthly basket: gems, energy and coins on thirty days. What it remembers is ShopSaveUnit.
namespace MonthCard {
void Install();
void OpenClaim();
} // namespace MonthCard

// It slides in from below, while stars come down from above.
class StarryPanel : public OfferPanel {
public:
    Routine ShowPopupTween() override;
    Routine HidePopupTween() override;

protected:
    void AddStars();

private:
    void Slide(bool comes);
    Ref<Widget> m_GO_Stars;
};

// Two sizes of it, and a few coins for whoever only looks. Its template is called UIPanel_BuyMonthCard.
class UIPanel_MonthCard : public StarryPanel {
public:
    struct Data {
        OfferLook offer;
        std::vector<Pack> packs;
        RewardItem free; // of today; none once it was taken
        std::function<void(const Rewards::From&)> takeFree;
    } data;
    void InitPanel() override {
        AddStars();
        room = AddOffer(data.offer, Wide);
    }
    void OnRefresh() override;

private:
    Rect room;
};

// What the basket brings today, and its thirty days.
class UIPanel_MonthCard_Claim : public StarryPanel {
public:
    enum class Day : std::uint8_t { Claimed, Missed, Today, Coming };
    struct Data {
        OfferLook offer;
        DateTime next; // when the next one comes, if there is one
        std::vector<RewardItem> rewards;
        std::vector<Day> days;
        std::function<void(const Rewards::From&)> claim; // today's
        std::function<void()> closed;
    } data;
    void InitPanel() override;
    void OnRefresh() override;
    void OnRemove() override {
        if (data.closed) data.closed();
    }

private:
    Rect room;
};

// What a month has brought.
class UIPanel_MonthCard_End : public MessagePanel {
public:
    struct Data {
        std::string picture;
        int collected = 0, days = 0;
        std::vector<RewardItem> rewards; // of all days
        std::function<void()> buy;       // leads to a new one
    } data;
    void InitPanel() override;
};
