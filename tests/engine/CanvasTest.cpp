/*
 * Draws on small canvases and reads the pixels back to check what is painted, what is kept from
 * frame to frame and what is left alone. Most cases go through the fixture's canvas: they fill and
 * draw, call Show, and only then look at the shown bitmap. Others drive the layers below it
 * directly: Shelf, which keeps pictures by name and size, Crew, which shares work among threads,
 * and Paint, which puts strokes on a bitmap. Lambdas that count their calls tell whether a picture
 * was painted anew or taken from what is kept.
 */
#include "engine/Random.h"
#include "engine/RunSettings.h"
#include "engine/SdlCanvas.h"
#include "engine/Studio.h"
#include "QuietRun.h"
#include <fstream>
#include <SDL2/SDL.h>
#include <thread>

namespace {
// The run is declared before the canvas, so it is there first and goes last.
struct CanvasTest : testing::Test {
    QuietRun run;
    SdlCanvas canvas{200, 100};

    // Places count y upwards from the bottom, while rows of the bitmap count from the top: y = 82
    // is row 17. The mask drops the top byte, so only the colour is compared.
    std::uint32_t At(int x, int y) const { return canvas.Shown().Row(99 - y)[x] & 0xFFFFFF; }
    void Sky() { canvas.Fill(Bounds::Between({0, 0}, {200, 100}), Colour::Hex("#102030")); }
    int Painted() const { // pixels that aren't sky
        int count = 0;
        for (std::uint32_t pixel : canvas.Shown().pixels) count += (pixel & 0xFFFFFF) != 0x102030;
        return count;
    }
    // Both texts must stand in the same entry; two entries with one each don't count.
    bool Logged(std::string_view a, std::string_view b) const {
        return std::ranges::any_of(run.errors.Entries(), [&](const auto& entry) {
            return entry.text.find(a) != std::string::npos && entry.text.find(b) != std::string::npos;
        });
    }
};

TEST_F(CanvasTest, PaintsWhatChanged) {
    const auto frame = [&](float x) {
        Sky();
        // The clip ends at y = 85 and the box reaches from 80 to 90, so only its lower half may be
        // painted: 82 turns red and 87 stays sky.
        canvas.PushClip(Bounds::Between({0, 0}, {200, 85}));
        canvas.Fill(Bounds::Between({x, 80}, {x + 10, 90}), Colour::Hex("#FF0000"));
        canvas.PopClip();
        canvas.DrawText("Collect", {100, 20}, {.size = 20});
        return canvas.Show();
    };
    EXPECT_TRUE(frame(10));
    EXPECT_EQ(At(15, 82), 0xFF0000u);
    EXPECT_EQ(At(15, 87), 0x102030u) << "outside the clip";
    EXPECT_FALSE(frame(10)) << "the same frame again";
    // The box has left x = 10, so Show must repaint its old place as well as the new one.
    EXPECT_TRUE(frame(150));
    EXPECT_EQ(At(15, 82), 0x102030u) << "where it was";
    EXPECT_EQ(At(155, 82), 0xFF0000u);
}

TEST_F(CanvasTest, APictureThatCouldNotBePaintedLeavesTheScreenAsItIs) {
    // A bitmap without pixels stands for a picture that couldn't be made. Each kind of stroke has
    // to notice this before it reads from it.
    const Bitmap none;
    const PixelArea whole{0, 0, 20, 20};
    for (const auto kind : {Stroke::Kind::Plain, Stroke::Kind::Boxed, Stroke::Kind::Bent, Stroke::Kind::Mapped}) {
        Bitmap screen(20, 20);
        Stroke stroke;
        stroke.kind = kind;
        stroke.picture = &none;
        stroke.area = stroke.clip = whole;
        Paint(screen, 0, 0, whole, {stroke});
        EXPECT_EQ(screen.pixels, Bitmap(20, 20).pixels);
    }
}

TEST_F(CanvasTest, WhatBendsKeepsItsFoot) {
    Raster pole(80, 80);
    // The pole is 10 wide and as high as its picture. Drawn 80 high around (100, 50) it covers x
    // from 95 to 105 and y from 10 to 90, so y = 12 is near its foot and y = 88 near its top.
    pole.Draw(Figure::Box({40, 40}, {10, 80}), Colour::Hex("#FF0000"));
    Studio::Current()->Pictures().AddImage("pole", pole);
    for (const float bend : {0.f, 12.f}) {
        Sky();
        canvas.DrawPicture("pole", {100, 50}, 80, {}, 1, 0, false, {1, 1}, bend);
        canvas.Show();
        EXPECT_EQ(At(100, 12), 0xFF0000u);
        EXPECT_EQ(At(100 + int(bend), 88), 0xFF0000u);
        // With a bend of 12 the top is red at 112 and sky at 88. With none both places are x =
        // 100, so the comparison has to be true.
        EXPECT_EQ(At(100 - int(bend), 88) == 0xFF0000u, bend == 0);
    }
}

TEST_F(CanvasTest, APictureWithoutMemoryIsLeftOutAndTriedAgain) {
    Crew crew;
    Shelf shelf(crew, false);
    bool hasMemory = false;
    const auto isThere = [&] {
        // Get takes a function that makes the painter, not the painter itself. The painter throws
        // while there is no memory, and then the kept bitmap stays empty.
        const Shelf::Kept& kept = shelf.Get("castle", 40, 40, Shelf::When::Later, [&] {
            return [&](int width, int height) {
                if (!hasMemory) throw std::bad_alloc();
                Raster made(width, height);
                made.Draw(Figure::Ellipse({20, 20}, {30, 30}), Colour::Hex("#FF0000"));
                return made;
            };
        });
        // The bitmap is looked at after Finish, when the painting asked for with Later has had its
        // turn, and before EndFrame closes the frame.
        shelf.Finish();
        const bool isPainted = kept.bitmap.width > 0;
        shelf.EndFrame();
        return isPainted;
    };
    EXPECT_FALSE(isThere());
    hasMemory = true;
    // The next try needn't come in the very next frame, so there are 64 of them before the picture
    // has to be there.
    for (int frames = 0; frames < 64; ++frames) isThere();
    EXPECT_TRUE(isThere());
}

// Memory runs low: what the last frames have drawn stays.
TEST_F(CanvasTest, PicturesThatNobodyNeedsAreForgotten) {
    Crew crew;
    Shelf shelf(crew, false);
    int painted = 0;
    const auto draw = [&](const char* name) {
        shelf.Get(name, 40, 40, Shelf::When::Now, [&] {
            return [&](int width, int height) {
                ++painted;
                return Raster(width, height);
            };
        });
    };
    // The castle is drawn once and then missing for five frames, while the tree is drawn in each.
    // LetGo may drop only the castle: the count stays at 2 for the tree and goes to 3 when the
    // castle is asked for again.
    draw("castle");
    for (int frames = 0; frames < 5; ++frames) {
        draw("tree");
        shelf.EndFrame();
    }
    shelf.LetGo();
    draw("tree");
    EXPECT_EQ(painted, 2);
    draw("castle");
    EXPECT_EQ(painted, 3);
}

// Of 28 parts those numbered 3, 10, 17 and 24 throw, so 24 must get done. Share may return only
// when all parts have ended, because they use the local counter. The rounds use one crew, which
// shows that it still works after an error.
TEST(Crews, EndTheirWorkWhateverOnePartThrows) {
    Crew crew;
    for (int round = 0; round < 20; ++round) {
        std::atomic<int> done = 0;
        const auto part = [&](std::size_t i) {
            if (i % 7 == 3) throw std::bad_alloc();
            ++done;
        };
        EXPECT_THROW(crew.Share(28, part), std::bad_alloc);
        EXPECT_EQ(done, 24);
    }
}

// While a size changes from frame to frame a kept picture is stretched; when it rests, the right one is made.
TEST_F(CanvasTest, TheNearestSizeIsLentUntilTheRightOneIsMade) {
    std::atomic<int> painted = 0; // also by what is still being painted when the shelf ends
    Crew crew;
    Shelf shelf(crew, false);
    // Gives the width of the picture that was lent, which may differ from the size asked for. The
    // painter captures only the counter, because it may run after this call has returned and its
    // size is gone.
    const auto sizeFor = [&](int size) {
        const Shelf::Kept& kept = shelf.Get("tree", size, size, Shelf::When::Later, [&] {
            return [&painted](int width, int height) {
                ++painted;
                return Raster(width, height);
            };
        });
        shelf.Finish();
        shelf.EndFrame();
        return kept.width;
    };
    EXPECT_EQ(sizeFor(80), 80);
    // Each of these sizes is asked for in one frame only, so none is worth painting and the
    // picture of 80 serves them all.
    for (int size = 81; size < 100; ++size) EXPECT_EQ(sizeFor(size), 80);
    EXPECT_EQ(painted, 1);
    // Asks for the same size again and again, as a size at rest would, until the right picture has
    // come. The limit ends the loop if it never does.
    for (int i = 0; i < 2000 && sizeFor(100) != 100; ++i) std::this_thread::sleep_for(std::chrono::milliseconds(1));
    EXPECT_EQ(sizeFor(100), 100);
    EXPECT_EQ(sizeFor(80), 80) << "still kept";
    EXPECT_EQ(painted, 2);
    // Neither 80 nor 100 is near enough to 900, so a sketch at three tenths of the size comes
    // first: 270. The count of 4 below is made up of 80, 100, 270 and 900.
    EXPECT_EQ(sizeFor(900), 270) << "too far from all to be stretched, and too large to wait for it";
    for (int i = 0; i < 2000 && sizeFor(900) != 900; ++i) std::this_thread::sleep_for(std::chrono::milliseconds(1));
    EXPECT_EQ(sizeFor(900), 900);
    EXPECT_EQ(painted, 4) << "the sketch, and the right one once";
    // After TakeTime a size far from the kept ones comes out right at once, without a loop: 150 is
    // made though 100 is there. 160 is close enough to 150 to borrow it.
    shelf.TakeTime();
    EXPECT_EQ(sizeFor(100), 100);
    EXPECT_EQ(sizeFor(150), 150) << "in the frame after, only a neighbouring size is lent";
    shelf.TakeTime();
    EXPECT_EQ(sizeFor(150), 150);
    EXPECT_EQ(sizeFor(160), 150) << "what moves isn't painted in each size";
}

// A picture takes many times its room while it is painted: many large ones at once would be too much for a phone.
TEST_F(CanvasTest, OnlySoManyPixelsArePaintedAtOnce) {
    // The pixels being painted now, the highest sum of them so far, and the number of finished
    // pictures.
    std::atomic<int> painting = 0, most = 0, painted = 0;
    Crew crew;
    Shelf shelf(crew, false);
    const auto paint = [&](int width, int height) {
        // Adding to an atomic gives the new sum, so this thread's own pixels are counted in it.
        const int now = painting += width * height;
        // Raises the maximum without a lock. A failed exchange puts the current maximum into
        // "before", and the loop ends once that is no smaller than this thread's sum.
        for (int before = most; before < now && !most.compare_exchange_weak(before, now);) {}
        // The first one waits for company, however busy the machine is.
        int waited = 0;
        // Ends as soon as a second painter has raised the maximum, a picture is finished, or 1000
        // rounds of 2 ms are over, so a painter that stays alone doesn't hang.
        do std::this_thread::sleep_for(std::chrono::milliseconds(2));
        while (most == width * height && painted == 0 && ++waited < 1000);
        painting -= width * height;
        ++painted;
        // A tiny raster will do, as only the sizes asked for are counted.
        return Raster(8, 8);
    };
    const auto draw = [&](int size) {
        // Each picture has a name of its own, so none can be lent for another.
        for (int i = 0; i < 24; ++i)
            shelf.Get("castle " + std::to_string(i), size, size, Shelf::When::Later, [&] { return paint; });
        shelf.Finish();
        shelf.EndFrame();
        std::this_thread::sleep_for(std::chrono::milliseconds(1)); // others paint meanwhile
    };
    shelf.TakeTime();
    shelf.EndFrame();
    draw(400);
    EXPECT_EQ(painted, 24);
    EXPECT_GT(most, 400 * 400) << "yet side by side";
    // One call may paint only some of the 24, so frames are repeated until all of them have their
    // new size: 24 + 24 = 48.
    for (int i = 0; i < 5000 && painted < 48; ++i) draw(500);
    EXPECT_EQ(painted, 48);
    EXPECT_LE(most, Shelf::AtOnce);
    draw(3000); // sketches
    // Waits for 24 sketches and the first picture in full size. The maximum must then be exactly
    // one such picture: a sketch beside it would make the sum larger.
    for (int i = 0; i < 5000 && painted < 48 + 25; ++i) draw(3000);
    EXPECT_EQ(most, 3000 * 3000) << "the largest are painted alone";
    while (painting > 0) std::this_thread::yield();
}

// Strips that several threads paint at once are the same picture to the pixel.
TEST_F(CanvasTest, APictureInStripsIsThePictureInOne) {
    Random chance;
    Bitmap leaf(90, 70);
    for (std::uint32_t& pixel : leaf.pixels) {
        // The cover is a multiple of 85, which gives empty, partly covered and full pixels. No
        // colour part is larger than the cover in the top byte.
        const auto cover = std::uint32_t(chance.Range(0, 4) * 85) & 0xFF;
        pixel = cover << 24 | cover << 16 | cover / 2;
    }
    std::vector<Stroke> strokes;
    const PixelArea all{0, 0, 400, 300};
    for (int i = 0; i < 200; ++i) {
        // The five kinds take turns, so each comes 40 times.
        Stroke s{.kind = Stroke::Kind(i % 5), .alpha = std::uint8_t(chance.Range(100, 256)), .clip = all};
        // Many strokes stick out over an edge, so cutting them off is compared too.
        const int x = chance.Range(-50, 380), y = chance.Range(-50, 280);
        s.colour = 0x40201000;
        s.picture = &leaf;
        s.edgeX = s.edgeY = 20;
        // The areas are 90 by 70, 130 by 100 or 170 by 130, by the remainder of i.
        s.area = {x, y, x + 90 + i % 3 * 40, y + 70 + i % 3 * 30};
        // The size is the inverse of the stretching: 1, 1/1.4 or 1/1.8. Every second stroke of the
        // fifth kind is turned as well.
        const float turn = i % 10 == 4 ? 0.3f : 0, size = 1 / (1 + float(i % 3) * 0.4f);
        s.mapping = {-float(x) * size, -float(y) * size, size, turn, -turn, size};
        if (s.kind == Stroke::Kind::Plain) s.area = {x, y, x + 90, y + 70};
        // A bend moves pixels up to 12 to either side, so the area is 13 wider than the leaf on
        // both sides.
        if (s.kind == Stroke::Kind::Bent) {
            s.bend = chance.Range(-12.f, 12.f);
            s.area = {x - 13, y, x + 103, y + 70};
        }
        strokes.push_back(s);
    }
    Bitmap whole(400, 300);
    Paint(whole, 0, 0, all, strokes);
    Crew crew;
    for (int round = 1; round <= 50; ++round) {
        Bitmap strips(400, 300);
        // 15 strips of 20 rows cover all 300 rows and none overlaps another, so no two threads
        // write the same pixel. The rounds give differences in timing a chance to show.
        crew.Share(300 / 20,
                   [&](std::size_t i) { Paint(strips, 0, 0, {0, int(i) * 20, 400, int(i) * 20 + 20}, strokes); });
        ASSERT_TRUE(strips.pixels == whole.pixels) << round;
    }
}

// While it grows, a text is one of a size nearby, and yet stands where the right one would.
TEST_F(CanvasTest, AGrowingTextKeepsItsPlace) {
    // Only a canvas that hands its changes to a function lends texts of a nearby size; the
    // fixture's canvas has none and serves as the measure.
    SdlCanvas lending(200, 100, [](const Bitmap&, const std::vector<PixelArea>&) {});
    const auto columns = [](SdlCanvas& on, const TextStyle& style) { // from where to where it is seen
        on.Fill(Bounds::Between({0, 0}, {200, 100}), Colour::Hex("#000000"));
        on.DrawText("Collect", {100, 50}, style);
        on.Show();
        // Starts inside out, so the first bright pixel sets both ends. If nothing is seen it stays
        // (200, 0).
        std::pair seen{200, 0};
        for (int y = 0; y < 100; ++y)
            for (int x = 0; x < 200; ++x)
                if ((on.Shown().Row(y)[x] & 0xFF) > 128) seen = {std::min(seen.first, x), std::max(seen.second, x)};
        return seen;
    };
    for (const auto align : {TextStyle::Align::Left, TextStyle::Align::Centre, TextStyle::Align::Right})
        for (float size = 18; size < 23; size += 0.5f) {
            const TextStyle style{.size = size, .align = align};
            const auto [left, right] = columns(canvas, style);
            const auto [lentLeft, lentRight] = columns(lending, style);
            EXPECT_NEAR(lentLeft, left, 1) << size << " " << int(align);
            EXPECT_NEAR(lentRight, right, 1) << size << " " << int(align);
        }
}

// It gets only what changed, and keeps the rest.
TEST_F(CanvasTest, AWindowShowsWhatWasPainted) {
    Bitmap window(200, 100);
    // Copies only the areas it is told of, so a change that isn't reported leaves the window
    // different from the canvas.
    SdlCanvas shown(200, 100, [&](const Bitmap& picture, const std::vector<PixelArea>& changes) {
        for (const PixelArea& area : changes)
            for (int y = area.top; y < area.bottom; ++y)
                std::copy_n(picture.Row(y) + area.left, area.Width(), window.Row(y) + area.left);
    });
    const auto frame = [&](bool lost, float ball = 150) {
        shown.Fill(Bounds::Between({0, 0}, {200, 100}), Colour::Hex("#102030"));
        shown.Fill(Bounds::Between({ball, 20}, {ball + 10, 30}), Colour::Hex("#F0F0F0"));
        const bool changed = shown.Show(lost);
        return std::pair(changed, window.pixels.front() & 0xFFFFFF);
    };
    EXPECT_EQ(frame(false), std::pair(true, 0x102030u));
    // The window loses its content. The same frame sends nothing, so its first pixel stays 0; with
    // "lost" set all is sent again though nothing has changed.
    window = Bitmap(200, 100);
    EXPECT_EQ(frame(false), std::pair(false, 0u));
    EXPECT_EQ(frame(true), std::pair(true, 0x102030u));
    // The ball's old place must be reported along with its new one, or a second ball would stay in
    // the window.
    for (const float ball : {140.f, 100.f, 60.f, 0.f}) {
        frame(false, ball);
        EXPECT_TRUE(window.pixels == shown.Shown().pixels) << "with the ball at " << ball;
    }
}

TEST_F(CanvasTest, KeepsTheSceneBehindAPanelAndAMovingPanel) {
    int worlds = 0, panels = 0;
    const auto frame = [&](float shift) {
        // The scene is painted only while none is kept under this name. DrawBehind then keeps it,
        // darkened, for the frames that follow.
        if (!canvas.HasBehind("market")) {
            Sky();
            ++worlds;
        }
        canvas.DrawBehind("market", Colour::Hex("#000000").Faded(0.5f));
        const auto panel = [&] {
            canvas.Fill(Bounds::Between({20, 20}, {40, 40}), Colour::Hex("#00FF00"));
            ++panels;
        };
        // The function runs only when no panel is kept under this name. The shift moves the kept
        // one: its box from 20 to 40 stands at 120 to 140 in the last frame, so (130, 30) is green
        // and (30, 30) shows the scene again.
        canvas.DrawTogether("window", panel, {30, 30}, 1, {shift, 0}, 1);
        canvas.Show();
    };
    for (float shift : {0.f, 50.f, 100.f}) frame(shift);
    EXPECT_EQ(std::pair(worlds, panels), std::pair(1, 1));
    EXPECT_EQ(At(30, 30), 0x081018u) << "half the sky";
    EXPECT_EQ(At(130, 30), 0x00FF00u);
    // This frame doesn't draw the kept scene, and that is enough to lose it.
    Sky();
    canvas.Show();
    EXPECT_FALSE(canvas.HasBehind("market")) << "kept only while it is drawn";
}

// Bad rows are named and left out, the good ones beside them count; a picture without a recipe is still seen.
TEST_F(CanvasTest, BrokenArtIsNamedAndNothingStaysInvisible) {
    // The process number keeps runs side by side out of each other's folder.
    const std::filesystem::path folder = testing::TempDir() + "art" + std::to_string(getpid());
    std::filesystem::create_directories(folder / "art");
    // Rows count from 1: the one without a name is row 6 and the bare number is row 8. They have
    // no name to be reported by, so their place is reported.
    std::ofstream(folder / "art" / "a.json") << R"([{"name": "Good", "pic": [{"shape": "box", "fill": "#FF0000"}]},
        {"name": "Colour", "pic": [{"fill": "red"}]}, {"name": "Size", "pic": [{"size": "x"}]},
        {"name": "Word", "pic": [{"colour": "#FF0000"}]}, {"name": "Path", "pic": [{"shape": "poly"}]},
        {"pic": []}, {"name": "Self", "use": "Self"}, 7, {"name": "Empty", "pic": []}])";
    std::ofstream(folder / "art" / "b.json") << "[{";
    RunSettings::Instance().content = folder;
    // "Nowhere" has no row at all. It must be seen like the broken ones.
    for (const char* name : {"Good", "Colour", "Nowhere", "Self", "Empty"}) {
        Sky();
        canvas.DrawPicture(name, {100, 50}, 60);
        canvas.Show();
        EXPECT_GT(Painted(), 1000) << name;
    }
    for (const char* row : {"Colour", "Size", "Word", "Path", "row 6", "Self", "row 8", "Empty"})
        EXPECT_TRUE(Logged("a.json", row)) << row;
    // The second file breaks off as a whole. It is reported by its line and doesn't keep the first
    // from being read.
    EXPECT_TRUE(Logged("b.json", "line 1"));
    EXPECT_FALSE(Logged("a.json", "Good"));
    std::filesystem::remove_all(folder);
}

TEST_F(CanvasTest, AllPicturesOfTheContentCanBePainted) {
    // Without this an empty content folder would pass the two checks below.
    EXPECT_GT(Studio::Current()->Pictures().All().size(), 900u);
    EXPECT_THAT(Studio::Current()->CheckArt(), testing::IsEmpty());
    EXPECT_THAT(run.errors.Entries(), testing::IsEmpty());
}

// What covers a pixel in part is as bright there as beside it.
TEST_F(CanvasTest, PaleThingsHaveNoDarkRim) {
    const auto egg = Studio::Current()->fonts.Emoji("🥚");
    ASSERT_TRUE(egg);
    // Dividing by the cover gives the true brightness: 0.45 at a cover of 0.5 is 0.9, while 0.2
    // would be a dark 0.4. Nearly empty and nearly full pixels are skipped.
    for (int y = 0; y < egg->Height(); ++y)
        for (int x = 0; x < egg->Width(); ++x)
            if (const Ink ink = egg->Row(y)[x]; ink[3] > 0.1f && ink[3] < 0.9f)
                ASSERT_GT(ink[0] / ink[3], 0.7f) << x << ", " << y;
}

// A window that is dragged through all heights asks for letters of every size.
TEST_F(CanvasTest, FewFontFilesStayOpen) {
    // Each entry there is an open file of this process. Reading the folder opens one too, but both
    // counts include it.
    const auto files = [] {
        return std::distance(std::filesystem::directory_iterator("/proc/self/fd"),
                             std::filesystem::directory_iterator());
    };
    const auto write = [&](float size) {
        Sky();
        canvas.DrawText("Collect 收集", {100, 50}, {.size = size, .rimWidth = size / 10});
        canvas.Show();
    };
    // The first ten sizes open what stays open anyway. The forty after them may add two files at
    // most, where a file for each size would add forty.
    for (float size = 10; size < 20; ++size) write(size);
    const auto before = files();
    for (float size = 20; size < 60; ++size) write(size);
    EXPECT_LE(files(), before + 2) << "but for those that texts are measured with";
}

// Two words of an alef and three yods, which hang from the top: the alefs stand at the right end of each.
TEST_F(CanvasTest, HebrewGoesToTheLeft) {
    // Looks at y = 38, which is 12 below the middle of the text: the alef reaches down there and
    // the yods don't.
    const auto inkBelow = [&](int from, int to) {
        int count = 0;
        for (int x = from; x < to; ++x) count += At(x, 38) != 0x102030;
        return count;
    };
    Sky();
    constexpr int left = 20;
    const std::string text = "אייי אייי";
    const int width = int(Canvas::TextWidth(text, 40));
    canvas.DrawText(text, {left + float(width) / 2, 50}, {.size = 40});
    canvas.Show();
    // The first letter of a word stands at its right end. Set from left to right, an alef would
    // put ink into this first fifth.
    EXPECT_EQ(inkBelow(left, left + width / 5), 0);
    EXPECT_GT(inkBelow(left + width * 4 / 5, left + width), 0);
}

TEST_F(CanvasTest, TextsMeasureTheSameInAllSizesAndLanguages) {
    const float ten = Canvas::TextWidth("Merge 5, get 2", 10);
    EXPECT_NEAR(Canvas::TextWidth("Merge 5, get 2", 40), 4 * ten, 0.01f);
    // Each of the two signs is as wide as the size: 2 * 50 = 100.
    EXPECT_NEAR(Canvas::TextWidth("合成", 50), 100, 2);
    EXPECT_GT(Canvas::TextWidth("Слить", 50), 80);
    EXPECT_EQ(Canvas::TextWidth("", 50), 0);
    // Neither byte is a whole letter in UTF-8, yet something must take up room for them.
    EXPECT_GT(Canvas::TextWidth("\xFF\xC3", 50), 0) << "broken letters";
}
} // namespace
