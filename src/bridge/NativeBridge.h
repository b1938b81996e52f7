#pragma once
#include "engine/Json.h"
#include "engine/Run.h"

// The services of the device, by the names of their operations. A phone would implement it in its platform's language;
// LocalServices does on a desktop.
class NativeBridge {
public:
    virtual ~NativeBridge() = default;
    // Answers at once, or not at all: null. What comes of it later is sent as a message.
    virtual Json Call(const std::string& operation, const Json::List& arguments) = 0;

protected:
    // What the services have to say, with its fields joined by "|". From any thread; TarvoSdkListener hears it in a
    // later frame, never inside of the call that caused it.
    void Send(std::string message, std::string text);

private:
    class Arrivals& arrivals = ThisRun();
    static Arrivals& ThisRun();
};
