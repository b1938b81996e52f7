#pragma once
#include "engine/Signal.h"
#include "ui/MessagePanel.h"

// How the player likes the game. Annika asks him once, when the land opens by which he knows it well. Whoever gives all
// stars is led to the store; of the others she would like to know more.
class Opinions {
public:
    static void Install();
    // He comes to the store by himself: then he needn't be asked any more.
    static void Rate();

    // ---- Nothing uses these yet
    // Letters by mail, in builds that name an address. The player writes on where the text ends.
    static void SendFeedbackEmail_General(const std::string& subject);
    static void SendFeedbackEmail_Negative();
    inline static PerRun<Signal<>> Event_EmailNegativeFeedbackRequested; // begins the second
};

class UIPanel_Evaluate : public MessagePanel {
public:
    void InitPanel() override;
    void OnOpened() override;
    Routine HidePopupTween() override;

private:
    void SetScore(int to);
    int score = 5;
    std::vector<Ref<Sprite>> stars;
    Ref<PushButton> btn_Func;
    Ref<Widget> tween_transform;
};

// What would be better: a letter, with the stars that he gave.
class UIPanel_Feedback : public MessagePanel {
public:
    struct Data {
        int score = 1;
    } data;
    void InitPanel() override;

private:
    void Send(const std::string& letter) const;
};
