#pragma once
#include "orders/OrderPage.h"
#include "ui/Parts.h"
#include "ui/PopupUIBase.h"

class NPCObject;

// The order board: what the neighbours ask for and what can be done about it, all that they ever ask for, and the
// goods in the warehouse.
class UIPanel_Orders : public PopupUIBase {
public:
    struct Data {
        Ref<OrderPage> page;
    } data;
    // Somebody was tapped: he hands out what is finished, or the board opens with what he wants.
    static void OpenBy(const NPCObject& npc);

    void InitPanel() override;
    void OnRefresh() override;
    void OnRemove() override;
    void Update() override;
    // The goods fly into the dish of the order that is seen.
    void PlayMakeEffect();

private:
    void ShowOrders(Panel& page, Rect room);
    void ShowOrder(Panel& page, Rect room);
    void ShowButtons(Panel& page, Rect room);
    void Make();
    void GoOn();
    std::string Seen() const;
    Ref<TabRow> tabs;
    Ref<Panel> content; // of the tab that is chosen
    Rect room;
    Vec2 dishAt; // on the page
    std::vector<Vec2> goodsAt;
    std::string shown; // all that the board looks like by now
    double refreshedAt = 0;
    // The player's very first order, made while he looks on: until then an arrow shows him where to collect it.
    Ref<OrderPage> first;
    double firstUntil = 0;
};
