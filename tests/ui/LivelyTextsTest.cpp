/*
 * Checks texts that change while they are seen: a story that appears letter by letter, and
 * floating words that rise, fly, stay or vanish. Time goes by in frames, 60 to a second, so each
 * expectation holds just before or just after a moment at which something should change.
 */
#include "ui/LivelyTexts.h"
#include "engine/Drawable.h"
#include "engine/widgets/Finger.h"
#include "ui/FloatingText.h"

namespace {
TEST(LivelyTexts, AStoryIsWrittenLetterByLetter) {
    GameRun run;
    TextFade& story = Widget::Make<TextFade>(Scene::Instance().Create("box"), "story", {600, 100});
    const auto after = [&](float seconds) {
        Finger::Wait(int(std::lround(seconds * 60)));
        return int(story.caption.shown);
    };
    // A letter every 0.1 seconds, and the picture counts as one letter. The third comes at 0.2,
    // and the story stays two seconds from there: at 2.15 it still shows, at 2.25 it doesn't.
    story.Show("合a<sprite name=icon_Coins>", 0.1f, 2);
    EXPECT_EQ(after(0), 1);
    EXPECT_EQ(after(0.15f), 2);
    EXPECT_EQ(after(0.1f), 3);
    EXPECT_EQ(after(1.9f), 3);
    EXPECT_TRUE(story.IsShowing());
    after(0.1f);
    EXPECT_FALSE(story.IsShowing());
    story.Show("");
    // An empty story switches off the box around it, not just itself.
    EXPECT_FALSE(story.GetObject().Parent()->Active());
}

TEST(LivelyTexts, ColoursAreWrittenAsHexDigits) {
    EXPECT_EQ(TextFade::RGBColorToHex(Rgb(0x0AD84A)), "0AD84A");
    // Halves go to the even number: 0.5 becomes 00 and 1.5 becomes 02.
    EXPECT_EQ(TextFade::RGBColorToHex({0.5f / 255, 1.5f / 255, 1}), "0002FF");
}

// One that is kept when its time is over can begin anew, elsewhere.
TEST(LivelyTexts, FloatingWordsCanStay) {
    GameRun run;
    Object& hen = Scene::Instance().Create("hen");
    hen.SetPosition({5, 5});
    Ref<FloatingText> text = FloatingText::Create("+5", {1, 1}, {});
    int ends = 0;
    text->AddCustonmDestroyFunc([&] { ++ends; });
    Finger::Wait(119);
    EXPECT_FALSE(text->Done());
    Finger::Wait(60);
    ASSERT_TRUE(text);
    EXPECT_TRUE(text->Done());
    EXPECT_EQ(ends, 1);
    // Init starts a new run on the same object, now at the hen's place.
    text->Reparent(hen).Init({.rise = 0, .drift = 0});
    EXPECT_FALSE(text->Done());
    Finger::Wait(10);
    EXPECT_EQ(text->GetObject().World().position.XY(), (Vec2{5, 5}));
    text->StopAndResetParams();
    EXPECT_TRUE(text->Done());
    Finger::Wait(200);
    // The function given for the first run isn't called for the second, which was stopped.
    EXPECT_EQ(ends, 1);
}

TEST(LivelyTexts, FloatingWordsRiseFlyAndVanish) {
    GameRun run;
    Object& hen = Scene::Instance().Create("hen");
    hen.Add<Picture>().size = 2;
    hen.SetPosition({5, 5});
    using Where = FloatingText::TextAppearLocationID;
    const FloatingText::How still{.rise = 0, .drift = 0};
    const auto place = [&](Where where) {
        return FloatingText::CreateInfoText("Full", hen, still, where).GetObject().World().position.XY() - Vec2{5, 5};
    };
    // The hen reaches one unit from its middle, so the words must stand clear of its edge.
    EXPECT_GT(place(Where::Above).y, 1.1f);
    EXPECT_LT(place(Where::Below).y, -1.1f);
    EXPECT_GT(place(Where::Right).x, 1.1f);
    EXPECT_NEAR(place(Where::OverlapObject).x, 0, 1e-4f);

    int ends = 0;
    Ref<FloatingText> text = FloatingText::Create("+5", {1, 1}, {.rise = 0.5f, .drift = 0});
    text->FlyToPosition({9, 1}, 1).AddCompleteCallback([&] { ++ends; });
    // The rise takes about two seconds and the flight starts after it: x is still 1 while y has
    // gained the whole 0.5.
    Finger::Wait(118);
    EXPECT_NEAR(text->GetObject().World().position.x, 1, 0.01f);
    EXPECT_NEAR(text->GetObject().World().position.y, 1.5f, 0.01f);
    Finger::Wait(60);
    EXPECT_NEAR(text->GetObject().World().position.x, 9, 0.1f);
    EXPECT_EQ(ends, 0);
    Finger::Wait(4);
    // Unlike words that stay, these are gone after their flight, and the callback comes with that
    // end.
    EXPECT_FALSE(text);
    EXPECT_EQ(ends, 1);

    FloatingText::MuteFor(70);
    // 69 seconds are still within the mute; 61 frames more make just over 70.
    Finger::Wait(69 * 60);
    EXPECT_FALSE(FloatingText::CreateObjectMatchedPointsText(10, hen));
    Finger::Wait(61);
    EXPECT_TRUE(FloatingText::CreateObjectMatchedPointsText(10, hen)) << "not for ever";
}
} // namespace
