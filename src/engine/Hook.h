#pragma once
#include "engine/Run.h"
#include <source_location>

// A question that a lower floor asks of a feature above it. Until that one answers, the neutral answer counts:
//     inline static Hook<bool(CurrencyID)> IsFree{[](CurrencyID) { return false; }};
//     if (IsFree(id)) ...                                        whoever asks
//     Currencies::IsFree.Answer([](CurrencyID id) { ... });      the feature
// Only one answers: a second answer is an error when the game starts. Tests that answer in a feature's place say
// Replace. Where several have a say, lower floors offer a list to enter.
template <class Signature> class Hook;
template <class R, class... A> class Hook<R(A...)> {
public:
    constexpr Hook(R (*neutral)(A...)) : neutral(neutral) {}
    R operator()(A... about) const { return *answer ? (*answer)(about...) : neutral(about...); }
    void Answer(std::function<R(A...)> by, std::source_location from = std::source_location::current()) const {
        if (*answer)
            throw std::logic_error(std::string(from.file_name()) + ":" + std::to_string(from.line()) +
                                   " answers what a feature answers already");
        Replace(std::move(by));
    }
    void Replace(std::function<R(A...)> by) const { *answer = std::move(by); }

private:
    R (*neutral)(A...);
    PerRun<std::function<R(A...)>> answer;
};
