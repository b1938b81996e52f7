/*
 * Drops an amount of currency as a thing on the board that carries it twice, as its strength and
 * as a label.
 */
#include "waiting/objects/CurrencyRemainder.h"
#include "board/Board.h"
#include "board/DrawnObject.h"
#include "waiting/objects/Component_ObjectLabel.h"

Ref<DrawnObject> CurrencyRemainder::HandleCurrencyRemainderCreation(WorldPoint start, const std::string& name,
                                                                    float remainder) {
    // Asked before anything is made, so on a full board the amount is just logged and the caller
    // gets an empty reference.
    if (Board::Current()->BoardTooFullFor(name)) {
        Log::Information("Lost currency because board was too full to drop remainder! [ " + name + ", " +
                         Text::Of(remainder) + "]");
        return {};
    }
    const Ref<DrawnObject> made = DrawnObject::CreateAtPointAndSwoopToFreeCell(name, start);
    if (!made) {
        Log::Error("Tried to create: " + name + " but got null back.");
        return {};
    }
    made->SetStrength(remainder);
    Component_ObjectLabel::SetLabel(*made, "x" + Text::Of(remainder));
    return made;
}
