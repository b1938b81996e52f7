/*
 * Builds web requests from lists of fields and hands the answer's text to a callback. MakeRequest
 * lets Form write the body, queues the request and calls SendNext, which sends it while fewer than
 * four are on their way; an answer frees its place and starts the next. GetRequest goes past this
 * queue.
 */
#include "bridge/WendrilHttpHelper.h"
#include "foundation/Guid.h"

namespace {
// Without a file the fields form one escaped line: a=1, an empty b and c=x give "a=1&c=x". With a
// file they become parts of a multipart body.
WebRequest Form(const std::string& url, const WendrilHttpHelper::Fields& fields, const std::string& file) {
    WebRequest request{.url = url};
    if (fields.empty()) return request;
    request.method = WebRequest::Method::Post;
    // A fresh GUID, so that the border is not expected to occur inside the values or the file.
    const std::string border = file.empty() ? "" : NewGuid();
    const auto part = [&](const std::string& head, const std::string& body) {
        request.body += "--" + border + "\r\nContent-Disposition: form-data; name=" + head + "\r\n\r\n" + body + "\r\n";
    };
    for (const auto& [name, value] : fields) {
        if (name.empty() || value.empty()) continue;
        if (file.empty())
            request.body += (request.body.empty() ? "" : "&") + Web::Escape(name) + "=" + Web::Escape(value);
        else
            part('"' + Web::Escape(name) + '"', value);
    }
    if (file.empty()) return request;
    // The head closes the name itself and adds a second header line, which is why the other caller
    // brings its own quotes.
    part("\"file\"; filename=\"file.dat\"\r\nContent-Type: application/octet-stream", file);
    // The two dashes at the end mark the last border; the header below names it without dashes.
    request.body += "--" + border + "--\r\n";
    request.headers.emplace_back("Content-Type", "multipart/form-data; boundary=" + border);
    return request;
}
} // namespace

void WendrilHttpHelper::MakeRequest(const std::string& url, const Fields& fields, Callback callback, float timeout,
                                    const std::string& file) {
    // The callback runs at once here, before MakeRequest returns.
    if (url.empty()) return callback({});
    WebRequest request = Form(url, fields, file);
    request.timeout = timeout;
    Instance().waiting.push_back({std::move(request), std::move(callback)});
    Instance().SendNext();
}
void WendrilHttpHelper::GetRequest(const std::string& url, const Fields& fields, Callback callback) {
    std::string address = url;
    // The address still has its first length only before the first field, which therefore gets the
    // "?".
    for (const auto& [name, value] : fields) address += (address.size() == url.size() ? "?" : "&") + name + "=" + value;
    Web::Send({.url = std::move(address)}).Then([callback = std::move(callback)](const WebAnswer& answer) {
        callback(answer.Good() ? std::optional(answer.body) : std::nullopt);
    });
}
void WendrilHttpHelper::SendNext() {
    // Sends one request at most; that is enough, as it is called once for a new request and once
    // for an answer.
    if (inFlight >= 4 || waiting.empty()) return;
    ++inFlight;
    Waiting next = std::move(waiting.front());
    waiting.pop_front();
    Web::Send(std::move(next.request)).Then([this, callback = std::move(next.callback)](const WebAnswer& answer) {
        // The place is freed before SendNext, which would otherwise still count four. The callback
        // comes last, so requests that it makes line up behind those already waiting.
        --inFlight;
        SendNext();
        callback(answer.status == 200 ? std::optional(answer.body) : std::nullopt);
    });
}
