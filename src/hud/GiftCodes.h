#pragma once

class Json;

// Codes that the player has found somewhere: the cloud knows what they are worth.
class GiftCodes {
public:
    static void Install();
    // Asks for a code.
    static void Open();

private:
    static void OnHandleCdkResult(const Json& answer);
};
