#pragma once
#include <string>
#include <string_view>

// Texts are UTF-8 everywhere in the game.
namespace Utf8 {
// What isn't UTF-8 becomes the sign for an unreadable letter.
std::string Clean(std::string_view text);
// A text from far away may be longer than its room: so many letters, and "…" for the rest.
std::string Shorten(std::string text, std::size_t letters);
// As other systems keep texts: two bytes for most letters, the low one first. Unreadable letters are cleaned too.
std::string ToUtf16(std::string_view text);
std::string FromUtf16(std::string_view bytes);
} // namespace Utf8
