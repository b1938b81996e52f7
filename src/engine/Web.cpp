/*
 * Carries requests to servers with libcurl on one worker thread and hands the answers back to the
 * main thread. Start lists each request in asked and passes its Transfer to the worker through
 * begun; Work runs it in curl's multi handle and posts Finish through arrivals, which calls
 * whoever asked. DropOrphans comes round while asked isn't empty and names to the worker, through
 * dropped, the transfers whose owners have ended. The mutex guards begun, dropped, unfinished and
 * ending. Local and offline requests skip the worker but come back by the same road.
 */
#include "engine/Web.h"
#include "engine/Arrivals.h"
#include "engine/RunSettings.h"
#include "engine/Text.h"
#include <curl/curl.h>

namespace {
PerRun<bool> inUse, isOffline;
} // namespace

// What goes to the worker and comes back. Only one of the two threads has it at a time.
struct Web::Transfer {
    // curl doesn't copy the body of a post, so this has to stay unchanged until easy is cleaned
    // up.
    WebRequest request;
    WebAnswer answer;
    CURL* easy = nullptr;
    curl_slist* headers = nullptr;

    explicit Transfer(WebRequest asked) : request(std::move(asked)), easy(curl_easy_init()) {
        for (const auto& [name, value] : request.headers)
            headers = curl_slist_append(headers, (name + ": " + value).c_str());
        Set(CURLOPT_URL, request.url.c_str());
        Set(CURLOPT_PROTOCOLS_STR, "http,https");
        // Who asks in secret isn't sent on in the open.
        Set(CURLOPT_REDIR_PROTOCOLS_STR, request.url.starts_with("https:") ? "https" : "http,https");
        Set(CURLOPT_FOLLOWLOCATION, 1L);
        Set(CURLOPT_MAXREDIRS, 5L);
        Set(CURLOPT_SSL_VERIFYPEER, 1L);
        Set(CURLOPT_SSL_VERIFYHOST, 2L);
        Set(CURLOPT_NOSIGNAL, 1L);
        Set(CURLOPT_QUICK_EXIT, 1L); // a name that nobody answers for doesn't hold up the end of the game
        Set(CURLOPT_TIMEOUT_MS, long(request.timeout * 1000));
        Set(CURLOPT_ACCEPT_ENCODING, "");
        Set(CURLOPT_USERAGENT, "Hollowby");
        Set(CURLOPT_HTTPHEADER, headers);
        Set(CURLOPT_HEADERFUNCTION, TakeHeader);
        Set(CURLOPT_HEADERDATA, this);
        Set(CURLOPT_WRITEFUNCTION, TakeBody);
        Set(CURLOPT_WRITEDATA, this);
        Set(CURLOPT_PRIVATE, this);
        if (request.method == WebRequest::Method::Head) Set(CURLOPT_NOBODY, 1L);
        if (request.method != WebRequest::Method::Post) return;
        Set(CURLOPT_POSTFIELDSIZE_LARGE, curl_off_t(request.body.size()));
        Set(CURLOPT_POSTFIELDS, request.body.data());
    }
    // curl reads the header list as long as easy lives, so the list goes last.
    ~Transfer() {
        curl_easy_cleanup(easy);
        curl_slist_free_all(headers);
    }
    Transfer(const Transfer&) = delete;
    template <class T> void Set(CURLoption option, T value) { curl_easy_setopt(easy, option, value); }

    static std::size_t TakeBody(char* bytes, std::size_t, std::size_t count, void* to) {
        // These names stand for the members in their order; a new member of Transfer needs a name
        // here too.
        auto& [request, answer, easy, headers] = *static_cast<Transfer*>(to);
        if (answer.body.size() + count > request.limit) {
            answer.error = "the answer is longer than it may be";
            // Taking less than count makes curl stop with a write error. End then keeps the text
            // set here, because it only fills an empty one.
            return 0;
        }
        answer.body.append(bytes, count);
        return count;
    }
    static std::size_t TakeHeader(char* bytes, std::size_t, std::size_t count, void* to) {
        auto& headers = static_cast<Transfer*>(to)->answer.headers;
        const std::string_view line(bytes, count);
        const std::size_t colon = line.find(':');
        if (line.starts_with("HTTP/")) headers.clear(); // those of a redirection
        if (colon != line.npos) headers[Text::Lower(line.substr(0, colon))] = Text::Trim(line.substr(colon + 1));
        return count;
    }
    // A status is set only for a whole answer. After a failure it stays 0, so Good() is false even
    // if part of a body came.
    void End(CURLcode result) {
        long status = 0;
        curl_easy_getinfo(easy, CURLINFO_RESPONSE_CODE, &status);
        if (result == CURLE_OK)
            answer.status = int(status);
        else if (answer.error.empty())
            answer.error = curl_easy_strerror(result);
    }
};

std::string WebAnswer::Header(const std::string& name) const {
    const auto found = headers.find(name);
    return found == headers.end() ? "" : found->second;
}

Web::Web() : arrivals(Arrivals::Instance()) {
    // Static, so curl is set up once for the process however often a Web is made, and before the
    // worker starts.
    static const CURLcode ready = curl_global_init(CURL_GLOBAL_DEFAULT);
    if (ready != CURLE_OK) throw std::runtime_error(curl_easy_strerror(ready));
    multi = curl_multi_init();
    worker = std::thread([this] { Work(); });
    *inUse = true;
}
Web::~Web() {
    {
        std::lock_guard lock(mutex);
        ending = true;
    }
    // The worker may sleep in curl_multi_poll for up to an hour, so it is woken before the join.
    // multi can go only after the thread that uses it.
    curl_multi_wakeup(multi);
    worker.join();
    curl_multi_cleanup(multi);
}

void Web::Send(const Ref<Living>& owner, WebRequest request, Call answer) {
    Instance().Start(std::move(request), owner, std::move(answer));
}
Promise<WebAnswer> Web::Send(WebRequest request) {
    auto [promise, resolver] = Promise<WebAnswer>::Make();
    // Without an owner the request is never taken for an orphan.
    Instance().Start(std::move(request), {}, [resolver](const WebAnswer& answer) { resolver.Resolve(answer); });
    return promise;
}
void Web::Start(WebRequest request, std::optional<Ref<Living>> owner, Call answer) {
    auto transfer = std::make_shared<Transfer>(std::move(request));
    const std::chrono::milliseconds patience(int(transfer->request.patience * 1000));
    asked.push_back({transfer, std::move(owner), std::move(answer), std::chrono::steady_clock::now() + patience});
    const bool isLocal = transfer->request.url.starts_with("local:");
    if (*isOffline || isLocal) {
        // The error stands unless Local returns an answer, which replaces it whole. Offline, Local
        // isn't asked, so "local:" addresses fail too.
        transfer->answer.error = "there is no network";
        if (!*isOffline) Guarded("Web", [&] { transfer->answer = Local(transfer->request); });
        arrivals.Post([this, transfer] { Finish(transfer); });
    } else {
        std::lock_guard lock(mutex);
        begun.push_back(transfer);
        ++unfinished;
        curl_multi_wakeup(multi);
    }
    // watching stays true while DropOrphans posts itself again, so there is one round of it and
    // not one for each request.
    if (!std::exchange(watching, true)) arrivals.Post([this] { DropOrphans(); });
}

// Each frame while there is anything to wait for.
void Web::DropOrphans() {
    for (const Asked& one : asked) {
        if (!one.owner || *one.owner) continue;
        std::lock_guard lock(mutex);
        // This may be a transfer that is done or never went to the worker; take passes over those.
        dropped.push_back(one.transfer);
        curl_multi_wakeup(multi);
    }
    std::erase_if(asked, [](const Asked& one) { return one.owner && !*one.owner; });
    watching = !asked.empty();
    if (!watching) return;
    if (RunSettings::Instance().headless) {
        // The wait ends when nothing is unfinished, or at the latest patience of all: for 20 and
        // 50 seconds asked together, after 50. Past that moment it returns at once and the frames
        // go on.
        const auto last = std::ranges::max_element(asked, {}, &Asked::patience)->patience;
        std::unique_lock lock(mutex);
        finished.wait_until(lock, last, [&] { return unfinished == 0; });
    }
    arrivals.Post([this] { DropOrphans(); });
}
void Web::Finish(const std::shared_ptr<Transfer>& transfer) {
    const auto found = std::ranges::find(asked, transfer, &Asked::transfer);
    // DropOrphans has given it up already.
    if (found == asked.end()) return;
    // Moved out and erased before the call, since the answer may send a new request and so change
    // asked. The owner is tested once more because it can have ended since the last DropOrphans.
    const Asked one = std::move(*found);
    asked.erase(found);
    if (!one.owner || *one.owner) one.answer(transfer->answer);
}

// Only Start looks at this, so requests already with the worker go on.
void Web::SetOffline(bool offline) {
    *isOffline = offline;
}
std::string Web::Escape(std::string_view text) {
    std::string escaped;
    for (const char c : text) {
        // strchr also finds the zero that ends its list, so a zero byte counts as plain here; the
        // test of c below sends it to "%00".
        const bool plain = std::isalnum(static_cast<unsigned char>(c)) || std::strchr("-_.~", c);
        constexpr const char* digits = "0123456789ABCDEF";
        if (plain && c)
            escaped += c;
        else
            escaped += {'%', digits[static_cast<unsigned char>(c) >> 4], digits[c & 15]};
    }
    return escaped;
}
std::string Web::Unescape(std::string_view text) {
    std::string plain;
    for (std::size_t i = 0; i < text.size(); ++i) {
        unsigned char code = 0;
        const char* digits = text.data() + i + 1;
        // Both digits must be there and be hexadecimal, or the sign stays as it is: "%41" is "A",
        // but "%4" and "%4G" remain. A '+' is a blank; a real plus comes as "%2B", as Escape
        // writes it.
        const bool escaped =
            text[i] == '%' && i + 2 < text.size() && std::from_chars(digits, digits + 2, code, 16).ptr == digits + 2;
        plain += escaped ? char(code) : text[i] == '+' ? ' ' : text[i];
        if (escaped) i += 2;
    }
    return plain;
}

bool Web::Waiting() {
    // inUse is set by the constructor and looked at first, so Instance() isn't reached before a
    // Web was made.
    return *inUse && !Instance().asked.empty();
}
void Web::Work() {
    std::vector<std::shared_ptr<Transfer>> running;
    // Needs the mutex held, since it lowers unfinished. A transfer leaves multi and running
    // together.
    const auto take = [&](const std::shared_ptr<Transfer>& transfer) {
        const auto found = std::ranges::find(running, transfer);
        if (found == running.end()) return;
        curl_multi_remove_handle(multi, transfer->easy);
        running.erase(found);
        --unfinished;
        finished.notify_one();
    };
    for (;;) {
        {
            std::lock_guard lock(mutex);
            if (ending) break;
            for (auto& transfer : begun) {
                curl_multi_add_handle(multi, transfer->easy);
                running.push_back(std::move(transfer));
            }
            begun.clear();
            // After begun, so that a transfer both begun and dropped since the last round is found
            // and taken out again.
            for (const auto& transfer : dropped) take(transfer);
            dropped.clear();
        }
        int count = 0;
        curl_multi_perform(multi, &count);
        while (const CURLMsg* message = curl_multi_info_read(multi, &count)) {
            const CURLcode result = message->data.result;
            const auto done = std::ranges::find(running, message->easy_handle, [](auto& one) { return one->easy; });
            // A copy, because take erases the one in running.
            const std::shared_ptr<Transfer> transfer = *done;
            transfer->End(result);
            // Posted before take lowers unfinished: when a waiting DropOrphans wakes, the answer
            // is already among the arrivals.
            arrivals.Post([this, transfer] { Finish(transfer); });
            std::lock_guard lock(mutex);
            take(transfer);
        }
        constexpr int Hour = 3'600'000; // whoever asks something wakes it
        // A wakeup that comes between the lock above and this call isn't lost: curl lets the next
        // poll return at once.
        curl_multi_poll(multi, nullptr, 0, running.empty() ? Hour : 1000, nullptr);
    }
    // The handles must leave multi before the end of running lets their Transfers clean them up.
    for (const auto& transfer : running) curl_multi_remove_handle(multi, transfer->easy);
}
