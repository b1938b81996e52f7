/*
 * Fills its area with its colour, unless that is fully transparent.
 */
#include "engine/widgets/Veil.h"
#include "engine/widgets/Brush.h"

void Veil::Draw(const Brush& brush) {
    if (colour.a > 0) brush.Fill(Area(), colour);
}
