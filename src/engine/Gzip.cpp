/*
 * Unpacks gzip data in pieces of 64 KiB until zlib reports the end or an error, or the limit is
 * passed.
 */
#include "engine/Gzip.h"
#include <zlib.h>

std::optional<std::string> Gunzip(std::string_view packed, std::size_t limit) {
    z_stream stream{};
    if (inflateInit2(&stream, 16 + MAX_WBITS) != Z_OK) return {};
    stream.next_in = reinterpret_cast<Bytef*>(const_cast<char*>(packed.data()));
    stream.avail_in = uInt(packed.size());
    std::string text;
    char part[1 << 16];
    int result = Z_OK;
    // Data cut short ends in Z_BUF_ERROR, so the loop stops; the text outgrows the limit by one
    // piece at most.
    while (result == Z_OK && text.size() <= limit) {
        stream.next_out = reinterpret_cast<Bytef*>(part);
        stream.avail_out = sizeof part;
        result = inflate(&stream, Z_NO_FLUSH);
        text.append(part, sizeof part - stream.avail_out);
    }
    inflateEnd(&stream);
    if (result != Z_STREAM_END || text.size() > limit) return {};
    return text;
}
