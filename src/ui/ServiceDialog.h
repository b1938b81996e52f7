#pragma once
#include "bridge/ServiceQuestion.h"
#include "ui/Parts.h"

// What the device's services show over the game: a film, the store, a sign-in, a page to read. It is no panel of the
// game: it lies in front of all of them, and the world stands still as long as it is there.
class ServiceDialog : public Panel {
public:
    // The services' questions are answered here from now on.
    static void Install();
    explicit ServiceDialog(ServiceQuestion question) : question(std::move(question)) {}
    void Awake() override;
    void Update() override;

private:
    void ShowChoices();
    void Choose(int choice);
    ServiceQuestion question;
    Ref<Panel> container;
    Ref<ProgressBar> bar;
    Ref<Sprite> picture;
    Rect foot;
    float shown = 0; // seconds
};
