#pragma once
#include "engine/Pch.h"

class Sprite;

// Pictures that the server has chosen, by their web addresses. Each is fetched once, and comes from the disk from then
// on; one that was damaged there is fetched again.
class RemoteTextureSystem {
public:
    // Gives the name by which a Sprite shows it. Whoever ends meanwhile hears nothing.
    static void LoadTextureAsync(Living& owner, const std::string& uri, std::function<void(const std::string&)> loaded,
                                 std::function<void()> failed = {});
    // For one that the server may put another behind the same address: it is fetched in any case, and takes the place
    // of the old one. That stays when it fails.
    static void DownloadTextureAsync(Living& owner, const std::string& uri, std::function<void()> done,
                                     std::function<void()> failed = {});
    // The widget shows what it had until the picture is there, and keeps that when there is none.
    static void Show(Sprite& sprite, const std::string& uri);
    // Where it is kept; empty for an address that nothing is fetched from.
    static std::filesystem::path FileOf(const std::string& uri);

private:
    static void Fetch(Living& owner, const std::string& uri, std::function<void(const std::string&)> loaded,
                      std::function<void()> failed);
    static std::string AddressOf(const std::string& uri);
};
