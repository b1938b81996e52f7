#include "bridge/NativeBridge.h"
#include "engine/Arrivals.h"

Arrivals& NativeBridge::ThisRun() {
    return Arrivals::Instance();
}
void NativeBridge::Send(Message message) {
    arrivals.Post([message = std::move(message)] { OnMessage->Raise(message); });
}
