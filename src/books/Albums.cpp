/*
 * Registers two album panels, the main screen button that opens one of them, and a developer
 * command that overwrites how much of each chain is discovered. The button's callbacks run later
 * and ask for the current area each time, so one icon serves both albums.
 */
#include "books/Albums.h"
#include "books/UIPanel_HollowbyBook_Zoo.h"
#include "books/UIPanel_MergePellimarBook.h"
#include "definitions/MatchObjectDefinition.h"
#include "engine/Text.h"
#include "foundation/Convert.h"
#include "foundation/DevTools.h"
#include "foundation/Game.h"
#include "hud/MainScreen.h"
#include "ui/GuideGate.h"
#include "ui/UIManager.h"

namespace {
// So many of each chain are known, and so many more wait to be looked at.
void Fill(const std::string& words) {
    const auto counts = Text::Split(words, ' ');
    // The second number may be left out and counts as 0; the first is required, and at() throws
    // without it.
    const std::size_t known = std::size_t(ConvertExtensions::Int(counts.at(0))),
                      found = counts.size() > 1 ? std::size_t(ConvertExtensions::Int(counts[1])) : 0;
    using enum DiscoveryItemStateID;
    // With "3 1", places 0 to 2 are Discovered, place 3 is JustDiscoveredAndUnlockable and the
    // rest are Undiscovered. A chain shorter than the counts is just filled to its end.
    const auto stateOf = [&](std::size_t place) {
        if (place < known) return Discovered;
        return place < known + found ? JustDiscoveredAndUnlockable : Undiscovered;
    };
    for (const auto& [type, chains] : UIPanel_MergePellimarBook::PagesHere())
        for (const auto& chain : chains)
            for (std::size_t i = 0; i < chain.size(); ++i) chain[i]->DiscoveryState = stateOf(i);
}
} // namespace

void InstallAlbums() {
    DevTools::AddCommand("album", "so many of each chain are known, and so many more are new: 3 1", Fill);
    // Entered under its Template name, which the tap below has to use too; the zoo's panel goes by
    // its type in both places.
    Templates::Add(UIPanel_MergePellimarBook::Template,
                   [](Object& object) { object.Add<UIPanel_MergePellimarBook>(); });
    Templates::Add<UIPanel_HollowbyBook_Zoo>();
    MainScreen::AddIcon(
        {.icon = "icon_Book",
         .name = "btn_Book",
         .title = "screen.main.book",
         .place = MainScreen::Place::LowerRight,
         .rank = 25,
         .area = MainScreen::Everywhere,
         .open = [] { return !GuideGate::IsLegal_Local(SoftGuideType::lockBook); },
         .dot = [] { return Game::InAnZooArea() ? ZooAlbum::HasGroup() : UIPanel_MergePellimarBook::HasNews(); },
         .tap =
             [] {
                 // The same test as in the dot, so that the mark speaks for the album that a tap
                 // opens.
                 if (Game::InAnZooArea())
                     UIManager::OpenUIPanel<UIPanel_HollowbyBook_Zoo>();
                 else
                     UIManager::OpenUIPanel(UIPanel_MergePellimarBook::Template);
             }});
}
