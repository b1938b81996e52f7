#pragma once
#include "engine/Guard.h"
#include "engine/Ref.h"
#include <functional>
#include <memory>
#include <optional>
#include <stdexcept>
#include <string>
#include <vector>

struct Rejected : std::runtime_error {
    using runtime_error::runtime_error;
};
// The value of a promise that only says "done".
struct Done {};

// An answer that comes later, on the main thread. It settles once. The asker holds the Promise, the answerer
// the Resolver; when the last Resolver goes without an answer, the promise is rejected.
template <class T = Done> class Promise {
    struct State {
        std::optional<T> value;
        std::optional<std::string> reason;
        std::vector<std::function<void(State&)>> callbacks;
        bool Settled() const { return value || reason; }
        static void Settle(std::shared_ptr<State> state) {
            auto now = std::exchange(state->callbacks, {});
            for (auto& call : now) Guarded("Promise", [&] { call(*state); });
        }
    };

public:
    class Resolver {
    public:
        void Resolve(T value = {}) const {
            auto state = hold->state;
            if (state->Settled()) return;
            state->value.emplace(std::move(value));
            State::Settle(state);
        }
        void Reject(std::string reason) const {
            auto state = hold->state;
            if (state->Settled()) return;
            state->reason.emplace(std::move(reason));
            State::Settle(state);
        }

    private:
        friend Promise;
        struct Hold {
            std::shared_ptr<State> state;
            explicit Hold(std::shared_ptr<State> s) : state(std::move(s)) {}
            ~Hold() {
                if (state->Settled()) return;
                state->reason.emplace("dropped without an answer");
                State::Settle(state);
            }
        };
        std::shared_ptr<Hold> hold;
    };

    static std::pair<Promise, Resolver> Make() {
        Promise promise;
        Resolver resolver;
        resolver.hold = std::make_shared<typename Resolver::Hold>(promise.state);
        return {promise, resolver};
    }
    static Promise Resolved(T value = {}) {
        Promise promise;
        promise.state->value.emplace(std::move(value));
        return promise;
    }
    static Promise Failed(std::string reason) {
        Promise promise;
        promise.state->reason.emplace(std::move(reason));
        return promise;
    }

    // Asks one after another: each step begins when the one before has its answer. Gives all answers in order, or the
    // reason for which the first one failed; what comes behind it is never asked. An absent step is passed over where
    // steps only say that they are done.
    static Promise<std::vector<T>> Sequence(std::vector<std::function<Promise()>> steps) {
        struct Walk : std::enable_shared_from_this<Walk> {
            std::vector<std::function<Promise()>> steps;
            std::vector<T> got;
            typename Promise<std::vector<T>>::Resolver resolver;
            static Promise Ask(const std::function<Promise()>& step) {
                if (!step) return Failed("Invalid Function");
                try {
                    return step();
                } catch (const std::exception& error) {
                    return Failed(error.what());
                }
            }
            void Next() {
                if (got.size() == steps.size()) return resolver.Resolve(std::move(got));
                auto self = this->shared_from_this();
                const Promise answer = Ask(steps[got.size()]);
                answer.Then([self](const T& value) {
                    self->got.push_back(value);
                    self->Next();
                });
                answer.Catch([self](const std::string& reason) { self->resolver.Reject(reason); });
            }
        };
        auto [promise, resolver] = Promise<std::vector<T>>::Make();
        auto walk = std::make_shared<Walk>();
        if constexpr (std::is_same_v<T, Done>) std::erase_if(steps, [](const auto& step) { return !step; });
        walk->steps = std::move(steps);
        walk->resolver = resolver;
        Guarded("Promise.Sequence", [&] { walk->Next(); });
        return promise;
    }

    // On a settled promise the call runs at once. With an owner, like the panel that asked, it runs only while he
    // lives.
    const Promise& Then(std::function<void(const T&)> call) const {
        return When([call = std::move(call)](State& s) {
            if (s.value) call(*s.value);
        });
    }
    const Promise& Catch(std::function<void(const std::string&)> call) const {
        return When([call = std::move(call)](State& s) {
            if (s.reason) call(*s.reason);
        });
    }
    const Promise& Finally(std::function<void()> call) const {
        return When([call = std::move(call)](State&) { call(); });
    }
    const Promise& Then(Living& owner, std::function<void(const T&)> call) const {
        return Then(std::function<void(const T&)>(OwnedBy(owner, std::move(call))));
    }
    const Promise& Catch(Living& owner, std::function<void(const std::string&)> call) const {
        return Catch(OwnedBy(owner, std::move(call)));
    }
    const Promise& Finally(Living& owner, std::function<void()> call) const {
        return Finally(OwnedBy(owner, std::move(call)));
    }
    // Goes on with another promise, and ends as that one does, or as this one where it fails. Nothing uses it yet.
    Promise Then(std::function<Promise()> next, std::function<void(const std::string&)> failure = {}) const {
        auto [promise, resolver] = Make();
        Then([next = std::move(next), resolver](const T&) {
            const Promise following = next ? next() : Failed("Invalid Next Promise");
            following.Then([resolver](const T& value) { resolver.Resolve(value); });
            following.Catch([resolver](const std::string& reason) { resolver.Reject(reason); });
        });
        Catch([failure = std::move(failure), resolver](const std::string& reason) {
            if (failure) failure(reason);
            resolver.Reject(reason);
        });
        return promise;
    }
    bool Settled() const { return state->Settled(); }
    // The value; throws Rejected with the reason, and is an error before there is an answer.
    T Take() const {
        if (state->reason) throw Rejected(*state->reason);
        return state->value.value();
    }

private:
    const Promise& When(std::function<void(State&)> call) const {
        if (state->Settled()) {
            auto keep = state;
            Guarded("Promise", [&] { call(*keep); });
        } else
            state->callbacks.push_back(std::move(call));
        return *this;
    }
    std::shared_ptr<State> state = std::make_shared<State>();
};
