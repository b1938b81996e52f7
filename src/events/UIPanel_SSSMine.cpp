/*
 * Tells of a mine that will vanish, with a countdown and a button that runs data.find. InitPanel
 * builds the message and hangs the floating motion and the countdown on it, and OnRemove reports
 * through data.closed.
 */
#include "events/UIPanel_SSSMine.h"
#include "foundation/Terms.h"
#include "motion/BaseAnimTween.h"
#include "ui/Countdown.h"

namespace {
std::string VanishesIn(double seconds) {
    return "<sprite name=icon_Clock> " + Say("window.SSS.message2") + " " +
           TimeText::GetFormatCountDownTime_Two(seconds);
}
} // namespace

void UIPanel_SSSMine::InitPanel() {
    const Rect room = AddMessage({.title = Say("window.SSS.title"),
                                  .text = Say("window.SSS.message1"),
                                  .look = Look::Sun,
                                  .picture = data.mine,
                                  .isPrize = true,
                                  .more = 60});
    // The picture is looked up by name inside the message; if there is none, just the motion is
    // missing.
    if (const Ref<Object> picture = Container().GetObject().Find("texture"))
        picture->Add<Component_GameObjBaseAnimTween>(IdleMotion::Floating(8, 2));
    // The label starts empty, and VanishesIn supplies its words around the remaining time.
    Countdown::On(Container().Add<Label>("lbl_CDTime", room, "", Skin::Dark(Skin::Value)),
                  {.end = data.liftTime, .form = VanishesIn});
    AddAnswer("btn_sure", Look::Leaf, Say("common.button.find"), data.find);
}
