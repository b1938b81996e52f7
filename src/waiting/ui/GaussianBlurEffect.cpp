/*
 * Fades one backdrop in or out, which is made when first needed and then used again.
 */
#include "waiting/ui/GaussianBlurEffect.h"
#include "definitions/Remote.h"
#include "engine/Screen.h"
#include "ui/UIManager.h"

namespace {
const PerRun<Ref<Backdrop>> land;
} // namespace

void GaussianBlurEffect::SetBlurValue(bool on) {
    // The setting is asked only when turning on, so a blur that is already there can still be
    // taken away.
    if (on ? !GameNetConfig::ConfigSetting().GetBool("open_camerablur", true) : !*land) return;
    if (!*land) {
        Object& behindAll = UIManager::CommonUIRoot().GetObject().AddChild("BehindMain");
        behindAll.SetOrder(0);
        const Rect all(Screen::UIWidth() * 3, Screen::UIHeight * 3);
        *land = Widget::Make<Backdrop>(behindAll, "Backdrop", all, Colour{0, 0, 0, 0});
        (*land)->GetObject().SetAlpha(0);
    }
    Object& object = (*land)->GetObject();
    object.SetActive(true);
    // An older fade would otherwise work against the new one.
    Tweens::Instance().KillOf(object);
    Tweens::New(object).Unscaled().Append(object, on ? 0.5f : 0.25f, FadeTo(on ? 1 : 0)).OnEnd([&object] {
        object.SetActive(object.Local().alpha > 0);
    });
}
