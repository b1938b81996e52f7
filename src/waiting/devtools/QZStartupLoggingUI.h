#pragma once
#include "engine/widgets/Views.h"
#include "ui/Skin.h"

// For a start that is looked into; nothing uses it yet.
//
// Who plays, which version, and what the start does just now, in a line each.
class QZStartupLoggingUI : public Widget {
public:
    void Awake() override {
        const std::vector<Rect> lines = Area().Rows(3, 0);
        const auto add = [&](const char* name, const Rect& line) {
            return Ref<Label>(Add<Label>(name, line, "", Skin::OverMap(Skin::Note)));
        };
        UserIdLabel = add("UserIdLabel", lines[0]);
        VersionLabel = add("VersionLabel", lines[1]);
        LogLabel = add("LogLabel", lines[2]);
    }
    void DisplayUserId(const std::string& id) { UserIdLabel->SetText(id); }
    void DisplayAppVersion(const std::string& version) { VersionLabel->SetText(version); }
    void Log(const std::string& text) { LogLabel->SetText(text); }

private:
    Ref<Label> UserIdLabel, VersionLabel, LogLabel;
};
