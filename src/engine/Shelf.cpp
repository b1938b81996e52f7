#include "engine/Shelf.h"
#include <chrono>
#include <condition_variable>
#include <mutex>
#include <thread>

namespace {
constexpr std::uint64_t Rest = 6;                   // frames after which a size counts as settled
constexpr double Patience = 0.004;                  // seconds of a frame for what can't be made beside the game
constexpr int Large = 160 * 1024;                   // pixels of a picture that nobody waits for
constexpr int Much = 4 * Large;                     // and of all that are seen for the first time at once
constexpr float Sketch = 0.3f;                      // the size of what is beyond
constexpr std::size_t Room = std::size_t(48) << 20; // bytes
constexpr std::uint64_t Shown = 20;                 // frames for which a picture stays in any case

double Now() {
    return std::chrono::duration<double>(std::chrono::steady_clock::now().time_since_epoch()).count();
}
template <class T> bool Ready(const std::future<T>& future) {
    return future.wait_for(std::chrono::seconds(0)) == std::future_status::ready;
}
int Helpers() {
    return std::clamp(int(std::thread::hardware_concurrency()), 1, 16);
}

// Pictures have wide empty borders; cut off, they take less room and time.
void Take(Shelf::Kept& kept, Bitmap whole) {
    int left = whole.width, right = 0, top = whole.height, bottom = 0;
    for (int y = 0; y < whole.height; ++y)
        for (int x = 0; x < whole.width; ++x)
            if (whole.Row(y)[x]) {
                left = std::min(left, x);
                right = std::max(right, x + 1);
                top = std::min(top, y);
                bottom = y + 1;
            }
    kept.width = whole.width;
    kept.height = whole.height;
    if (right <= left) return;
    kept.left = left;
    kept.top = top;
    if (right - left == whole.width && bottom - top == whole.height) {
        kept.bitmap = std::move(whole);
        return;
    }
    kept.bitmap = Bitmap(right - left, bottom - top);
    kept.bitmap.opaque = whole.opaque;
    for (int y = top; y < bottom; ++y) std::copy(whole.Row(y) + left, whole.Row(y) + right, kept.bitmap.Row(y - top));
}
} // namespace

// Where memory runs out a picture is left out for a moment, and the game goes on.
void Shelf::Fill(Kept& kept, const Paint& paint, std::atomic<bool>& isShort) {
    try {
        Take(kept, paint(kept.askedWidth, kept.askedHeight));
    } catch (const std::bad_alloc&) {
        kept.bitmap = {};
        kept.width = kept.askedWidth;
        kept.height = kept.askedHeight;
        kept.isMissing = isShort = true;
    }
}

Shelf::Sizes& Shelf::Find(std::string_view key) {
    const auto found = all.find(key);
    return found != all.end() ? found->second : all[std::string(key)];
}

// Rather a larger one: shrinking looks better than growing. One of a wholly other size is none. Where there is time
// only a neighbouring size is lent, to what moves.
Shelf::Kept* Shelf::Nearest(Sizes& sizes, int width, int height, float least) {
    constexpr float Near = 1.3f;
    if (frame == patientFrame) least = std::min(least, Near);
    Kept* best = nullptr;
    for (const auto& kept : sizes.made) {
        if (kept->askedWidth == width && kept->askedHeight == height) return kept.get();
        const float wide = float(kept->askedWidth) / float(width), high = float(kept->askedHeight) / float(height);
        const float off = std::max({wide * 0.9f, 1 / wide, high * 0.9f, 1 / high});
        if (!patient && off < least) {
            least = off;
            best = kept.get();
        }
    }
    return best;
}

Shelf::Kept& Shelf::Make(Sizes& sizes, int width, int height, When when, Paint paint) {
    Kept& kept = *sizes.made.emplace_back(std::make_unique<Kept>());
    kept.askedWidth = width;
    kept.askedHeight = height;
    kept.number = ++numbers;
    if (when == When::Now) {
        Fill(kept, paint, *isShort);
        return kept;
    }
    fresh += width * height;
    if (!IsPatient() && (width * height > Large || fresh > Much) && std::min(width, height) > 32) {
        kept.isSketch = true;
        kept.askedWidth = int(std::ceil(float(width) * Sketch));
        kept.askedHeight = int(std::ceil(float(height) * Sketch));
    }
    unpainted.emplace_back(&kept, std::move(paint));
    return kept;
}

void Shelf::Finish() {
    std::mutex guard;
    std::condition_variable hasRoom;
    int painting = 0; // pixels
    crew.Share(unpainted.size(), [&](std::size_t i) {
        auto& [kept, paint] = unpainted[i];
        const int pixels = kept->askedWidth * kept->askedHeight;
        {
            std::unique_lock lock(guard);
            hasRoom.wait(lock, [&] { return painting == 0 || painting + pixels <= AtOnce; });
            painting += pixels;
        }
        const std::shared_ptr<void> end(nullptr, [&](void*) {
            const std::lock_guard lock(guard);
            painting -= pixels;
            hasRoom.notify_all();
        });
        Fill(*kept, paint, *isShort);
    });
    unpainted.clear();
    fresh = 0;
}

// A sketch isn't looked at for longer than need be: the right one is begun at once.
bool Shelf::Rests(Sizes& sizes, int width, int height, bool isSketch) {
    bool isMade = false; // or nearly
    std::erase_if(sizes.wishes, [&](Wish& w) {
        if (!w.making.valid()) return w.last + 1 < frame;
        isMade = true;
        if (!Ready(w.making)) return false;
        sizes.made.push_back(w.making.get()); // the next frame has it
        sizes.made.back()->number = ++numbers;
        sizes.made.back()->used = frame;
        return true;
    });
    auto wish =
        std::ranges::find_if(sizes.wishes, [&](const Wish& w) { return w.width == width && w.height == height; });
    if (wish == sizes.wishes.end()) wish = sizes.wishes.insert(wish, {width, height, frame, frame, {}});
    wish->last = frame;
    return !isMade && (isSketch || frame - wish->first >= Rest);
}
void Shelf::Improve(Sizes& sizes, int width, int height, When when, Paint paint) {
    if (when == When::Now) {
        if (spent > Patience) return;
        const double start = Now();
        Make(sizes, width, height, when, std::move(paint));
        spent += Now() - start;
        return;
    }
    const int pixels = std::max(width * height, 2 * AtOnce / Helpers()); // half of the cores are the game's own
    if (*busy > 0 && *busy + pixels > AtOnce) return;
    *busy += pixels;
    const auto wish =
        std::ranges::find_if(sizes.wishes, [&](const Wish& w) { return w.width == width && w.height == height; });
    const auto make = [paint = std::move(paint), busy = busy, isShort = isShort, width, height, pixels] {
        auto kept = std::make_unique<Kept>();
        kept->askedWidth = width;
        kept->askedHeight = height;
        Fill(*kept, paint, *isShort);
        *busy -= pixels;
        return kept;
    };
    try {
        wish->making = std::async(std::launch::async, make);
    } catch (const std::system_error&) { // no thread is to be had: it is asked for again
        *busy -= pixels;
        *isShort = true;
    }
}

void Shelf::EndFrame() {
    if (++frame % 16 == 0) Sweep();
    spent = 0;
}
void Shelf::LetGo() {
    *isShort = true;
    Sweep();
}
// What wasn't drawn for the longest time goes, until the rest fits.
void Shelf::Sweep() {
    std::vector<std::pair<std::uint64_t, std::size_t>> kept; // when each was used, and its bytes
    std::size_t bytes = 0;
    for (const auto& [key, sizes] : all)
        for (const auto& one : sizes.made) {
            kept.emplace_back(one->used, one->bitmap.pixels.size() * 4);
            bytes += kept.back().second;
        }
    const bool givesBack = isShort->exchange(false);
    if (bytes < Room && !givesBack) return;
    std::ranges::sort(kept);
    std::uint64_t oldest = frame - (givesBack ? 2 : Shown); // that stays
    for (const auto& [used, size] : kept) {
        if (used >= oldest) break;
        if (!givesBack && bytes < Room) oldest = used;
        bytes -= size;
    }
    for (auto& [key, sizes] : all) {
        std::erase_if(sizes.made, [&](const auto& one) { return one->isMissing || one->used < oldest; });
        std::erase_if(sizes.wishes,
                      [&](const Wish& w) { return w.last < oldest && (!w.making.valid() || Ready(w.making)); });
    }
    std::erase_if(all, [](const auto& entry) { return entry.second.made.empty() && entry.second.wishes.empty(); });
}
