#include "engine/drawing/Pixels.h"
#include <gtest/gtest.h>
#include <random>
#include <thread>

namespace {
// Painters take and give back pictures of all sizes at once. Whatever is new is empty, and nobody paints on another's.
TEST(Pixels, BelongToOnePicture) {
    const auto paint = [](unsigned number) {
        std::minstd_rand random(number);
        std::vector<Pixels<unsigned>> pictures(12);
        for (int i = 0; i < 400; ++i) {
            Pixels<unsigned>& picture = pictures[random() % pictures.size()];
            ASSERT_EQ(std::ranges::count(picture, number), std::ssize(picture));
            const std::size_t most = i % 50 == 0 ? 3'000'000 : 100'000;
            picture = Pixels<unsigned>(random() % most);
            ASSERT_EQ(std::ranges::count(picture, 0u), std::ssize(picture));
            std::ranges::fill(picture, number);
        }
    };
    std::vector<std::jthread> painters;
    for (unsigned number = 1; number <= 6; ++number) painters.emplace_back(paint, number);
}

// More than there is room for lies elsewhere.
TEST(Pixels, AreThereHoweverManyAreAskedFor) {
    std::vector<Pixels<char>> pictures;
    for (int i = 0; i < 12; ++i) pictures.emplace_back(30'000'000).back() = char(i);
    for (int i = 0; i < 12; ++i) EXPECT_EQ(pictures[std::size_t(i)].back(), char(i));
}
} // namespace
