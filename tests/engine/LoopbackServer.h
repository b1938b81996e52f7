#pragma once
#include <atomic>
#include <functional>
#include <map>
#include <string>
#include <thread>
#include <vector>

// A small web server of a test's own, on a free port of this machine. It ends with the test.
//     LoopbackServer server([](const LoopbackServer::Request& request) { return LoopbackServer::Reply{.body = "hello"};
//     }); server.Url("/config")
class LoopbackServer {
public:
    struct Request {
        std::string method, path;                   // with what follows "?"
        std::map<std::string, std::string> headers; // names in small letters
        std::string body;
    };
    struct Reply {
        int status = 200;
        std::vector<std::pair<std::string, std::string>> headers;
        std::string body;
        double delay = 0; // seconds
        bool cut = false; // ends in the middle of the body
    };
    // Called on other threads.
    using Handler = std::function<Reply(const Request&)>;

    explicit LoopbackServer(Handler handler);
    ~LoopbackServer();
    std::string Url(const std::string& path = "/") const;

    // A file with a tag: who already has it hears only that.
    static Reply Tagged(const Request& request, std::string body, const std::string& tag);
    static std::string Gzip(const std::string& text);

private:
    void Accept();
    void Answer(int connection);
    Handler handler;
    int socket, port;
    std::atomic<bool> ending = false;
    std::thread listener;
    std::vector<std::thread> answering;
};
