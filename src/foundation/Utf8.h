#pragma once
#include <string>
#include <string_view>

// Texts are UTF-8 everywhere in the game.
namespace Utf8 {
// What isn't UTF-8 becomes the sign for an unreadable letter.
std::string Clean(std::string_view text);
} // namespace Utf8
