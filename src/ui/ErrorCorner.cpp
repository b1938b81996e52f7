/*
 * Shows the latest error of the current run in a corner of the screen, in debug versions only.
 * Install makes the widget; Update rebuilds the caption only when the count of errors has changed.
 */
#include "ui/ErrorCorner.h"
#include "bridge/GameUtil.h"
#include "engine/Screen.h"
#include "ui/UIManager.h"

void ErrorCorner::Install() {
    if (!GameUtil::IsDebugVersion()) return;
    const Rect screen = Vec2{Screen::UIWidth(), Screen::UIHeight};
    const Rect corner = screen.Inside(Skin::Edge, Skin::Pair).AtBottom(40).AtLeft(900);
    Widget::Make<ErrorCorner>(UIManager::GetUIParent(UILayer::MostTop), "ErrorCorner", corner);
}
void ErrorCorner::Update() {
    const ErrorReport& errors = GameRun::Current().errors;
    if (errors.Count() == shown) return;
    shown = errors.Count();
    if (errors.Entries().empty()) return SetText({});
    const ErrorReport::Entry& last = errors.Last();
    std::string text = last.text.substr(0, last.text.find('\n'));
    // An error that came 3 times, beside 2 other entries, reads as its first line followed by (3×)
    // +2.
    if (last.count > 1) text += " (" + std::to_string(last.count) + "×)";
    if (const std::size_t others = errors.Entries().size() - 1) text += " +" + std::to_string(others);
    caption = {text, Skin::OverMap(Skin::Note, TextStyle::Align::Left)};
}
