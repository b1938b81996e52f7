/*
 * Keeps which area is shown, where to go next and who holds the world still. EnterArea sets the
 * area, LoadLevel notes a journey, and the pause questions look through the holds that Pause adds
 * and Resume removes.
 */
#include "foundation/Game.h"

void Game::EnterArea(Area area, Living& level) {
    Game& game = Instance();
    // Must read the area before the next line moves it away.
    if (area.isHome) game.mostRecentHomeID = area.levelID;
    game.area = std::move(area);
    game.level = level;
}
const Game::Area& Game::CurrentArea() {
    static const Area none;
    return Instance().level ? Instance().area : none;
}

void Game::LoadLevel(std::string levelID) {
    Game& game = Instance();
    // Drops the hold of an earlier request first, so repeated requests leave just one.
    Resume(PauseCause::Travel, game);
    Pause(PauseCause::Travel, game);
    game.nextLevelID = std::move(levelID);
    game.state = GameStateID::LoadLevelRealy;
}
void Game::Request_LoadHome() {
    LoadLevel(Instance().mostRecentHomeID);
}

void Game::Pause(PauseCause cause, Living& owner) {
    std::vector<Hold>& holds = Instance().holds;
    std::erase_if(holds, [](const Hold& hold) { return !hold.owner; });
    holds.push_back({cause, owner});
}
void Game::Resume(PauseCause cause, const Living& owner) {
    std::erase_if(Instance().holds, [&](const Hold& hold) { return hold.cause == cause && hold.owner == &owner; });
}
template <class Counts> bool Game::Held(Counts counts) {
    // A hold whose owner has ended stays in the list until the next Pause, so it mustn't count
    // here.
    return std::ranges::any_of(Instance().holds, [&](const Hold& hold) { return hold.owner && counts(hold.cause); });
}
bool Game::IsSimulationPaused() {
    return Held([](PauseCause) { return true; });
}
bool Game::IsSimulationPausedNew() {
    return Held([](PauseCause cause) { return cause != PauseCause::Panel; });
}
bool Game::IsModalShowingInLevel() {
    return Held([](PauseCause cause) { return cause == PauseCause::Panel; });
}
