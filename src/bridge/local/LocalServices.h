#pragma once
#include "bridge/NativeBridge.h"
#include "bridge/ServiceQuestion.h"
#include "engine/Pch.h"
#include "engine/Text.h"
#include <tuple>

// The services of a desktop: real ones, kept in files, as far as one machine can have them. Their parts enter what they
// offer here, by the names of the operations; ServiceSettings says how they behave.
class LocalServices : public NativeBridge, public Living {
public:
    LocalServices();
    ~LocalServices() override;
    Json Call(const std::string& operation, const Json::List& arguments) override;

    // An operation: services.Offer("query", [this](int billingId) { ... }). What the game doesn't give is empty.
    template <class F> void Offer(const std::string& operation, F call) {
        Enter(operation, std::function(std::move(call)));
    }
    // Sends a message. It goes out with the next frame at the earliest, after those before it.
    template <class... F> void Say(const std::string& message, const F&... fields) {
        std::string text;
        ((text += "|" + Text::Of(fields)), ...);
        Queue(message, text.empty() ? text : text.substr(1));
    }
    // A document in a message: it keeps its meaning, and never looks like two fields.
    static std::string Field(const Json& document);

    // False, and a line in the log, when the call throws: whoever waits for an answer then hears of a failure.
    static bool Succeeds(const std::string& what, const std::function<void()>& call);

    // The player chooses, or the settings say what he would. It failed: offline, or as the settings want it. What is
    // held is never answered. Without the name of a service it is something that the device shows by itself.
    static constexpr int Failed = -1;
    void Ask(const std::string& service, ServiceQuestion question);

    // About once a second, while the game is played.
    Signal<> OnSecond;

private:
    template <class R, class... A> void Enter(const std::string& operation, std::function<R(A...)> call) {
        operations[operation] = [call = std::move(call)](const Json::List& given) -> Json {
            std::size_t next = 0;
            std::tuple<std::decay_t<A>...> arguments{
                To<std::decay_t<A>>(next < given.size() ? given[next++] : Json())...};
            if constexpr (std::is_void_v<R>) {
                std::apply(call, arguments);
                return {};
            } else
                return std::apply(call, arguments);
        };
    }
    template <class T> static T To(const Json& value) {
        if constexpr (std::is_same_v<T, std::string>)
            return value.ToText();
        else
            return Text::ToWhole<T>(value.ToText()).value_or(T());
    }

    void Queue(const std::string& message, std::string text);
    void Pump();

    std::map<std::string, std::function<Json(const Json::List&)>> operations;
    struct Message {
        std::string name, text;
        double due; // seconds of frames
    };
    std::deque<Message> outbox;
    bool pumping = false;
    struct Parts;
    std::unique_ptr<Parts> parts; // made last: they enter what they offer
};
