/*
 * Paints an event's icon on a round plate, sized by the mark's area.
 */
#include "events/SenderMark.h"
#include "engine/widgets/Brush.h"
#include "ui/Skin.h"

void SenderMark::Paint(const Brush& brush) const {
    brush.Box(Skin::Style(Look::Round), area);
    brush.Icon(event, area.centre + Vec2{0, 3}, area.Width() * 0.72f);
}
