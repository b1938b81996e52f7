#include "game/UIPanel_LoadProblem.h"
#include "foundation/Terms.h"
#include "game/Game.h"
#include "ui/Parts.h"

// Its words are terms and English at once: the files of the texts may be what is broken.
void UIPanel_LoadProblem::InitPanel() {
    SetClosedBeside(false);
    Rect room = AddWindow({1100, 560}, Look::Coral, ScriptLocalization::Get("The game can't start"));
    const Rect foot = room.CutBottom(96, Skin::Cards);
    Container()
        .Add<PushButton>("btn_Again", foot.Middle(360, 96), Look::Leaf, ScriptLocalization::Get("Try again"))
        .onClick = [this] { CloseBtnClickedEvent(); };
    Caption& problem = Container().Add<Label>("label_Problem", room).caption;
    problem = {Game::LoadProblem(), Skin::Dark(34)};
    problem.leastShare = 1; // there is room for more lines
}
void UIPanel_LoadProblem::CloseBtnClickedEvent() {
    Game::StartAgain();
}
