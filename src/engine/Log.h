#pragma once
#include <functional>
#include <string>
#include <string_view>
#include <vector>

// What the game tells its developers, a line each. The same error again is counted, not repeated.
namespace Log {
void Error(std::string_view text, std::string_view thrown = {}); // and the words of the exception, if one brought it
void Warning(std::string_view text);
void Information(std::string_view text);
// The switch for all three; errors are counted all the same.
void SetSilent(bool silent);
} // namespace Log

// The errors of a run, each once with its count.
class ErrorReport {
public:
    struct Entry {
        std::string text;
        int count = 0;
    };
    ~ErrorReport();
    // True the first time a text comes.
    bool Add(std::string_view text, std::string_view thrown = {});
    const std::vector<Entry>& Entries() const { return entries; }
    int Count() const { return count; }
    // The one that came last, new or again.
    const Entry& Last() const { return entries[last]; }
    void Clear() {
        entries.clear();
        count = 0;
    }
    // Told of each new error: the native layer.
    std::function<void(std::string_view text, std::string_view thrown)> onNew;
    // The player's id, once he is known.
    std::string who = "UNKNOW";

private:
    std::vector<Entry> entries;
    int count = 0;
    std::size_t last = 0;
};
