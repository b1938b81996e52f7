/*
 * Keeps a single line of text in step with the errors of the run.
 */
#include "devtools/ErrorCorner.h"
#include "ui/ApplyScreenSize.h"
#include "ui/UIManager.h"

void ErrorCorner::Install() {
    Widget& screen = Widget::Make<Widget>(UIManager::GetUIParent(UILayer::MostTop), "Corners", Rect());
    ErrorCorner& corner = screen.Add<ErrorCorner>("ErrorCorner", Rect());
    screen.GetObject().Add<ApplyScreenSize>().onResize = [&] {
        corner.Put(screen.Area().Inside(Skin::Edge, Skin::Pair).AtBottom(40).AtLeft(900));
    };
}
void ErrorCorner::Update() {
    const ErrorReport& errors = GameRun::Current().errors;
    // The text is built again only when the number of errors has changed.
    if (errors.Count() == shown) return;
    shown = errors.Count();
    if (errors.Entries().empty()) return SetText({});
    const ErrorReport::Entry& last = errors.Last();
    // The first line only; without a line break find gives npos, which takes the whole text.
    std::string text = last.text.substr(0, last.text.find('\n'));
    if (last.count > 1) text += " (" + std::to_string(last.count) + "×)";
    // Three different errors, the last seen twice, end in "(2×) +2". With one alone this is 0 and
    // nothing is added.
    if (const std::size_t others = errors.Entries().size() - 1) text += " +" + std::to_string(others);
    caption = {text, Skin::OverMap(Skin::Note, TextStyle::Align::Left)};
}
