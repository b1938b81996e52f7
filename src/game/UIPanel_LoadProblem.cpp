#include "game/UIPanel_LoadProblem.h"
#include "engine/Studio.h"
#include "foundation/Game.h"
#include "foundation/Terms.h"

// Its words are terms and English at once: the files of the texts may be what is broken.
void UIPanel_LoadProblem::InitPanel() {
    SetClosedBeside(false);
    const std::string& reason = Game::LoadProblem();
    const char* boat = "Sea_Boat"; // unless the pictures are what is missing
    AddMessage({.title = Say("The game can't start"),
                .text = ScriptLocalization::Has(reason) ? Say(reason)
                                                        : Say("Something that the game needs can't be read.") + "\n" +
                                                              Say("The reason:") + " " + reason,
                .picture = Studio::Current()->Pictures().All().contains(boat) ? boat : "",
                .hasCross = false});
    AddAnswer("btn_Again", Look::Leaf, Say("Try again"), [] { Game::StartAgain(); });
}
void UIPanel_LoadProblem::CloseBtnClickedEvent() {
    Game::StartAgain();
}
