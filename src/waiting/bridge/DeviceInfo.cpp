#include "waiting/bridge/DeviceInfo.h"
#include <filesystem>
#include <fstream>

std::string GetMacAddress() {
    std::error_code error;
    for (const auto& interface : std::filesystem::directory_iterator("/sys/class/net", error)) {
        std::string address, digits;
        std::ifstream(interface.path() / "address") >> address;
        for (const char c : address)
            if (c != ':') digits += char(std::toupper(c));
        if (digits.find_first_not_of('0') != digits.npos) return digits;
    }
    return {};
}
