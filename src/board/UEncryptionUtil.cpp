/*
 * Turns text into enciphered Base64 and back. Encrypt goes from UTF-8 to UTF-16 bytes, through the
 * cipher, to Base64; Decrypt takes the same steps in reverse. The key is read from its file at
 * each call and widened to UTF-16 as well.
 */
#include "board/UEncryptionUtil.h"
#include "engine/Files.h"
#include "engine/RunSettings.h"
#include "engine/Text.h"
#include "engine/Utf8.h"
#include "foundation/Base64.h"
#include <numeric>

namespace {
std::string Key() {
    return Utf8::ToUtf16(Text::Trim(Files::Read(RunSettings::Instance().content / "maps" / "passworld_key")));
}
} // namespace

std::string UEncryptionUtil::Encrypt(std::string_view text) {
    return Base64::Encode(Encrypt(Key(), Utf8::ToUtf16(text)));
}
std::string UEncryptionUtil::Decrypt(std::string_view text) {
    auto bytes = Base64::Decode(text);
    if (!bytes) throw std::runtime_error("it is not enciphered");
    return Utf8::FromUtf16(Encrypt(Key(), std::move(*bytes)));
}

// RC4.
std::string UEncryptionUtil::Encrypt(std::string_view key, std::string bytes) {
    // The key index below is taken modulo the key's length, which must not be zero.
    if (key.empty()) throw std::runtime_error("the key for the texts of levels is empty");
    std::array<std::uint8_t, 256> state;
    std::iota(state.begin(), state.end(), std::uint8_t(0));
    std::uint8_t i = 0, j = 0;
    for (std::size_t k = 0; k < state.size(); ++k) {
        j = std::uint8_t(j + state[k] + std::uint8_t(key[k % key.size()]));
        std::swap(state[k], state[j]);
    }
    // The loop above counted with k, so i is still 0 and only j has to go back.
    j = 0;
    for (char& byte : bytes) {
        // Both indices are single bytes, so 255 is followed by 0 and they never leave the table.
        j = std::uint8_t(j + state[++i]);
        std::swap(state[i], state[j]);
        byte = char(std::uint8_t(byte) ^ state[std::uint8_t(state[i] + state[j])]);
    }
    return bytes;
}
