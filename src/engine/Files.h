#pragma once
#include "engine/Json.h"
#include <filesystem>

// Files are read and written whole. What goes wrong is thrown as a runtime_error whose text names the file.
namespace Files {
using Path = std::filesystem::path;

// Letters, digits, "_" and "-". Only such a name may come from data, and become the name of a file.
bool IsPlainName(std::string_view name);
std::string Read(const Path& file);
Json ReadJson(const Path& file);
// Makes the folder if needed. The old file stays until the new one is whole, and also when the disk is full.
void Write(const Path& file, std::string_view text);
} // namespace Files
