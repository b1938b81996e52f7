#include "bridge/Region.h"
#include "bridge/TarvoSdkBase.h"
#include "engine/Text.h"

bool ServerlessConnect::IsCN() {
    return (forcedCountry->empty() ? Text::Lower(TarvoSdk::Instance().GetLocation()) : *forcedCountry) == "cn";
}
void ServerlessConnect::SetCountry(std::string_view country) {
    *forcedCountry = Text::Lower(country);
}
