#pragma once
#include "purchases/market/MarketManager.h"
#include "ui/Parts.h"
#include "ui/PopupUIBase.h"
#include "ui/UIManager.h"

// One thing that the market sells.
class UI_Market_CardItem : public GoodsCard {
public:
    void Set(const MarketManager::Product& product);

protected:
    void Lay() override;

private:
    void Explain();
    MarketManager::Product product;
    Ref<Label> amount;
};

// The market: its stalls, the goods on them, and when there will be others.
class UIPanel_Market : public PopupUIBase {
public:
    struct Data {
        bool onlyCoin = false;      // he lacks coins
        std::optional<TabType> tab; // none: where he was last
        std::string item;           // to be seen at once

        // ---- Nothing asks for these yet
        bool isADCardFirst = false; // on the stall that has something for a film; that stands at its end
        std::function<void()> closeEvent = {};
    } data;
    static void Open(Data data) { UIManager::OpenUIPanel<UIPanel_Market>(std::move(data)); }
    void InitPanel() override;
    void OnRefresh() override;
    void OnOpened() override;
    void OnHideEnd() override;
    void OnRemove() override {
        if (data.closeEvent) data.closeEvent();
    }
    void Update() override;
    void Reveal(const std::string& item); // on the stall that is open

private:
    void AddFoot(Rect foot);
    MarketManager::Products GoodsOn(TabType tab) const;
    bool HasGoods(TabType tab) const;    // something can be had there now
    bool HasGift(TabType tab) const;     // and for nothing
    std::vector<TabType> Stalls() const; // those that have something
    void ChooseTab();
    void AddTabs();
    void ShowTab();
    bool HasOtherGoods() const; // than it shows
    void ChangeGoods();
    void ShowDots();
    void AskReset();
    Rect tabRoom;
    std::vector<TabType> stalls;
    MarketManager::Products shown;
    Ref<TabRow> tabs;
    Ref<LongList<UI_Market_CardItem>> list;
    Ref<Label> label_CountDown, purse; // how much he has
    DateTime until;
    bool isChanging = false; // the old goods slide out of sight
    std::string gift;        // from a lesson
    inline static PerLevel<std::optional<TabType>> lastTab;
};
void InstallMarket();
