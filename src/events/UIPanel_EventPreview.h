#pragma once
#include "foundation/DateTime.h"
#include "levels/AreaView.h"
#include "ui/PopupUIBase.h"

class QZEventDefinition;

// An event that begins soon: where, what awaits him there, and when.
class UIPanel_EventPreview : public PopupUIBase {
public:
    struct Data {
        std::string name, message;
        AreaLook area;
        DateTime start;
    } data;
    static void Open(const QZEventDefinition& event);
    void InitPanel() override;
};
