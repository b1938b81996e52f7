/*
 * Draws each frame of a running game and measures how much processor time it took. FrameBegins
 * takes the time, FrameEnds takes it again before and after drawing, and books a slow frame under
 * what was on the screen. The canvas is made in the first frame and kept for later ones. Slow
 * turns what was gathered into text and changes nothing.
 */
#include "play/driver/GameWindow.h"
#include "engine/Screen.h"
#include "foundation/Game.h"
#include "game/GameLoop.h"
#include "tutorial/UI_TutorManager.h"
#include "ui/UIManager.h"
#include <ctime>

namespace {
constexpr double TooLate = 1000 / 60.;

// Milliseconds that this thread has worked: a machine that is busy with other things makes no frame slower.
double Worked() {
    timespec time{};
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
    return double(time.tv_sec) * 1000 + double(time.tv_nsec) / 1e6;
}
// The level, then the first open panel; a running lesson is named only when no panel is open.
std::string OnScreen() {
    std::string text = Game::CurrentLevelID();
    for (const Ref<PopupUIBase>& panel : UIManager::OpenPanels())
        if (panel) return text + " " + panel->GetObject().Name();
    const std::string lesson = UI_TutorManager::Running();
    return lesson.empty() ? text : text + " lesson " + lesson;
}
} // namespace

void GameWindow::Open() {
    const auto [width, height] = std::pair(Screen::Instance().width, Screen::Instance().height);
    screen = Bitmap(width, height);
    canvas = std::make_unique<SdlCanvas>(width, height, [this](const Bitmap& picture, const auto& changes) {
        // Only the changed areas are copied, so the screen keeps the rest from earlier frames.
        for (const PixelArea& area : changes)
            for (int y = area.top; y < area.bottom; ++y)
                std::copy_n(picture.Row(y) + area.left, area.Width(), screen.Row(y) + area.left);
    });
}

void GameWindow::FrameBegins() {
    if (!canvas) Open();
    // The canvas keeps its first size, so the game's screen is set to it again before each frame.
    Screen::Instance().width = canvas->Width();
    Screen::Instance().height = canvas->Height();
    start = Worked();
}
void GameWindow::FrameEnds() {
    // Without a start there is nothing to measure: the frame is neither drawn nor counted.
    if (!start) return;
    const double stepped = Worked();
    GameLoop::Draw(*canvas);
    canvas->Show();
    const double end = Worked();
    const double begun = *std::exchange(start, std::nullopt);

    ++frames;
    const std::string now = OnScreen();
    if (end - begun > TooLate) {
        // Begun at 100, stepped at 112, ended at 118: 18 ms is too long, and 12 for the step
        // against 6 for the picture blames the step.
        const bool isStep = stepped - begun > end - stepped;
        Cause& cause =
            slow[(isStep ? "step, " : "picture, ") + (before == now ? "in " + now : "from " + before + " to " + now)];
        ++cause.count;
        // The count was raised just before and is carried over; only the length and the moment are
        // replaced.
        if (end - begun > cause.longest) cause = {cause.count, end - begun, Clock::Source().Elapsed()};
    }
    before = now;
}

std::string GameWindow::Slow() const {
    std::vector<std::pair<std::string, Cause>> causes(slow.begin(), slow.end());
    std::ranges::sort(causes, std::greater(), [](const auto& cause) { return cause.second.longest; });
    int count = 0;
    for (const auto& [what, cause] : causes) count += cause.count;
    std::string text = std::to_string(count) + " of " + std::to_string(frames) + " frames were slow";
    for (const auto& [what, cause] : causes)
        text += "\n  " + std::to_string(int(cause.longest)) + " ms, " + std::to_string(cause.count) +
                " times: " + what + ", second " + std::to_string(int(cause.at));
    return text;
}
