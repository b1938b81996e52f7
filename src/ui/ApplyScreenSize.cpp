/*
 * Compares the widget with its share of the screen at each Update, and acts only on a difference.
 */
#include "ui/ApplyScreenSize.h"
#include "engine/Screen.h"

void ApplyScreenSize::Update() {
    const Ref<Widget> widget = GetObject().Get<Widget>();
    const Vec2 wanted{Screen::UIWidth() * Scale.x, Screen::UIHeight * Scale.y};
    if (!widget || widget->size == wanted) return;
    widget->size = wanted;
    if (onResize) onResize();
}
