#pragma once
#include "purchases/ChestInfo.h"
#include "purchases/OfferPanel.h"

class DrawnObject;

// A chest that is sold for money: what it holds, what that is worth, and how long it stays.
class UIPanel_CountDownChest : public OfferPanel {
public:
    struct Data {
        Ref<DrawnObject> chest;
    } data;
    void InitPanel() override;

protected:
    // Gives the room for what it holds. None: the chest is gone.
    std::optional<Rect> AddChest();
    const ChestInfo* Info() const;
    // As many as he gets now: on some days everything counts double.
    std::vector<RewardItem> Shown(const std::vector<ChestInfo::Gift>& gifts) const;
};

// One to which the buyer adds gifts. It can be bought when he has chosen all of them.
class UIPanel_ChooseChest : public UIPanel_CountDownChest {
public:
    std::vector<int> chosen; // places in the chest's list
    void InitPanel() override;
    void OnRefresh() override;
    void OnRemove() override;

private:
    std::vector<Ref<PackCard>> places;
    Ref<PushButton> btn_Choose, btn_ReChoose, btn_Pay;
};

// The list that he chooses from, and above it what he has chosen.
class UIPanel_Choose : public PopupUIBase {
public:
    struct Data {
        std::vector<RewardItem> gifts;
        std::vector<int> chosen; // by their places above
    } data;
    void InitPanel() override;
    void OnRefresh() override;
    // However it is closed, what he has picked counts.
    void CloseBtnClickedEvent() override;

private:
    static constexpr int None = -1;
    void Tap(int gift);
    static void Move(Object& card, bool comes);
    std::vector<Ref<GoodsCard>> cards, places;
    std::vector<int> shown; // what lies in these
};
