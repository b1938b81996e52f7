#pragma once
#include "engine/Crew.h"
#include "engine/drawing/Painter.h"
#include "engine/drawing/Raster.h"
#include <atomic>
#include <functional>
#include <future>
#include <memory>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

// A cache of bitmaps: the pictures that a canvas has made, each in the sizes it was drawn in. While a size changes from
// frame to frame the nearest one is lent; when it rests, the right one is made beside the game. What is large, or too
// much at once, is a small sketch for the first few frames, so that nobody waits for it.
class Shelf {
public:
    struct Kept {
        Bitmap bitmap;
        int left = 0, top = 0;     // of the bitmap in the picture: empty borders are cut off
        int width = 0, height = 0; // of the whole picture
        int askedWidth = 0, askedHeight = 0;
        bool isSketch = false;
        bool isMissing = false;   // there was no memory for it; it is tried again
        std::uint64_t number = 0; // no other picture ever has it
        std::uint64_t used = 0;
    };
    using Paint = std::function<Bitmap(int width, int height)>;
    // Whether the picture must be painted inside the call, or on any thread and later.
    enum class When { Now, Later };

    // While it is painted a picture takes many times its room. So many pixels are painted at once for a frame, and as
    // many beside the game; a picture that has more is painted alone.
    static constexpr int AtOnce = 512 * 1024;

    // Patient: nothing is lent, every picture has its right size at once.
    Shelf(Crew& crew, bool patient) : crew(crew), patient(patient) {}

    // How it is painted is asked only if needed: howTo() answers a Paint. What is painted may measure otherwise, but
    // always in the same way: a shadow is longer than its thing. What is more than so many times larger or smaller
    // isn't lent.
    template <class HowTo>
    const Kept& Get(std::string_view key, int width, int height, When when, HowTo howTo, float times = 4) {
        Sizes& sizes = Find(key);
        Kept* kept = Nearest(sizes, width, height, times);
        if (!kept)
            kept = &Make(sizes, width, height, when, howTo());
        else if ((kept->askedWidth != width || kept->askedHeight != height) &&
                 Rests(sizes, width, height, kept->isSketch))
            Improve(sizes, width, height, when, howTo());
        kept->used = frame;
        lentSketch |= kept->isSketch;
        return *kept;
    }
    // The next frame may take long: no sketches, and what is lent has nearly the right size.
    void TakeTime() { patientFrame = frame + 1; }
    bool lentSketch = false; // since somebody took it back
    // What was lent since the last call may be empty until now.
    void Finish();
    void EndFrame();
    // Keeps only what the last frames have used.
    void LetGo();

private:
    struct Wish {
        int width = 0, height = 0;
        std::uint64_t first = 0, last = 0; // frames
        std::future<std::unique_ptr<Kept>> making;
    };
    struct Sizes {
        std::vector<std::unique_ptr<Kept>> made;
        std::vector<Wish> wishes;
    };
    struct Hash {
        using is_transparent = void;
        std::size_t operator()(std::string_view text) const { return std::hash<std::string_view>()(text); }
    };
    bool IsPatient() const { return patient || frame == patientFrame; }
    Sizes& Find(std::string_view key);
    Kept* Nearest(Sizes& sizes, int width, int height, float least);
    Kept& Make(Sizes& sizes, int width, int height, When when, Paint paint);
    bool Rests(Sizes& sizes, int width, int height, bool isSketch);
    void Improve(Sizes& sizes, int width, int height, When when, Paint paint);
    void Sweep();
    static void Fill(Kept& kept, const Paint& paint, std::atomic<bool>& isShort);

    Crew& crew;
    std::unordered_map<std::string, Sizes, Hash, std::equal_to<>> all;
    std::vector<std::pair<Kept*, Paint>> unpainted;
    std::shared_ptr<std::atomic<int>> busy = std::make_shared<std::atomic<int>>(0); // pixels painted beside the game
    std::shared_ptr<std::atomic<bool>> isShort = std::make_shared<std::atomic<bool>>(false); // of memory
    std::uint64_t frame = 1, numbers = 0;
    double spent = 0; // seconds of this frame
    int fresh = 0;    // pixels that are seen for the first time, and not painted yet
    std::uint64_t patientFrame = 0;
    bool patient;
};
