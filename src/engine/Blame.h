#pragma once
#include "engine/Guard.h"
#include <typeinfo>

// A guard whose report names who threw: a class, or the function that made a handler. "GameLoop.Update error!"
void ReportError(const std::type_info& who, std::string_view operation) noexcept;

template <class F> void Guarded(const std::type_info& who, std::string_view operation, F&& call) noexcept {
    try {
        call();
    } catch (...) {
        ReportError(who, operation);
    }
}
