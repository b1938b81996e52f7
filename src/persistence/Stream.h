#pragma once
#include "engine/Log.h"
#include "engine/Space.h"
#include <concepts>
#include <cstdint>
#include <cstring>
#include <functional>
#include <optional>
#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

// What the player has is saved as streams of little-endian values, without names or lengths: the order of the fields is
// everything. So a record lists them once, for both directions:
//
//     template <class Archive> void Fields(Archive& archive) {
//         const int version = archive.Version(2);
//         archive(count, name);
//         archive.Array(parts);
//         if (version > 1) archive.Optional(colour);
//     }
//
// The first error fails the whole stream: what follows is neither written nor read.
struct StreamError : std::runtime_error {
    using runtime_error::runtime_error;
};

template <class T>
concept SavedNumber = std::same_as<T, std::int8_t> || std::same_as<T, std::uint8_t> || std::same_as<T, std::uint16_t> ||
                      std::same_as<T, std::int32_t> || std::same_as<T, std::int64_t> ||
                      std::same_as<T, std::uint64_t> || std::same_as<T, float>;
template <class T, class Archive>
concept SavedRecord = requires(T& record, Archive& archive) { record.Fields(archive); };
// A map or a dictionary: its elements are saved as key and value.
template <class T>
concept SavedMap = requires { typename T::mapped_type; };

class QZBinaryWriter {
public:
    static constexpr bool Reads = false;

    void Write(bool value) { Write(std::uint8_t(value)); }
    void Write(SavedNumber auto value) { bytes.append(reinterpret_cast<const char*>(&value), sizeof value); }
    template <class T>
        requires std::is_enum_v<T>
    void Write(T value) { // four bytes, whatever it is kept in
        Write(std::int32_t(value));
    }
    void Write(Vec3 value);
    void Write(std::string_view text);
    void Write(const std::string& text) { Write(std::string_view(text)); }
    void Write(const char* text) { Write(std::string_view(text)); }
    template <class T>
        requires SavedRecord<T, QZBinaryWriter>
    void Write(const T& record) {
        const_cast<T&>(record).Fields(*this); // writing changes nothing
    }

    template <class... T> void operator()(const T&... values) { (Write(values), ...); }
    // The version that is written now; reading gives the one that was written then.
    template <class T> T Version(T now) {
        Write(now);
        return now;
    }
    // A count, then the elements.
    template <class List> void Array(const List& list) {
        Write(Count(list.size()));
        if constexpr (SavedMap<List>)
            for (const auto& [key, value] : list) (*this)(key, value);
        else
            for (const auto& element : list) Write(element);
    }
    // A count, then the bytes as they are.
    void Bytes(const std::string& raw) {
        Write(Count(raw.size()));
        bytes.append(raw);
    }
    // Whether it is there, and only then the value.
    template <class T> void Optional(const std::optional<T>& value) {
        Write(value.has_value());
        if (value) Write(*value);
    }
    // An array after a byte that means nothing.
    template <class List> void LeadArray(const List& list) {
        Write(std::int8_t(0));
        Array(list);
    }

    const std::string& Bytes() const { return bytes; }

private:
    static std::int32_t Count(std::size_t count);
    std::string bytes;
};

class QZBinaryReader {
public:
    static constexpr bool Reads = true;
    explicit QZBinaryReader(std::string bytes) : bytes(std::move(bytes)) {}

    template <class T> T Read() {
        T value{};
        Read(value);
        return value;
    }
    void Read(bool& value) { value = Read<std::uint8_t>() != 0; }
    void Read(SavedNumber auto& value) { std::memcpy(&value, Take(sizeof value), sizeof value); }
    template <class T>
        requires std::is_enum_v<T>
    void Read(T& value) {
        value = T(Read<std::int32_t>());
    }
    void Read(Vec3& value) { (*this)(value.x, value.y, value.z); }
    void Read(Vec2& value) { (*this)(value.x, value.y); }
    void Read(std::string& text);
    template <class T>
        requires SavedRecord<T, QZBinaryReader>
    void Read(T& record) {
        try {
            record.Fields(*this);
        } catch (...) {
            if constexpr (requires { T::ReadError; }) Log::Error(T::ReadError);
            throw;
        }
    }

    template <class... T> void operator()(T&... values) { (Read(values), ...); }
    template <class T> T Version(T) { return Read<T>(); }
    // What was read before an error stays in the list.
    template <class List> void Array(List& list) {
        list.clear();
        for (std::size_t left = Count(); left > 0; --left) {
            if constexpr (SavedMap<List>) {
                auto key = Read<typename List::key_type>();
                list.insert_or_assign(std::move(key), Read<typename List::mapped_type>());
            } else
                list.push_back(Read<typename List::value_type>());
        }
    }
    template <class T> void Optional(std::optional<T>& value) {
        if (Read<bool>())
            Read(value.emplace());
        else
            value.reset();
    }
    template <class List> void LeadArray(List& list) {
        Read<std::int8_t>();
        Array(list);
    }
    void Bytes(std::string& raw) {
        const std::size_t count = Count();
        raw.assign(Take(count), count);
    }

    std::size_t Left() const { return bytes.size() - at; }
    bool Failed() const { return failed; }

private:
    // Every element takes a byte at least, so a count that says more than is left is damaged; below 0 means none.
    std::size_t Count();
    const char* Take(std::size_t count);
    [[noreturn]] void Fail(const char* why);
    std::string bytes;
    std::size_t at = 0;
    bool failed = false;
};

// What is stored is the Base64 text of a stream. None after an error: then what was stored before stays.
std::optional<std::string> GetSaveStream(const std::function<void(QZBinaryWriter&)>& write);
// False after any error; what was read before it stands in the record.
bool InitFromStream(const std::function<void(QZBinaryReader&)>& read, std::string_view text);

template <class Record>
    requires SavedRecord<Record, QZBinaryWriter>
std::optional<std::string> GetSaveStream(const Record& record) {
    return GetSaveStream([&](QZBinaryWriter& writer) { writer(record); });
}
template <class Record>
    requires SavedRecord<Record, QZBinaryReader>
bool InitFromStream(Record& record, std::string_view text) {
    return InitFromStream([&](QZBinaryReader& reader) { reader(record); }, text);
}
