/*
 * Hangs two meters of two seconds on one egg and checks that the one told to kill itself goes
 * while the other stays.
 */
#include "board/SmallGarden.h"
#include "objects/ProgressMeter_TimeDown.h"

struct ProgressMeterTest : SmallGarden {};

TEST_F(ProgressMeterTest, TimeThatRanOutIsToldOrTheMeterGoes) {
    using End = ProgressMeter_TimeDown::TimeDownEndStateID;
    DrawnObject& egg = Put("Egg", 2, 2);
    const Ref<Component_ProgressMeter> goes = ProgressMeter_TimeDown::Hang(egg, 2, End::KillMeter);
    const Ref<Component_ProgressMeter> stays = ProgressMeter_TimeDown::Hang(egg, 2);
    // At 60 frames a second, 115 stop just short of two seconds.
    Frames(115);
    EXPECT_TRUE(goes);
    Frames(10);
    EXPECT_FALSE(goes);
    EXPECT_TRUE(stays);
    EXPECT_EQ(ProgressMeter_TimeDown::ProgressValue(0, 0), 1);
}
