#pragma once
#include "rings/RingGame.h"
#include "ui/MusicManager.h"
#include "ui/PopupUIBase.h"

// A ring puzzle that is played: the rings, a cross to leave it, and for a new player a hand that shows how it goes.
class UIPanel_RingGame : public PopupUIBase {
public:
    struct Data {
        int level = 1;
        bool isPlayed = false, isTutor = false;
        bool mayQuit = true;
    } data;
    // What hangs on the rings, for each of so many.
    static std::vector<std::string> Icons(const Data& data, std::size_t count);

    const RingButtonGame::RingGame& Game() const { return *game; }

    void InitPanel() override;
    void CloseBtnClickedEvent() override;
    void OnOpened() override { MusicManager::PlayInstead("Background_Rings"); }
    void OnRemove() override;

private:
    void Solved();
    std::optional<RingButtonGame::RingGame> game; // it goes on when the panel is built anew
    bool isSolved = false;
};
