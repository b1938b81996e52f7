#include "engine/LoopbackServer.h"
#include "engine/Text.h"
#include <arpa/inet.h>
#include <poll.h>
#include <sys/socket.h>
#include <unistd.h>
#include <zlib.h>

LoopbackServer::LoopbackServer(Handler answers) : handler(std::move(answers)) {
    // Clients that heed this variable then come here directly even where a proxy is set.
    setenv("no_proxy", "127.0.0.1", 1);
    // The port stays 0, so the system picks a free one; getsockname tells which.
    sockaddr_in address{};
    address.sin_family = AF_INET;
    address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
    socklen_t size = sizeof address;
    auto* plain = reinterpret_cast<sockaddr*>(&address);
    socket = ::socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0);
    if (bind(socket, plain, size) != 0 || listen(socket, 16) != 0 || getsockname(socket, plain, &size) != 0)
        throw std::runtime_error("no port for a test's server");
    port = ntohs(address.sin_port);
    // Started last, because the thread uses the socket and the list of threads at once.
    listener = std::thread([this] { Accept(); });
}
LoopbackServer::~LoopbackServer() {
    ending = true;
    // The listener must end first: it adds to the list that the next line walks through. The
    // socket is closed when nobody polls it any more.
    listener.join();
    for (std::thread& one : answering) one.join();
    close(socket);
}
std::string LoopbackServer::Url(const std::string& path) const {
    return "http://127.0.0.1:" + std::to_string(port) + path;
}

void LoopbackServer::Accept() {
    while (!ending) {
        pollfd waiting{socket, POLLIN, 0};
        // Wakes every 20 ms to look at "ending".
        if (poll(&waiting, 1, 20) <= 0) continue;
        const int connection = accept4(socket, nullptr, nullptr, SOCK_CLOEXEC);
        if (connection >= 0) answering.emplace_back([this, connection] { Answer(connection); });
    }
}

// One request on each connection.
void LoopbackServer::Answer(int connection) {
    std::string text;
    const auto read = [&] {
        char part[4096];
        const ssize_t count = recv(connection, part, sizeof part, 0);
        if (count > 0) text.append(part, std::size_t(count));
        return count > 0;
    };
    // Reads until the blank line that ends the head; part of the body may have come with it.
    std::size_t end;
    while ((end = text.find("\r\n\r\n")) == text.npos)
        if (!read()) {
            close(connection);
            return;
        }
    Request request;
    const std::string head = text.substr(0, end);
    const auto lines = Text::Split(head, '\n');
    const auto words = Text::Split(lines[0], ' ');
    request.method = words[0];
    request.path = words[1];
    // Splitting at "\n" leaves a "\r" at the end of each line, which Trim takes off the values.
    for (const std::string_view line : lines)
        if (const auto colon = line.find(": "); colon != line.npos)
            request.headers[Text::Lower(line.substr(0, colon))] = Text::Trim(line.substr(colon + 2));
    const std::size_t length = Text::ToWhole<std::size_t>(request.headers["content-length"]).value_or(0);
    // With a head of 50 bytes and a body of 10 it reads until there are 64. A client that closes
    // early leaves a shorter body.
    while (text.size() < end + 4 + length && read()) {}
    request.body = text.substr(end + 4);

    const Reply reply = handler(request);
    for (double waited = 0; waited < reply.delay && !ending; waited += 0.01)
        std::this_thread::sleep_for(std::chrono::milliseconds(10));
    // The length is that of the whole body, even for HEAD or a cut reply: of 10 bytes promised a
    // cut one sends 5, so the client can tell.
    std::string answer = "HTTP/1.1 " + std::to_string(reply.status) +
                         " Answer\r\nConnection: close\r\nContent-Length: " + std::to_string(reply.body.size()) +
                         "\r\n";
    for (const auto& [name, value] : reply.headers) answer += name + ": " + value + "\r\n";
    answer += "\r\n";
    if (request.method != "HEAD") answer += reply.body.substr(0, reply.cut ? reply.body.size() / 2 : std::string::npos);
    // One call may take only a part. MSG_NOSIGNAL turns a client that has gone into an error
    // instead of a signal that ends the process.
    for (std::size_t sent = 0; sent < answer.size();) {
        const ssize_t count = send(connection, answer.data() + sent, answer.size() - sent, MSG_NOSIGNAL);
        if (count <= 0) break;
        sent += std::size_t(count);
    }
    close(connection);
}

LoopbackServer::Reply LoopbackServer::Tagged(const Request& request, std::string body, const std::string& tag) {
    const auto known = request.headers.find("if-none-match");
    if (known != request.headers.end() && known->second == tag) return {.status = 304, .headers = {{"ETag", tag}}};
    return {.headers = {{"ETag", tag}}, .body = std::move(body)};
}
std::string LoopbackServer::Gzip(const std::string& text) {
    z_stream stream{};
    // Adding 16 to the window bits asks zlib for a gzip header and trailer.
    deflateInit2(&stream, 6, Z_DEFLATED, 16 + MAX_WBITS, 8, Z_DEFAULT_STRATEGY);
    // Room for the worst case, so a single call with Z_FINISH packs it all.
    std::string packed(deflateBound(&stream, text.size()) + 32, '\0');
    stream.next_in = reinterpret_cast<Bytef*>(const_cast<char*>(text.data()));
    stream.avail_in = uInt(text.size());
    stream.next_out = reinterpret_cast<Bytef*>(packed.data());
    stream.avail_out = uInt(packed.size());
    deflate(&stream, Z_FINISH);
    packed.resize(stream.total_out);
    deflateEnd(&stream);
    return packed;
}
