/*
 * Hands each report straight to Log, with an exception's what() beside the message.
 */
#include "foundation/Errors.h"

void DebugSetting::LogError(std::string_view message) {
    Log::Error(message);
}
void DebugSetting::LogError(const std::exception& error, std::string_view message) {
    Log::Error(message, error.what());
}
void DebugSetting::LogWarning(std::string_view message) {
    Log::Warning(message);
}
