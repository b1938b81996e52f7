#pragma once
#include <cstddef>
#include <vector>

// Where the pixels of pictures lie. Large ones come and go by the megabyte: in the heap they would leave holes between
// what stays, and to get their memory from the system each time takes longer than to paint them. They have a room of
// their own; small ones lie in the heap like anything else.
void* TakePixels(std::size_t bytes); // throws bad_alloc
void GivePixels(void* pixels, std::size_t bytes);

template <class T> struct PixelRoom {
    using value_type = T;
    PixelRoom() = default;
    template <class Other> PixelRoom(const PixelRoom<Other>&) {}
    T* allocate(std::size_t count) { return static_cast<T*>(TakePixels(count * sizeof(T))); }
    void deallocate(T* pixels, std::size_t count) { GivePixels(pixels, count * sizeof(T)); }
    bool operator==(const PixelRoom&) const = default;
};
template <class T> using Pixels = std::vector<T, PixelRoom<T>>;
