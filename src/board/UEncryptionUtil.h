#pragma once
#include <string>
#include <string_view>

// Texts of levels may be enciphered, so that players don't read in them what lies under the fog. It keeps nobody out
// who has the game: the key lies beside the maps.
namespace UEncryptionUtil {
// With the key of this content. What isn't enciphered at all is thrown as a runtime_error.
std::string Encrypt(std::string_view text);
std::string Decrypt(std::string_view text);
// The bytes alone; the same way forth and back.
std::string Encrypt(std::string_view key, std::string bytes);
} // namespace UEncryptionUtil
