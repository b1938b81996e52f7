#include "game/UIPanel_LoadProblem.h"
#include "foundation/Game.h"
#include "foundation/Terms.h"

// Its words are terms and English at once: the files of the texts may be what is broken.
void UIPanel_LoadProblem::InitPanel() {
    SetClosedBeside(false);
    AddMessage(
        {.title = ScriptLocalization::Get("The game can't start"), .text = Game::LoadProblem(), .hasCross = false});
    AddAnswer("btn_Again", Look::Leaf, ScriptLocalization::Get("Try again"), [] { Game::StartAgain(); });
}
void UIPanel_LoadProblem::CloseBtnClickedEvent() {
    Game::StartAgain();
}
