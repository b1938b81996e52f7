#pragma once
#include <string_view>
#include <typeinfo>

// Called inside a catch block: reports the operation's name, " error!" and what was thrown.
void ReportError(std::string_view operation) noexcept;
// It names who threw, too: a class, or the function that made a handler. "GameLoop.Update error!"
void ReportError(const std::type_info& who, std::string_view operation) noexcept;

// Runs the call; an exception is reported under the operation's name, and the game carries on.
template <class F> void Guarded(std::string_view operation, F&& call) noexcept {
    try {
        call();
    } catch (...) {
        ReportError(operation);
    }
}
template <class F> void Guarded(const std::type_info& who, std::string_view operation, F&& call) noexcept {
    try {
        call();
    } catch (...) {
        ReportError(who, operation);
    }
}
