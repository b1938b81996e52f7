#pragma once
#include "ui/Icons.h"
#include "ui/Parts.h"
#include "ui/PopupUIBase.h"

// The base of panels that say a few words, and of those that hand over a prize: a window as high as what it says, a
// picture standing on it perhaps, and the answers on its lower edge.
//     void InitPanel() override {
//         AddMessage({.title = "Level 15!", .look = Look::Sun, .picture = "CH3_A", .isPrize = true});
//         AddAnswer("btn", Look::Leaf, "Collect", [this] { Take(); });
class MessagePanel : public PopupUIBase {
public:
    void CloseBtnClickedEvent() override;

protected:
    struct Message {
        std::string title, text;
        Look look = Look::Coral;
        std::string picture;  // a thing, or an icon
        bool isPrize = false; // which stands in rays of light
        float more = 0;       // height of what else the panel shows, below the text
        bool hasCross = true; // without it only the answers close the panel
    };
    // Gives the room for more.
    Rect AddMessage(const Message& message);
    // One button beside the others. A tap does what it is for, then closes the panel.
    PushButton& AddAnswer(std::string name, Look look, std::string text, std::function<void()> call = {});
    PriceButton& AddAnswer(std::string name, const PrefabItem& price, std::function<void()> call = {});
    // Then a tap only does what the answer is for.
    void SetStaysOpen(bool on) { staysOpen = on; }
    // After one was hidden or shown again, or says something else.
    void LayAnswers();

    Ref<Label> label_DescUp;

private:
    void Answer(PushButton& button, std::function<void()> call);
    bool hasCross = true, staysOpen = false;
    Rect window;
    std::vector<Ref<PushButton>> answers;
};
