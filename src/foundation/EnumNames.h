#pragma once
#include "engine/Text.h"
#include <array>
#include <cstdint>
#include <utility>

// The names of an enumeration's values, as they are written in the code: sheets, logs and reports use them.
// They are known for values from -8 to 247 of an "enum class".
template <class E> class EnumNames {
public:
    static std::string_view Of(E value) {
        const auto at = std::size_t(std::int64_t(value) - first);
        return at < Table().size() ? Table()[at] : std::string_view();
    }
    // By its exact name, or however the letters are written.
    static std::optional<E> Find(std::string_view name, bool ignoreCase = false) {
        for (std::size_t i = 0; i < count; ++i) {
            const std::string_view known = Table()[i];
            if (!name.empty() && (known == name || (ignoreCase && Text::SameLetters(known, name))))
                return E(int(i) + first);
        }
        return {};
    }

    static std::string_view Type() {
        const std::string_view spelt = Spelt<>();
        const auto from = spelt.find("E = ") + 4;
        return spelt.substr(from, spelt.find_first_of(",]", from) - from);
    }

private:
    static constexpr int first = -8, count = 256;
    template <E... values> static constexpr std::string_view Spelt() { return __PRETTY_FUNCTION__; }
    template <int... i> static constexpr std::string_view SpeltAll(std::integer_sequence<int, i...>) {
        return Spelt<E(i + first)...>();
    }
    // "... values = <(Currency)-8, ..., Currency::NONE, Currency::Coins, ..., (Currency)247>]": numbers have no name.
    static const std::array<std::string_view, count>& Table() {
        static const auto table = [] {
            std::array<std::string_view, count> names;
            std::string_view rest = SpeltAll(std::make_integer_sequence<int, count>());
            rest.remove_prefix(rest.rfind('<') + 1);
            for (auto& name : names) {
                const std::string_view one = rest.substr(0, rest.find_first_of(",>"));
                rest.remove_prefix(std::min(one.size() + 2, rest.size()));
                const char behindType = one[one.rfind(')') + 1];
                if (behindType != '-' && !std::isdigit(behindType)) name = one.substr(one.rfind(':') + 1);
            }
            return names;
        }();
        return table;
    }
};
