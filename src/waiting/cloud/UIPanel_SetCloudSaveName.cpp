#include "waiting/cloud/UIPanel_SetCloudSaveName.h"
#include "foundation/Clock.h"
#include "foundation/Terms.h"

void UIPanel_SetCloudSaveName::InitPanel() {
    const std::string now = Clock::LocalNow().ToGeneralString();
    const Rect place = AddMessage({.title = Say("screen.settings.account"), .look = Look::Sky, .more = Field::Height});
    Field& input = Container().Add<Field>("input", place, now);
    input.SetText(now);
    AddAnswer("saveBtn", Look::Leaf, Say("window.account.save")).onClick = [this, &input] {
        if (input.Text().empty()) return;
        if (data.saveCallback) data.saveCallback(input.Text());
        CloseBtnClickedEvent();
    };
}
