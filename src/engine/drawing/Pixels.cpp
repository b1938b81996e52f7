#include "engine/drawing/Pixels.h"
#include <array>
#include <mutex>
#include <new>
#include <sys/mman.h>

namespace {
constexpr std::size_t Large = 128 << 10;             // bytes of what lies in the room
constexpr std::size_t Tile = 4096;                   // it is cut into such pieces
constexpr std::size_t Page = 2 << 20;                // and gets its memory in these, where the system can
constexpr std::size_t Size = std::size_t(256) << 20; // only what is used of it takes memory
constexpr int Spare = 8;                             // pages that nobody uses are kept for what comes next

class Room {
public:
    Room() {
        void* const memory =
            mmap(nullptr, Size + Page, PROT_READ | PROT_WRITE, MAP_PRIVATE | MAP_ANONYMOUS | MAP_NORESERVE, -1, 0);
        if (memory == MAP_FAILED) return;
        begin = static_cast<char*>(memory);
        begin += (Page - reinterpret_cast<std::uintptr_t>(begin) % Page) % Page;
        madvise(begin, Size, MADV_HUGEPAGE);
    }
    // The first place that is large enough: so the last pages stay unused. None when it doesn't fit in.
    void* Take(std::size_t bytes) {
        const std::size_t wanted = (bytes + Tile - 1) / Tile;
        const std::lock_guard lock(guard);
        for (std::size_t i = 0, free = 0; begin && i < taken.size();) {
            if (taken[i] > 0) {
                i += taken[i];
                free = 0;
                continue;
            }
            ++i;
            if (++free < wanted) continue;
            const std::size_t at = i - wanted;
            taken[at] = std::uint32_t(wanted);
            ForEachPage(at, [this](std::size_t page, int tiles) {
                if (users[page] == 0 && has[page]) --spare;
                has[page] = true;
                users[page] += tiles;
            });
            return begin + at * Tile;
        }
        return nullptr;
    }
    // False when it lies elsewhere.
    bool Give(void* pixels) {
        if (!begin || pixels < begin || pixels >= begin + Size) return false;
        const std::size_t at = std::size_t(static_cast<char*>(pixels) - begin) / Tile;
        const std::lock_guard lock(guard);
        ForEachPage(at, [this](std::size_t page, int tiles) {
            users[page] -= tiles;
            if (users[page] == 0) ++spare;
        });
        taken[at] = 0;
        for (std::size_t page = users.size(); spare > Spare;)
            if (has[--page] && users[page] == 0) {
                madvise(begin + page * Page, Page, MADV_DONTNEED);
                has[page] = false;
                --spare;
            }
        return true;
    }

private:
    // That the picture lies in, and how much of it.
    void ForEachPage(std::size_t at, auto&& each) {
        constexpr std::size_t Tiles = Page / Tile;
        for (const std::size_t end = at + taken[at]; at < end;) {
            const std::size_t next = std::min(end, (at / Tiles + 1) * Tiles);
            each(at / Tiles, int(next - at));
            at = next;
        }
    }
    char* begin = nullptr;
    std::array<std::uint32_t, Size / Tile> taken{}; // where a picture begins: how many tiles it has
    std::array<int, Size / Page> users{};           // tiles of each page that are taken
    std::array<bool, Size / Page> has{};            // whether it has memory
    int spare = 0;                                  // pages that have some, and nobody uses it
    std::mutex guard;
};
// Never ends: some pictures go after everything else.
Room& TheRoom() {
    static Room& room = *new Room;
    return room;
}
} // namespace

void* TakePixels(std::size_t bytes) {
    void* const pixels = bytes >= Large ? TheRoom().Take(bytes) : nullptr;
    return pixels ? pixels : operator new(bytes);
}
void GivePixels(void* pixels, std::size_t bytes) {
    if (bytes < Large || !TheRoom().Give(pixels)) operator delete(pixels);
}
