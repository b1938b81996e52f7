#include "engine/Blame.h"
#include "engine/Log.h"
#include "engine/Text.h"
#include <cxxabi.h>
#include <exception>

void ReportError(std::string_view operation) noexcept {
    try {
        const std::string text = std::string(operation) + " error!";
        try {
            throw;
        } catch (const std::exception& error) {
            Log::Error(text, error.what());
        } catch (...) {
            Log::Error(text);
        }
    } catch (...) {
        // Out of memory while reporting: there is nothing left to tell it with.
    }
}

void ReportError(const std::type_info& who, std::string_view operation) noexcept {
    try {
        int failed = 0;
        char* name = abi::__cxa_demangle(who.name(), nullptr, nullptr, &failed);
        const std::string plain = Text::Replace(name ? name : who.name(), "(anonymous namespace)::", "");
        std::free(name);
        ReportError(plain + "." + std::string(operation));
    } catch (...) {
        ReportError(operation);
    }
}
