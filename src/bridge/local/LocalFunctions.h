#pragma once
#include "bridge/local/LocalServices.h"

struct WebAnswer;
struct WebRequest;

// What servers do for the game: gift codes, letters about it, and in China everything that the cloud does elsewhere.
class LocalFunctions {
public:
    explicit LocalFunctions(LocalServices& services);

private:
    void Call(const std::string& name, const std::string& json);
    // {"result": "ok", "data": ...} or {"result": "error", "code": ...}
    static Json Claim(const std::string& account, const std::string& code, const std::string& claim);
    static WebAnswer Serve(const WebRequest& request);
    static Json Serve(const std::string& name, const std::string& account, const Json& fields);
    LocalServices& services;
};
