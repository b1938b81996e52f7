/*
 * Keeps the rows of icons and answers for each of them what a tap does, what it is called and
 * whether it belongs on the screen now. Nothing is stored about being open: area, panel and the
 * icon's own test are asked anew.
 */
#include "hud/MainScreen.h"
#include "foundation/Game.h"
#include "foundation/Terms.h"
#include "foundation/TimeText.h"
#include "ui/UIManager.h"

void MainScreenTap::operator()() const {
    if (call)
        call();
    else if (!panel.empty())
        UIManager::OpenUIPanel(panel);
}
bool MainScreenTap::Exists() const {
    return panel.empty() || Templates::Has(panel);
}

MainScreen::Area MainScreen::CurrentArea() {
    if (Game::InAnZooArea()) return Zoo;
    if (Game::InAnEventArea()) return Event;
    if (Game::InAnNpcEventArea()) return Neighbours;
    return Home;
}
std::string MainScreen::TimeLeft(double seconds) {
    return TimeText::Left(seconds);
}
void MainScreen::AddIcon(Icon icon) {
    if (icon.dot) PipManager::Add(icon.name, icon.dot);
    // Copied before the move, since the same call takes both the name and the icon.
    std::string name = icon.name;
    icons.Enter(std::move(name), std::move(icon));
}
std::string MainScreen::NameOf(const Icon& icon) {
    std::string name;
    if (icon.called)
        Guarded("The icon " + icon.name, [&] { name = icon.called(); });
    else if (!icon.title.empty())
        name = Say(icon.title);
    return name;
}
std::string MainScreen::WordOf(const Icon& icon) {
    if (!icon.word.empty()) return Say(icon.word);
    if (!icon.make) return NameOf(icon);
    constexpr int besideEvents = 2; // so many packs hang among them
    // Only for icons with their own widget: in the right column ranks 198 to 299 are marked as
    // offers, 197 and 300 get no word.
    const bool isSold = icon.place == Place::Right && icon.rank >= Sales - besideEvents && icon.rank < Always;
    return isSold ? Say("screen.main.offer") : "";
}
bool MainScreen::IsOpen(const Icon& icon) {
    // Areas are bits: Home and Event together are 5, and 5 & 2 is 0 in the zoo.
    if (!(icon.area & CurrentArea()) || !icon.tap.Exists()) return false;
    try {
        return !icon.open || icon.open();
    } catch (...) {
        ReportError("The icon " + icon.name);
        return false;
    }
}
std::vector<const MainScreen::Icon*> MainScreen::IconsOf(Place place) {
    std::vector<const Icon*> found;
    for (const auto& [name, icon] : icons)
        if (icon.place == place) found.push_back(&icon);
    // Equal ranks keep the order of the registry.
    std::ranges::stable_sort(found, {}, &Icon::rank);
    return found;
}
