/*
 * Draws a curtain that closes over the screen, runs the given action behind it and opens again.
 * EnterScene makes the panel and starts Change, a routine that goes through all steps and destroys
 * the panel at the end. Move tweens down between 0 and 1, and Draw reads it for the width of the
 * folds.
 */
#include "waiting/ui/UIPanel_SceneChange.h"
#include "engine/Screen.h"
#include "engine/Time.h"
#include "engine/widgets/Brush.h"
#include "engine/widgets/Touches.h"
#include "foundation/Game.h"
#include "ui/UIManager.h"

namespace {
constexpr float MoveTime = 0.5f;
const PerRun<Ref<UIPanel_SceneChange>> current;
} // namespace

void UIPanel_SceneChange::EnterScene(std::function<void()> action) {
    // A call while a curtain is up is dropped, together with its action.
    if (*current) return;
    const Rect all(Screen::UIWidth(), Screen::UIHeight);
    *current = Widget::Make<UIPanel_SceneChange>(UIManager::GetUIParent(UILayer::MostTop), "UIPanel_SceneChange", all);
    (*current)->StartRoutine((*current)->Change(std::move(action)));
}
Routine UIPanel_SceneChange::Change(std::function<void()> handleAction) {
    if (UIManager::HasUI()) {
        UIManager::CloseAllUI();
        co_await RealSeconds{0.5f};
    }
    Add<TouchArea>("mask", size * 3);
    Move(1);
    co_await RealSeconds{MoveTime};
    Guarded("UIPanel_SceneChange.EnterScene", handleAction);
    // Where no journey begins, nobody is locked in behind it.
    const double begun = Time::UnscaledNow();
    // The state may still be InLevel from the old area, and the next wait would then end at once.
    // So this one first lets the state change, for one second at most.
    co_await Until{[begun] { return Game::State() != GameStateID::InLevel || Time::UnscaledNow() > begun + 1; }};
    co_await Until{[] {
        return Game::State() == GameStateID::InLevel || Game::State() == GameStateID::InFriendCamp ||
               Game::State() == GameStateID::Error;
    }};
    co_await RealSeconds{0.25f};
    Move(0);
    co_await RealSeconds{MoveTime};
    Scene::Instance().Destroy(GetObject());
}
void UIPanel_SceneChange::Move(float to) {
    // Starts from where the curtain stands, in unscaled time like the waits in Change, so both
    // last equally long.
    Tweens::New(*this).Unscaled().Append(
        *this, MoveTime,
        [from = down, to](UIPanel_SceneChange& curtain, float t) { curtain.down = from + (to - from) * t; }, InOutQuad);
}
// Cloth in folds, from both sides.
void UIPanel_SceneChange::Draw(const Brush& brush) {
    constexpr Colour light = Rgb(0xC8453B), dark = Rgb(0xA93530);
    constexpr int folds = 10; // of each half
    // With a width of 1000, half is 502. Closed, a fold is 50.2 wide and the tenth ends at the
    // middle; with down at 0.5 it is 25.1, and the cloth ends 251 from the middle.
    const float half = size.x / 2 + 2, wide = half * down / folds;
    for (int i = 0; i < folds && down > 0; ++i)
        for (const float side : {-1.f, 1.f}) {
            const float from = side * (half - wide * float(i)), to = side * (half - wide * float(i + 1));
            const float high = size.y / 2;
            brush.Fill(Rect::Sides(std::min(from, to), -high, std::max(from, to), high), i % 2 ? dark : light);
        }
}
