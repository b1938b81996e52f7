/*
 * Tries out the moving and shining parts: curved and fading texts, flashes, points, lights and
 * idle motion. BuildLivelyPage puts AddTexts into the left half and AddThings into the right.
 * Their buttons hold references to widgets made beside them under the same parent, so those must
 * not be removed while the buttons remain.
 */
#include "devtools/Pages.h"
#include "motion/BaseAnimTween.h"
#include "ui/Flasher.h"
#include "ui/FloatingText.h"
#include "ui/Lights.h"
#include "ui/LivelyTexts.h"
#include "ui/OpenThings.h"
#include "ui/Parts.h"

namespace {
using Align = TextStyle::Align;

PushButton& AddButton(Widget& in, const Rect& at, const char* text, std::function<void()> call) {
    PushButton& button = in.Add<PushButton>(std::string("btn_") + text, at, Look::Sky, text, Skin::Body);
    button.onClick = std::move(call);
    return button;
}

void AddTexts(Widget& in, Rect room) {
    in.Add<CurveForLabel>("curve", room.CutTop(150).Middle(600, 60), "Harvest Fair", Skin::Light(64, Look::Sun));
    TextFade& story = in.Add<TextFade>("story", room.CutTop(110, 16), "", Skin::Dark(Skin::Speech, Align::Left));
    // Used both for the first showing and by the button, so the story starts by itself and can be
    // told again.
    const auto tell = [&story] {
        story.Show("The fog is lifting! Merge three chicks and we get a hen for the new farm.");
    };
    tell();
    AddButton(in, room.CutTop(80, 16).AtLeft(260), "Tell it", tell);
}

void AddThings(Widget& in, Rect room) {
    Rect line = room.CutTop(190, 16);
    Thing& thing = in.Add<Thing>("thing", line.CutLeft(190, 40));
    thing.Set("CR_A4", true);
    // The drawn object is asked for at the press and not when the page is built, so it is the one
    // that the thing has then.
    AddButton(in, line.CutLeft(200, 20).Middle(200, 80), "Flash", [&thing] { Flasher::FlashWhite(*thing.DrawnObj()); });
    AddButton(in, line.CutLeft(200, 20).Middle(200, 80), "Points",
              [&thing] { FloatingText::CreateBonusPointsText("+250", 250, {}).OverUI(thing); });
    // A new line from the room; what was left of the last one is given up.
    line = room.CutTop(150, 16);
    for (const char* face : {"NPC_A1", "CR_A5", "PR_A5"}) {
        Box& frame = in.Add<Box>("frame", line.CutLeft(130, 20).Middle(130, 130), Skin::Style(Look::Card));
        // Only a name that begins with C keeps its colours, so "CR_A5" stands between two grey
        // faces and both looks can be compared.
        frame.Add<UIRoundSquare>("face", frame.Area().Inside(8), face).SetGrey(face[0] != 'C');
    }
    RoundButton& round = in.Add<RoundButton>("btn_Market", line.CutLeft(150).Middle(132, 132), "icon_Market", "Market");
    round.Add<Component_JumpLight>("light", round.Area());
    Plate& tip = in.Add<Plate>("tip", room.CutTop(Plate::Height, 16), "It fades in and out");
    auto& fade = tip.GetObject().Add<Component_UITransition>();
    // Both ways take equally long.
    fade.m_transInSeconds = fade.m_transOutSeconds = 0.6f;
    // One button for both ways: it asks at each press whether the tip is showing.
    AddButton(in, room.CutTop(80).AtLeft(260), "Fade", [&fade] { fade.IsShowing() ? fade.Hide() : fade.Show(); });
    Sprite& gift = in.Add<Sprite>("gift", room.AtBottom(80).AtRight(80), "icon_gift");
    // It moves without a button, for comparison with the effects above that wait for a press.
    gift.GetObject().Add<Component_GameObjBaseAnimTween>(IdleMotion{.bob = {0, 12}, .sway = 6});
}
} // namespace

void BuildLivelyPage(Panel& container, Rect room) {
    // The negative margin takes the gradient 30 beyond the room on each side, so that it lies
    // outside the parts.
    container.Add<PostEffects_EdgeGradient>("edges", room.Inside(-30), Rgb(0xE03020, 0.5f));
    std::vector<Rect> halves = room.Inside(20).Columns(2, 60);
    AddTexts(container, halves[0]);
    AddThings(container, halves[1]);
}
