#pragma once
#include <optional>
#include <string>
#include <string_view>

// Bytes as a text of 64 letters, ending with "=" where they don't fill it.
namespace Base64 {
std::string Encode(std::string_view bytes);
std::optional<std::string> Decode(std::string_view text);
} // namespace Base64
