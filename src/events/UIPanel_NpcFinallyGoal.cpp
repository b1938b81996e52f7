/*
 * Presents a character with a speech bubble above a free and a paid pack. InitPanel only builds
 * the empty label and cards and keeps references to them; OnRefresh fills them from data, so it
 * has to run after InitPanel, and can run again whenever data changes.
 */
#include "events/UIPanel_NpcFinallyGoal.h"

void UIPanel_NpcFinallyGoal::InitPanel() {
    constexpr float headHeight = 230, face = 300;
    Rect room = AddWindow({1400, 940}, Look::Sun, data.title);
    Rect head = room.CutTop(headHeight, Skin::Cards);
    const Rect figure = head.CutLeft(face, Skin::Cards);
    Container().Add<Box>("bubble", head.Inside(0, 10), Skin::Style(Look::Bubble));
    words = Container().Add<Label>("bodyLabel", head.Inside(40, 24), "", Skin::Dark(Skin::Speech));
    const std::vector<Rect> places = room.Columns(2, Skin::Cards);
    free = Container().Add<PackCard>("free", places[0]);
    pay = Container().Add<PackCard>("pay", places[1]);
    // She looks over the first card.
    Container().Add<Sprite>("drawnObject_normal", figure.Moved(0, 4).Middle(face, face), data.npc);
}
void UIPanel_NpcFinallyGoal::OnRefresh() {
    words->SetText(data.body);
    ShowPack(*free, data.free);
    ShowPack(*pay, data.pay);
}
