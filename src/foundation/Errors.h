#pragma once
#include <exception>
#include <string_view>

// The error report: what goes wrong on a player's device is counted there, and told to whoever listens to it.
namespace DebugSetting {
void LogError(std::string_view message);
void LogError(const std::exception& error, std::string_view message);
void LogWarning(std::string_view message);
} // namespace DebugSetting
