#pragma once
#include "definitions/RewardItem.h"
#include "purchases/OfferPanel.h"
#include "ui/MessagePanel.h"

// A picture that the server has; until it is there something turns.
class RemotePicture : public Sprite {
public:
    void Load(const std::string& url, const std::string& missing = "icon_gift");

private:
    std::string wanted;
};

// Another game by the same makers, as a postcard, with a present for whoever tries it.
class UIPanel_CrossPromotion : public OfferPanel {
public:
    struct Data {
        std::string name, picture; // where that is
        std::vector<RewardItem> rewards;
        Countdown::How time;
        bool isInstalled = false, isClaimed = false;
        std::function<void(const Rewards::From&)> claim = [](const Rewards::From&) {};
        std::function<void()> openStore = [] {};
    } data;
    static void Install();
    // The player is far enough, and all is there that the panel needs.
    static bool IsReady(const std::string& package);

    void InitPanel() override;
    void OnOpened() override; // he may come back from the store, and have it
    void OnRefresh() override;
};

// All of them.
class UIPanel_MoreGame : public PopupUIBase {
public:
    struct Game {
        std::string name, banner;
        std::function<void()> openStore;
    };
    struct Data {
        std::vector<Game> games;
    } data;
    void InitPanel() override;
};

// Leaving already? One of them stands there too, another one each time.
class UIPanel_QuitPopup : public MessagePanel {
public:
    struct Data {
        std::function<void()> quit = [] {};
        UIPanel_MoreGame::Game game;
    } data;
    static void Open(std::function<void()> quit);
    void InitPanel() override;
};
