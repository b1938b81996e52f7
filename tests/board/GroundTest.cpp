#include "engine/drawing/Land.h"

namespace {
// Flowers and shores run on from one part of the ground into the next.
// Flowers, shores, fences, paths between two kinds of ground and the bridge to an islet run on from one part of the
// ground into the next.
TEST(GroundTest, PartsFitTogether) {
    const LandLook meadow{.fence = 0xC08A55, .pads = 0x5FAE4E}, snow{.light = 0xFFFFFF, .fence = 0xC08A55};
    const Land lands[] = {
        {3, 3, {1, 1, 1, 1, 0, 1, 1, 1, 1}, {2, 1}},
        {4, 3, {1, 1, 0, 1, 1, 1, 0, 0, 1, 1, 0, 0}, {2, 1}, {meadow, snow}, {0, 1, 0, 1, 0, 1, 0, 0, 0, 1, 0, 0}}};
    for (const Land& land : lands) {
        constexpr float Pixels = 32;
        Raster whole(192, 96), part(96, 48);
        land.Paint(whole, {0, 1.5f}, Pixels);
        land.Paint(part, {48 / Pixels, 1.5f - 16 / Pixels}, Pixels);
        int different = 0;
        for (int y = 0; y < part.Height(); ++y)
            for (int x = 0; x < part.Width(); ++x)
                for (int k = 0; k < 3; ++k)
                    different += std::abs(part.Row(y)[x][k] - whole.Row(y + 16)[x + 48][k]) > 0.02f;
        EXPECT_LT(different, 20);
    }
}
} // namespace
