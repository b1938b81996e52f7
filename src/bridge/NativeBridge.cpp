/*
 * Hands each message to Arrivals as a closure with its own copies of both texts.
 */
#include "bridge/NativeBridge.h"
#include "bridge/TarvoSdkListener.h"
#include "engine/Arrivals.h"

Arrivals& NativeBridge::ThisRun() {
    return Arrivals::Instance();
}
void NativeBridge::Send(std::string message, std::string text) {
    arrivals.Post([=] { TarvoSdkListener::Receive(message, text); });
}
