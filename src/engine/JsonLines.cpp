/*
 * Writes a value by recursion, one line for each item or member, and leaves simple values and
 * empty lists or objects to Json::Write.
 */
#include "engine/JsonLines.h"

namespace {
void Write(std::string& out, const Json& json, std::size_t depth) {
    if (json.Items().empty() && json.Members().empty()) {
        out += json.Write();
        return;
    }
    const char *marks = json.IsList() ? "[]" : "{}", *before = "";
    const auto begin = [&](std::size_t level) { out.append("\n").append(4 * level, ' '); };
    const auto next = [&] {
        // The first time this adds nothing, later the comma that ends the line above; no comma
        // follows the last item.
        out += std::exchange(before, ",");
        begin(depth + 1);
    };
    out += marks[0];
    for (const Json& item : json.Items()) {
        next();
        Write(out, item, depth + 1);
    }
    for (const auto& [name, member] : json.Members()) {
        next();
        out += Json(name).Write() + ": ";
        Write(out, member, depth + 1);
    }
    begin(depth);
    out += marks[1];
}
} // namespace

std::string WriteLines(const Json& json) {
    std::string out;
    Write(out, json, 0);
    return out;
}
