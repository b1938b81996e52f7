#include "bridge/TarvoSdkBase.h"
#include "bridge/LocalServices.h"

TarvoSdkBase::TarvoSdkBase() : bridge(std::make_unique<LocalServices>()) {}

Json TarvoSdkBase::Call(const char* operation, const Json::List& arguments) {
    Json answer;
    Guarded(operation, [&] { answer = bridge->Call(operation, arguments); });
    return answer;
}
std::string TarvoSdkBase::GetConfig(Config id) {
    const std::string text = Call("getConfig", int(id)).ToText();
    return text.empty() ? "_" : text;
}
