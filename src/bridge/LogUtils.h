#pragma once
#include <exception>
#include <string>

// Errors of the services' layer. They count like all others, but the device's error log has them in a form of their
// own: with the player's account in the cloud, and who had asked for what failed.
namespace LogUtils {
void LogErrorToSDK(std::string_view message);
void LogErrorToSDK(std::string_view message, const std::exception& error);
// What the device is to hear of the error that is told just now; empty: it is none of these.
const std::string& ToldToSDK();
} // namespace LogUtils
