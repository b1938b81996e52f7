/*
 * Puts a sign with the player's name off the shore of the home area, and opens the settings from
 * it. Install makes it whenever a level is ready and keeps it in current for that level. The
 * written name is read again on each update, so a new one shows by itself. The arrow is there from
 * the start but hidden until SetArrowState.
 */
#include "bubbles/NameBoard.h"
#include "board/Board.h"
#include "engine/Moments.h"
#include "foundation/Game.h"
#include "motion/GameActions.h"
#include "motion/Tween.h"
#include "persistence/Player.h"
#include "ui/GardenName.h"
#include "ui/Skin.h"
#include "ui/UIManager.h"

void Component_WorldUITextForNameBoard::Install() {
    Moments::Enter("level ready", "name board", [] {
        const GridPoint offTheShore{31.9f, 2.8f};
        constexpr float unit = 1 / 240.f, side = 460;
        if (!Game::InHomeCampArea()) return;
        // World positions are multiplied by 240 here, so by that scale the sign's side of 460 is
        // about 1.9 in the world.
        const Vec2 at = Board::MapGridToWorld(offTheShore) * (1 / unit);
        *current = Make<Component_WorldUITextForNameBoard>(Board::InWorldUIRoot(), "WorldUI_TextForNameBoard",
                                                           Rect(at, {side, side}));
    });
}

namespace {
class WrittenName : public GardenName {
public:
    WrittenName() : GardenName("", Skin::Dark(62)) {}
    void Awake() override { Update(); }
    void Update() override { SetName(QZUserModel::Player::Instance().Name); }
};
} // namespace

void Component_WorldUITextForNameBoard::Awake() {
    sharesFinger = true;
    const float side = 460;
    Add<Sprite>("board", {{}, {side, side}}, "NameBoard");
    Add<WrittenName>("boardText", {{0, 0.13f * side}, {0.76f * side, 90}});
    arrowRange = Add<Widget>("arrowRange", {{0, 0.55f * side}, {130, 130}});
    auto& arrow = arrowRange->Add<Sprite>("arrow", arrowRange->Area(), "ArrowTip");
    // Without an action of that name the arrow just stands still.
    if (const Json* beckon = GameActions::GetActionByName("Beckon")) GameActions::Run(*beckon, arrow.GetObject());
    SetArrowState(false);
}
void Component_WorldUITextForNameBoard::SetArrowState(bool isActive) {
    arrowRange->Show(isActive);
}

// The sign takes no finger while there is no template for the panel that Click opens.
bool Component_WorldUITextForNameBoard::Feels(PixelPoint) const {
    return Templates::Has("UIPanel_Settings");
}
void Component_WorldUITextForNameBoard::Press(bool down) {
    TouchArea::Press(down);
    const float scale = down ? 0.9f : 1;
    Tween::ScaleTo(GetObject(), "press", 0.15f, {scale, scale});
}
void Component_WorldUITextForNameBoard::Click() {
    TouchArea::Click();
    UIManager::OpenUIPanel("UIPanel_Settings");
}
