/*
 * Turns records into Base64 text and back through a writer that appends bytes and a reader that
 * checks every step against what is left. Errors travel as exceptions up to GetSaveStream and
 * InitFromStream, which report them and give an empty result or false.
 */
#include "persistence/Stream.h"
#include "engine/Guard.h"
#include "engine/Utf8.h"
#include "foundation/Base64.h"
#include <bit>
#include <limits>

// Numbers are copied straight from memory, so the machine's byte order is that of the format.
static_assert(std::endian::native == std::endian::little, "streams are little-endian");

void QZBinaryWriter::Write(Vec3 value) {
    (*this)(value.x, value.y, value.z);
}
void QZBinaryWriter::Write(std::string_view text) {
    // Seven bits a byte, the low ones first; the highest bit says that more come.
    auto length = std::uint32_t(Count(text.size()));
    // A length of 300 becomes the bytes AC 02: 44 with the high bit set, then 2.
    for (; length >= 0x80; length >>= 7) Write(std::uint8_t(length | 0x80));
    Write(std::uint8_t(length));
    bytes.append(text);
}
std::int32_t QZBinaryWriter::Count(std::size_t count) {
    // A larger count would turn negative and be read back as none.
    if (count > std::numeric_limits<std::int32_t>::max()) throw StreamError("more than a stream can count");
    return std::int32_t(count);
}

void QZBinaryReader::Read(std::string& text) {
    std::uint64_t length = 0;
    for (int bits = 0;; bits += 7) {
        const auto byte = Read<std::uint8_t>();
        length |= std::uint64_t(byte & 0x7F) << bits;
        if (byte < 0x80) break;
        // The fifth byte must be the last.
        if (bits == 28) Fail("the length of a text has no end");
    }
    text = Utf8::Clean(std::string_view(Take(length), length));
}
std::size_t QZBinaryReader::Count() {
    const auto count = Read<std::int32_t>();
    // A count of 5 with 3 bytes left fails before the loop starts; -1 gives 0.
    if (count > 0 && std::size_t(count) > Left()) Fail("more elements than bytes");
    return std::size_t(std::max(count, 0));
}
const char* QZBinaryReader::Take(std::size_t count) {
    if (failed) Fail("reading on after an error");
    if (count > Left()) Fail("the stream ends too early");
    // Points into the reader's own bytes, so callers copy at once.
    return bytes.data() + std::exchange(at, at + count);
}
void QZBinaryReader::Fail(const char* why) {
    failed = true;
    throw StreamError(why);
}

std::optional<std::string> GetSaveStream(const std::function<void(QZBinaryWriter&)>& write) {
    try {
        QZBinaryWriter writer;
        write(writer);
        return Base64::Encode(writer.Bytes());
    } catch (...) {
        ReportError("MMutils GetSaveStream");
        return {};
    }
}
bool InitFromStream(const std::function<void(QZBinaryReader&)>& read, std::string_view text) {
    if (text.empty()) return false;
    try {
        auto bytes = Base64::Decode(text);
        if (!bytes) throw StreamError("no Base64");
        if (bytes->empty()) return false;
        QZBinaryReader reader(std::move(*bytes));
        read(reader);
        // Also catches an error that the read function swallowed. Bytes left over are no error.
        return !reader.Failed();
    } catch (const std::bad_alloc&) {
        throw; // there is nothing wrong with it, and it must stay as it is
    } catch (...) {
        ReportError("MMUtils InitFromStream");
        return false;
    }
}
