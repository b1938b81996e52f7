#pragma once
#include "engine/Run.h"

// A question that a lower floor asks of a feature above it. Until that one answers, the neutral answer counts:
//     inline static Hook<bool(CurrencyID)> IsFree{[](CurrencyID) { return false; }};
//     if (IsFree(id)) ...                                        whoever asks
//     Currencies::IsFree.Answer([](CurrencyID id) { ... });      the feature
// Only one answers, the last that wished to. Where several have a say, lower floors offer a list to enter.
template <class Signature> class Hook;
template <class R, class... A> class Hook<R(A...)> {
public:
    constexpr Hook(R (*neutral)(A...)) : neutral(neutral) {}
    R operator()(A... about) const { return *answer ? (*answer)(about...) : neutral(about...); }
    void Answer(std::function<R(A...)> by) const { *answer = std::move(by); }

private:
    R (*neutral)(A...);
    PerRun<std::function<R(A...)>> answer;
};
