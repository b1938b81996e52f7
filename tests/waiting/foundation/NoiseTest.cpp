/*
 * Checks that the noise meets fixed values at whole numbers and runs smoothly between them.
 */
#include "waiting/foundation/Noise.h"

namespace {
TEST(Noise, IsSmoothAndAlwaysTheSame) {
    EXPECT_NEAR(IntegerNoise(0), -0.2818f, 1e-4f);
    for (int i = -50; i < 50; ++i) {
        const float here = CoherentNoise(float(i));
        EXPECT_EQ(here, IntegerNoise(i));
        EXPECT_LE(std::abs(here), 1);
        // The curve is flat near whole numbers; a straight line could move much further in a
        // hundredth.
        EXPECT_NEAR(CoherentNoise(float(i) + 0.01f), here, 0.001f);
        EXPECT_NEAR(CoherentNoise(float(i) + 0.5f), (here + IntegerNoise(i + 1)) / 2, 1e-4f);
    }
    for (float (*curve)(float) : {SCurve_Cubic, SCurve_Quintic}) {
        EXPECT_EQ(curve(0), 0);
        EXPECT_EQ(curve(1), 1);
        EXPECT_NEAR(curve(0.2f) + curve(0.8f), 1, 1e-5f);
        EXPECT_LT(curve(0.2f), 0.2f);
    }
    EXPECT_EQ(Truncate(2.789f, 1), 2.7f);
    // Digits are cut off towards zero; rounding down would give -2.79.
    EXPECT_EQ(Truncate(-2.789f, 2), -2.78f);
}
} // namespace
