#include "engine/Guard.h"
#include "engine/Log.h"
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
