#pragma once
#include "definitions/RewardItem.h"
#include "ui/Parts.h"
#include "ui/UIManager.h"

// Where the player can go: a card for each area.
class UIPanel_Travel : public PopupUIBase {
public:
    struct AreaInfo {
        std::string levelId;
        const char *title, *desc; // terms
        std::string icon;
        RewardTargetType owed = RewardTargetType::Garden; // what balloons bring there
        int level = 1;                                    // of the player, from which he may go there
        const char* locked = nullptr;                     // says so, with the level
        std::function<bool()> open = {};                  // whether it is there now; none: always
    };
    // Each feature enters its own.
    static void AddArea(AreaInfo area);
    // Something that waits for the player in another area: a picture in the corner of its card. Now and then the button
    // that leads here hops for it.
    struct News {
        std::string levelId, picture;
        std::function<bool()> waits;
    };
    static void AddNews(News news);
    // Home is one of them.
    static int CountOpen();
    static void Install();

    void InitPanel() override;
    void CloseBtnClickedEvent() override;

private:
    void AddCard(const Rect& place, const AreaInfo& area);
    static void AddCorner(Pane& card, Rect room, const AreaInfo& area);
    void Go(const AreaInfo& area);
    bool readyGo = false;
};
