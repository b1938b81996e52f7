#pragma once
#include "objects/TimedJob.h"
#include "ui/MessagePanel.h"

// What can be done about a thing that is at work: skip the rest, shorten it by a film, give it up. It closes with the
// job.
class UIPanel_JumpTimePopup : public MessagePanel {
public:
    struct Data {
        Ref<TimedJob> job;
    } data;
    void InitPanel() override;
    void Update() override;

private:
    // What it shows; laid out anew whenever that has changed.
    struct Offer {
        PrefabItem price;
        std::optional<TimedJob::Film> film; // none: it would not help
        bool operator==(const Offer&) const = default;
    };
    Offer Now() const;
    void Show(const Offer& offer);

    Offer shown;
    bool hasAD = false;
    Ref<PriceButton> btn_Func;
    Ref<PushButton> btn_AD, btn_Stop;
    Ref<Label> label_ADText;
};
