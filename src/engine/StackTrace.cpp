/*
 * Takes up to 32 return addresses from the stack, asks the dynamic linker where each belongs, and
 * writes a demangled name or an offset into its module; addresses without a module are left out.
 */
#include "engine/StackTrace.h"
#include <cxxabi.h>
#include <dlfcn.h>
#include <execinfo.h>
#include <sstream>

std::string GetStackTrace() {
    void* callers[32];
    const int count = backtrace(callers, int(std::size(callers)));
    std::ostringstream trace;
    for (int i = 1; i < count; ++i) { // the first one is this
        Dl_info place{};
        if (!dladdr(callers[i], &place)) continue;
        int failed = 0;
        // The demangler allocates with malloc, hence free. It gives null for a symbol it can't
        // demangle, which then takes the offset.
        const std::unique_ptr<char, void (*)(void*)> name(
            abi::__cxa_demangle(place.dli_sname ? place.dli_sname : "", nullptr, nullptr, &failed), std::free);
        const std::string file = place.dli_fname ? place.dli_fname : "";
        // Without a name, where it lies in its program: a debugger knows more.
        if (name)
            trace << name.get();
        else
            trace << file.substr(file.rfind('/') + 1) << "+0x" << std::hex
                  << static_cast<const char*>(callers[i]) - static_cast<const char*>(place.dli_fbase);
        trace << '\n';
    }
    return trace.str();
}
