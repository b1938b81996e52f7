#pragma once
#include "definitions/ReadGoods.h"
#include "foundation/DateTime.h"
#include <optional>
#include <set>

// Progress that is kept as plain values, each under a key of its own: on the device, and the same in a document of the
// cloud. One list of them reads and writes both. What is missing, or can't be read, leaves the value as it is:
//     void Fields(SavedKeys& keys) override { keys("JIGSAW_Count", JigsawCount); }
class SavedKeys {
public:
    enum class Way : std::uint8_t { Load, Save };
    explicit SavedKeys(Way way, Json* document = nullptr) : way(way), document(document) {}
    bool IsLoading() const { return way == Way::Load; }

    template <class T> void operator()(const char* key, T& value) {
        if (!IsLoading())
            Keep(key, Write(value));
        else if (const std::optional<std::string> text = Find(key))
            Read(*text, value);
    }

private:
    std::optional<std::string> Find(const char* key) const;
    void Keep(const char* key, const Json& value) const;
    static Json Write(int value) { return value; }
    static Json Write(bool value) { return value; }
    static Json Write(const std::string& value) { return value; }
    static Json Write(const Json& value) { return value.Write(); }
    static Json Write(DateTime value);
    static Json Write(const std::vector<DateTime>& values);
    static Json Write(const std::set<int>& values);
    static Json Write(const std::vector<RewardItem>& values) { return WriteGoods(values); }
    static void Read(const std::string& text, int& value);
    static void Read(const std::string& text, bool& value);
    static void Read(const std::string& text, std::string& value) { value = text; }
    static void Read(const std::string& text, Json& value);
    static void Read(const std::string& text, DateTime& value);
    static void Read(const std::string& text, std::vector<DateTime>& values);
    static void Read(const std::string& text, std::set<int>& values);
    static void Read(const std::string& text, std::vector<RewardItem>& values) { values = ReadGoods(text); }
    Way way;
    Json* document; // none: the device
};
