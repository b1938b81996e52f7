#pragma once
#include "engine/Pch.h"
#include <filesystem>

// Pictures of the game for the stores: with Shift and S one of each size goes into the player's pictures. The game
// stands still for so long.
class ScreenshotHelper : public Component {
public:
    struct ShotSize {
        int width = 0, height = 0;
        std::string label = {};
        std::string Base() const { return std::to_string(width) + "x" + std::to_string(height); }
    };
    enum class SSHOrientation : std::uint8_t { portrait, landscape };

    static ScreenshotHelper& Instance();
    std::vector<ShotSize> shotInfo;
    std::filesystem::path savePath;
    void SetDefaults();
    // Turns every size; the game is held across.
    void UpdateDimensions(SSHOrientation orientation);

    void GetScreenShots();
    // "tab_1536x2048_3.png": one more than there are of that size, whatever they are called.
    std::string GetScreenShotName(const ShotSize& size) const;
    void Awake() override;
    void Update() override;

    // ---- Nothing uses it yet
    bool IsTakingShots() const { return isTakingShots; }

private:
    static std::filesystem::path BuildSaveLocation();
    int GetFileNum(const std::string& base) const;
    void TakeShot(const ShotSize& size) const;
    Routine TakeAll();
    bool isTakingShots = false;
};
