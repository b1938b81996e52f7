#pragma once
#include "engine/Hook.h"

class Json;

// Codes that the player has found somewhere: the cloud knows what they are worth.
class GiftCodes {
public:
    static void Install();
    // Asks for a code.
    static void Open();
    // They are kept for each player, so he has to be known.
    inline static const Hook<void()> SignIn{[] {}};

private:
    static void OnHandleCdkResult(const Json& answer);
};
