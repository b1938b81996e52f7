/*
 * Searches the board outward from the middle of the screen for a thing that passes a test, and
 * shows one breathing line of text on the main panel. The two pairs of text functions share that
 * single line. Each pair has its own Breath, whose address also tells who put the line there, so
 * that neither closes the other's.
 */
#include "hud/UIHelper.h"
#include "board/Board.h"
#include "board/DrawnObject.h"
#include "engine/Screen.h"
#include "hud/UIPanel_PellimarMainPanel.h"
#include "objects/NPCObject.h"

namespace {
// What fills several cells is as high as it is wide, and over a neighbour hangs what he orders.
bool IsHighOrOrders(const DrawnObject& thing) {
    return thing.GetMetaCell().Area() > 1 || thing.Part<NPCObject>();
}
bool StandsBehindOne(const Board& board, const Cell& cell) {
    // A smaller y stands in front. The cell's own occupant is left out, or a thing of several
    // cells would count as hiding itself.
    return std::ranges::any_of(board.GetCellRing(cell, 1), [&](const Ref<Cell>& other) {
        return other && other->Occupied() && other->Center().y < cell.Center().y &&
               other->Occupant() != cell.Occupant() && IsHighOrOrders(*other->Occupant());
    });
}
} // namespace

Ref<DrawnObject> UIHelper::FindDrawnObjectByCondition(const std::function<bool(const DrawnObject&)>& test) {
    const Ref<Board> board = Board::Current();
    const Ref<Cell> centre = board ? board->GetCellNear(View::Instance().centre) : nullptr;
    if (!centre) return {};
    const int reach = std::max(board->Width(), board->Height());
    Ref<DrawnObject> hidden;
    for (int radius = 0; radius <= reach; ++radius)
        for (const Ref<Cell>& cell : board->GetCellRing(*centre, radius)) {
            const Ref<DrawnObject> thing = cell && cell->Occupied() && !cell->Fogged() ? cell->Occupant() : nullptr;
            if (!thing || !thing->Definition() || !test(*thing)) continue;
            if (!StandsBehindOne(*board, *cell)) return thing;
            // Only the first hidden one is kept, and the search goes on: with a hidden thing at
            // radius 1 and a clear one at radius 4, the clear one wins. A thing of several cells
            // is met at each of them, and one clear cell is enough.
            if (!hidden) hidden = thing;
        }
    return hidden;
}

namespace {
// How a line comes, breathes and goes: sizes, and the seconds from one to the next.
struct Breath {
    float from, high, grows, low, breathes, goes;
};
constexpr Breath Deep{0.2f, 1.2f, 1, 0.8f, 0.8f, 1}, Quick{0, 1.1f, 0.55f, 0.9f, 0.35f, 0.5f};

// As one picture that grows and shrinks: letters of ever new sizes would be costly.
class BreathingText : public Panel {
public:
    static constexpr const char* Name = "label_ShowText";
    // A reference and not a copy, because Hide compares addresses: pass only a Breath that
    // outlives the text, such as Deep or Quick.
    const Breath& how;
    std::string text; // none once it goes
    explicit BreathingText(const Breath& how) : how(how) {}
    void Say(const std::string& words, float seconds) {
        text = words;
        Add<Label>("text", Area(), text, Skin::OverMap(Skin::Speech)).caption.pictureSize = 2;
        // Whichever tween runs, growing or looping, is held in breath, so that Close can stop it
        // before it shrinks the text.
        breath = Scale(Tweens::New(*this), how.from, how.high, how.grows).OnEnd([this] {
            breath = Scale(Tweens::New(*this), how.high, how.low, how.breathes).Loop(-1, true);
        });
        if (seconds > 0) Tweens::After(*this, seconds, [this] { Close(); });
    }
    void Close() {
        // The timer and a caller may both close the line; the emptied text makes the second call
        // do nothing. It also lets ShowTopMatchText show the same words anew while the old ones
        // are still going.
        if (std::exchange(text, {}).empty()) return;
        if (breath) breath->Kill();
        Scale(Tweens::New(*this), motion.scale, 0, how.goes).OnEnd([this] { Scene::Instance().Destroy(GetObject()); });
    }

private:
    Sequence& Scale(Sequence& on, float from, float to, float seconds) {
        return on.Append(*this, seconds,
                         [=](BreathingText& text, float t) { text.motion.scale = from + (to - from) * t; });
    }
    Ref<Sequence> breath;
};
Ref<BreathingText> Shown() {
    const Ref<UIPanel_PellimarMainPanel> panel = UIPanel_PellimarMainPanel::Current();
    const Ref<Object> object = panel ? panel->GetObject().Find(BreathingText::Name) : nullptr;
    return object && !object->Destroyed() ? object->Get<BreathingText>() : nullptr;
}
void Show(const std::string& text, float seconds, const Breath& how) {
    const Ref<UIPanel_PellimarMainPanel> panel = UIPanel_PellimarMainPanel::Current();
    if (!panel) return;
    // At once, so that a later search by name can't come upon the old line.
    if (const Ref<BreathingText> before = Shown()) Scene::Instance().DestroyNow(before->GetObject());
    const Rect place({0, Screen::UIHeight / 2 - 190}, {Screen::UIWidth() - 900, 90});
    panel->Add<BreathingText>(BreathingText::Name, place, how).Say(text, seconds);
}
void Hide(const Breath& how) {
    if (const Ref<BreathingText> shown = Shown(); shown && &shown->how == &how) shown->Close();
}
} // namespace

void UIHelper::ShowText(const std::string& text, float seconds) {
    Show(text, seconds, Deep);
}
void UIHelper::CloseShowText() {
    Hide(Deep);
}
void UIHelper::ShowTopMatchText(const std::string& text) {
    if (const Ref<BreathingText> shown = Shown(); !shown || shown->text != text) Show(text, 0, Quick);
}
void UIHelper::HideTopMatchText() {
    Hide(Quick);
}
