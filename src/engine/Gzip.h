#pragma once
#include <optional>
#include <string>
#include <string_view>

// What a packed file holds; none when it is damaged, no packed file, or longer than the limit.
std::optional<std::string> Gunzip(std::string_view packed, std::size_t limit = 64 << 20);
