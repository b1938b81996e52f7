#pragma once
#include "engine/Hook.h"
#include "engine/Promise.h"
#include "engine/Ref.h"
#include "engine/Run.h"
#include <condition_variable>
#include <map>
#include <thread>

struct WebRequest {
    enum class Method { Get, Head, Post };
    std::string url; // http, https or local; anything else fails
    Method method = Method::Get;
    std::vector<std::pair<std::string, std::string>> headers;
    std::string body; // of a post
    float timeout = 50;
    float patience = 50;         // so long a game without a player stands still for it
    std::size_t limit = 4 << 20; // a longer answer fails: read as a document it takes fifty times as much
};

struct WebAnswer {
    int status = 0;    // none: no whole answer came
    std::string error; // why, for developers
    std::string body;
    bool Good() const { return status >= 200 && status < 300; }
    // By its name in small letters; empty when it isn't there.
    std::string Header(const std::string& name) const;
    std::map<std::string, std::string> headers;
};

// Asks servers, on a thread of its own. Answers come at the beginning of a later frame. In a game without a player time
// stands still until they are there: it always takes the same number of frames, so the same seed gives the same game.
class Web : public Singleton<Web> {
public:
    using Call = std::function<void(const WebAnswer&)>;
    Web();
    ~Web();

    // Given up when the owner ends: then no answer comes.
    static void Send(const Ref<Living>& owner, WebRequest request, Call answer);
    // For routines: const WebAnswer answer = co_await Web::Send({.url = address});
    static Promise<WebAnswer> Send(WebRequest request);

    // Whether somebody waits for an answer.
    static bool Waiting();

    // Addresses that begin with "local:" are answered by whoever stands in for a server; nobody else hears of them.
    inline static const Hook<WebAnswer(const WebRequest&)> Local{
        [](const WebRequest&) { return WebAnswer{.error = "no server is here"}; }};
    // Without a network nothing is sent, and every request fails.
    static void SetOffline(bool offline);

    // What stands in an address or a form: "a b" is "a%20b".
    static std::string Escape(std::string_view text);
    static std::string Unescape(std::string_view text);

private:
    struct Transfer;
    struct Asked {
        std::shared_ptr<Transfer> transfer;
        std::optional<Ref<Living>> owner;
        Call answer;
        std::chrono::steady_clock::time_point patience;
    };
    void Start(WebRequest request, std::optional<Ref<Living>> owner, Call answer);
    void Finish(const std::shared_ptr<Transfer>& transfer);
    void DropOrphans();
    void Work();

    std::vector<Asked> asked; // the main thread's
    bool watching = false;
    class Arrivals& arrivals;
    void* multi;
    std::mutex mutex; // guards what follows
    std::vector<std::shared_ptr<Transfer>> begun, dropped;
    int unfinished = 0;
    bool ending = false;
    std::condition_variable finished;
    std::thread worker;
};
