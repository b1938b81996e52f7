#include "engine/widgets/Views.h"
#include "foundation/Clock.h"
#include "foundation/Game.h"
#include "foundation/Terms.h"
#include "play/driver/GamePlay.h"
#include "ui/Parts.h"
#include "ui/UIManager.h"
#include <regex>

namespace {
// All that stands in a panel, but for what time writes there.
std::vector<std::string> TextsOf(GamePlay& play, const PopupUIBase& panel) {
    std::vector<Ref<ScrollView>> lists; // what lies hidden in them has no texts yet
    panel.GetObject().AllInChildren(lists);
    for (const auto& list : lists) list->ResetPosition();
    play.Frames(1);
    std::vector<Ref<Label>> labels;
    std::vector<Ref<Button>> buttons;
    panel.GetObject().AllInChildren(labels);
    panel.GetObject().AllInChildren(buttons);
    std::vector<std::string> texts;
    for (const auto& label : labels) texts.push_back(label->Text());
    for (const auto& button : buttons)
        if (button->size.x > 0) texts.push_back(button->caption.text); // else no finger finds it
    static const std::regex clock(R"(\d+ ?([:hmsd]\d*)+)");
    for (std::string& text : texts) text = std::regex_replace(text, clock, "*");
    for (const std::string& comesLater : {std::string(), Say("screen.continue")}) std::erase(texts, comesLater);
    std::ranges::sort(texts);
    return texts;
}

// Whatever changes while a panel is open, double days end, a new one begins, an event is over, purchases are locked: it
// shows what it would if he opened it just now.
TEST(Shown, OpenPanelsAreAsTrueAsNewOnes) {
    constexpr double day = 86400;
    GamePlay play;
    play.Boot();
    const DateTime now = Clock::UtcNow();
    play.Service("remote.black_friday_time", Json(Json::Object{{"black_friday_start_time", (now - day).ToString()},
                                                               {"black_friday_end_time", (now + day).ToString()}})
                                                 .Write());
    play.Restart();
    play.Set("level", "12");
    play.Set("event", "event_panda");
    play.Wait(3);
    play.ClosePanels();
    const auto open = [&](const std::string& name) {
        const Ref<PopupUIBase> panel = UIManager::OpenUIPanel(name, UILayer::Normal, ShowUIType::AddFirst, false);
        play.Wait(1);
        return panel;
    };
    struct Change {
        const char* what;
        std::function<void()> happens;
    };
    const Change changes[] = {
        {"the last double day ends", [&] { play.Sleep(2 * day); }},
        {"the event is over", [&] { play.Sleep(7 * day); }},
        {"purchases are locked",
         [] {
             *Game::NoPurchaseModeOn = true;
             UIManager::OnWorldChanged->Raise();
         }},
    };
    std::vector<std::string> names;
    for (const std::string& name : Templates::Names())
        // The tasks of the day keep their order while they are looked at.
        if (name.starts_with("UIPanel_") && name != "UIPanel_DailyObjectives") names.push_back(name);
    for (const Change& change : changes) {
        SCOPED_TRACE(change.what);
        for (const std::string& name : names) open(name);
        change.happens();
        play.Wait(2);
        std::map<std::string, std::vector<std::string>> shown;
        for (const Ref<PopupUIBase>& panel : std::vector(UIManager::OpenPanels()))
            shown[panel->PrefabName()] = TextsOf(play, *panel);
        UIManager::CloseAllUI();
        play.Wait(1);
        for (const auto& [name, texts] : shown)
            if (const Ref<PopupUIBase> panel = open(name)) EXPECT_EQ(texts, TextsOf(play, *panel)) << name;
        UIManager::CloseAllUI();
        play.Wait(1);
    }
}
} // namespace
