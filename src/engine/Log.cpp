/*
 * Prints errors, warnings and information to stderr. During a run an error first goes to the run's
 * ErrorReport, which tells whether its text is new and so gets printed; repeats are only counted.
 * The totals follow when the report is destroyed.
 */
#include "engine/Log.h"
#include "engine/Run.h"
#include "engine/Warnings.h"
#include <algorithm>
#include <cstdio>

namespace {
bool silent = false;

void Print(const char* kind, std::string_view text) {
    if (!silent) std::fprintf(stderr, "%s%.*s\n", kind, int(text.size()), text.data());
}
std::string Joined(std::string_view text, std::string_view thrown) {
    return std::string(text) + (thrown.empty() ? "" : " ") + std::string(thrown);
}
} // namespace

void Log::Error(std::string_view text, std::string_view thrown) {
    // Before and after a run there is nobody to count, but the developer still wants to know.
    const bool first = !GameRun::Exists() || GameRun::Current().errors.Add(text, thrown);
    if (first) Print("error: ", Joined(text, thrown));
}
void Log::Warning(std::string_view text) {
    Print("warning: ", text);
    if (Warnings::Exists()) Warnings::Instance().Add(text);
}
void Log::Information(std::string_view text) {
    Print("", text);
}
void Log::SetSilent(bool on) {
    silent = on;
}

ErrorReport::~ErrorReport() {
    // A text that came 3 times was printed once, and is told again here as "(3 times) ...".
    for (const Entry& entry : entries)
        if (entry.count > 1) Print("error: ", "(" + std::to_string(entry.count) + " times) " + entry.text);
}

bool ErrorReport::Add(std::string_view text, std::string_view thrown) {
    ++count;
    const std::string whole = Joined(text, thrown);
    auto known = std::ranges::find(entries, whole, &Entry::text);
    if (known != entries.end()) {
        ++known->count;
        last = std::size_t(known - entries.begin());
        return false;
    }
    last = entries.size();
    // Entered before onNew is called: if the listener reports the same error, it is already known
    // and doesn't call the listener again.
    entries.push_back({whole, 1});
    // Whoever listens may report an error of its own.
    if (const auto call = onNew) call(text, thrown);
    return true;
}
