#pragma once
#include "definitions/RewardItem.h"
#include "foundation/TimeWindow.h"
#include "levels/AreaView.h"
#include "ui/PopupUIBase.h"

// Where the player can go, now or soon: a card for each area.
class UIPanel_Travel : public PopupUIBase {
public:
    struct AreaInfo {
        std::string levelId;
        std::string title, desc; // terms
        AreaLook look;
        RewardTargetType owed = RewardTargetType::Garden; // what balloons bring there
        int level = 1;                                    // of the player, from which he may go there
        const char* locked = "eventnpc.title.unlocktips"; // says so, with the level and the area's name
        const char* asleep = nullptr;                     // until then, in place of the description
        const char* preview = nullptr;                    // a panel that tells more to whoever taps its picture then
        std::optional<TimeWindow> when = {};              // none: always
        std::string sign = {}; // a picture of what waits there, too; the button doesn't hop for it
    };
    // Each feature enters its own. Of what comes and goes there may be none just now.
    static void AddArea(AreaInfo area);
    static void AddArea(std::function<std::optional<AreaInfo>()> area);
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
    void Go(const AreaInfo& area);
    void SetOut(const std::string& levelId);
    void LookAgain();
    bool readyGo = false;
};
