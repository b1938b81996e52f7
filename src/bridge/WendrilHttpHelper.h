#pragma once
#include "engine/Web.h"

// Sends forms to the servers of the services. Four are on their way at a time; the others wait their turn.
class WendrilHttpHelper : public Singleton<WendrilHttpHelper> {
public:
    using Fields = std::vector<std::pair<std::string, std::string>>;
    // The answer's text; none for anything but a whole answer with status 200.
    using Callback = std::function<void(const std::optional<std::string>&)>;

    // Without fields it only asks for the address. Empty fields are left out. A file goes along as "file".
    static void MakeRequest(const std::string& url, const Fields& fields, Callback callback, float timeout,
                            const std::string& file = {});

    // ---- Nothing uses it yet
    // The fields stand in the address as they are: "?a=1&b=2". It waits for no others; no text after an error.
    static void GetRequest(const std::string& url, const Fields& fields, Callback callback);

private:
    struct Waiting {
        WebRequest request;
        Callback callback;
    };
    void SendNext();
    std::deque<Waiting> waiting;
    int inFlight = 0;
};
