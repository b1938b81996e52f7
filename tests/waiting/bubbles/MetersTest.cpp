/*
 * Hangs meters and labels on things and cells of a small board and checks how they are filled,
 * shared and removed. Meters that end by themselves are kept as Ref, which turns false once its
 * target is destroyed, so their end can be tested without touching a dead object.
 */
#include "board/SmallGarden.h"
#include "waiting/bubbles/Component_ProgressMeter.h"
#include "waiting/objects/Component_ObjectLabel.h"

namespace {
struct Meters : SmallGarden {
    Meters() { Component_ProgressMeter::AddTemplates(); }
};

TEST_F(Meters, TheirOwnerFillsThemUntilHeTakesThemOff) {
    DrawnObject& egg = Put("Egg", 2, 2);
    Component_ProgressMeter& meter = Component_ProgressMeter::AttachProgressBar(egg);
    // A thing bears one meter at a time: attaching again returns the one that hangs there, even
    // under another template name.
    EXPECT_EQ(&Component_ProgressMeter::AttachProgressBar(egg, "another"), &meter);
    float share = 0.25f;
    int hurried = 0;
    // The callback reads share by reference when the meter updates, so the value reaches the bar
    // only after some frames.
    meter.CallOnUpdate = [&](ProgressBar& bar) { bar.Set(share); };
    meter.TryInitSpeedUpButton([&] { ++hurried; });
    Frames(2);
    EXPECT_EQ(meter.GetObject().GetInChildren<ProgressBar>()->Value(), share);
    meter.GetObject().GetInChildren<PushButton>()->onClick();
    EXPECT_EQ(hurried, 1);
    Component_ProgressMeter::DetachProgressBar(egg);
    // The meter is looked for only after frames have passed, as its removal need not be finished
    // when the call returns.
    Frames(2);
    EXPECT_FALSE(Component_ProgressMeter::GetProgressBar(egg));
}
TEST_F(Meters, CanBearMoreTextsAndMarksOfSteps) {
    DrawnObject& egg = Put("Egg", 2, 2);
    auto& meter = Component_ProgressMeter::AttachProgressBar(egg, "Component_ProgressMeterRider");
    const auto rider = meter.GetObject().GetInChildren<Component_ProgressMeterRider>();
    rider->OptionalLabel_1->SetText("Egg");
    auto& step = rider->GetObject().Add<Component_ProgressMeterState>();
    step.ActiveMarker = rider->OptionalLabel_2;
    // Off comes first, so the marker is seen to change both ways whatever state it started in.
    for (const bool on : {false, true}) {
        step.SetData(on);
        EXPECT_EQ(rider->OptionalLabel_2->GetObject().Active(), on);
    }
    Frames(2);
    EXPECT_TRUE(Component_ProgressMeter::GetProgressBar(egg)) << "its bar is there";
}
TEST_F(Meters, TimeThatRanOutIsToldOrTheMeterGoes) {
    using End = ProgressMeter_TimeDown::TimeDownEndStateID;
    DrawnObject &egg = Put("Egg", 2, 2), &hen = Put("Hen", 4, 2);
    const Ref<Component_ProgressMeter> goes = ProgressMeter_TimeDown::Hang(egg, 2, End::KillMeter);
    const Ref<Component_ProgressMeter> stays = ProgressMeter_TimeDown::Hang(hen, 2);
    // Two seconds are 120 frames: after 115 both meters still run, and ten more take them past the
    // end.
    Frames(115);
    EXPECT_TRUE(goes);
    const std::string before = stays->GetObject().GetInChildren<ProgressMeter_TimeDown>()->Says();
    Frames(10);
    EXPECT_FALSE(goes);
    ASSERT_TRUE(stays);
    // The meter hung without an end state stays, but its words change when the time is over.
    EXPECT_NE(stays->GetObject().GetInChildren<ProgressMeter_TimeDown>()->Says(), before);
    // An empty span counts as full; zero is not divided by zero.
    EXPECT_EQ(ProgressMeter_TimeDown::ProgressValue(0, 0), 1);
}
TEST_F(Meters, ACellThatDiesHasOneForAWhile) {
    const Cell& cell = *Board::Current()->GetCell(1, 1);
    const Ref<DeadeningMeter> meter = DeadeningMeter::SetDeadeningMeter(cell, 1);
    meter->m_deadeningProgressPercent = 0.5f;
    Frames(30);
    // Asking again for the same cell returns the same meter and starts its second anew. That is
    // why it still lives 50 frames later, 80 after the first call.
    EXPECT_EQ(&DeadeningMeter::SetDeadeningMeter(cell, 1), meter.Get());
    Frames(50);
    ASSERT_TRUE(meter);
    EXPECT_EQ(Component_ProgressMeter::GetProgressBar(*meter)->GetObject().GetInChildren<ProgressBar>()->Value(), 0.5f);
    // Now 65 frames have passed since the renewal, more than the one second given.
    Frames(15);
    EXPECT_FALSE(meter);
}
TEST_F(Meters, WordsOverAThingCanBeChangedAndTakenAway) {
    DrawnObject& egg = Put("Egg", 2, 2);
    // An empty label comes last: it takes the words away, and TextOf then gives an empty string.
    for (const char* label : {"x2.5", "x3", ""}) {
        Component_ObjectLabel::SetLabel(egg, label);
        Frames(2);
        EXPECT_EQ(Component_ObjectLabel::TextOf(egg), label);
    }
}
} // namespace
