/*
 * Turns the exception being handled into an error in the log. The version with a type puts a
 * readable name before the operation and passes on to the plain one, which does the logging.
 * Neither may let an exception out, as that would end the program.
 */
#include "engine/Guard.h"
#include "engine/Log.h"
#include "engine/Text.h"
#include <cxxabi.h>
#include <exception>

void ReportError(std::string_view operation) noexcept {
    try {
        const std::string text = std::string(operation) + " error!";
        try {
            // Throws the current exception again just to learn its type.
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

namespace {
// Of a handler, "Orders::Install()::{lambda(int)#1}", the function that made it is told.
std::string NameOf(const std::type_info& who) {
    int failed = 0;
    const std::unique_ptr<char, void (*)(void*)> name(abi::__cxa_demangle(who.name(), nullptr, nullptr, &failed),
                                                      std::free);
    std::string plain = Text::Replace(name ? name.get() : who.name(), "(anonymous namespace)::", "");
    if (const std::size_t handler = plain.find("::{lambda"); handler != plain.npos) {
        // The example becomes "Orders::Install()" here and "Orders::Install" below; without a
        // bracket, min makes the second erase do nothing.
        plain.erase(handler);
        plain.erase(std::min(plain.find('('), plain.size()));
    }
    return plain;
}
} // namespace
void ReportError(const std::type_info& who, std::string_view operation) noexcept {
    try {
        ReportError(NameOf(who) + "." + std::string(operation));
    } catch (...) {
        ReportError(operation);
    }
}
