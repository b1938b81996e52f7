#pragma once
#include "engine/Pch.h"
#include <filesystem>

// Pictures of the game for the stores: with Shift and S, or other keys, one of each size goes into a folder below the
// player's pictures, or below another. The game stands still for so long.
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
    // The folder; without one it is made of its root and its last part.
    std::filesystem::path savePath, buildSavePathRoot;
    std::string buildSavePathExtra;
    std::string keyToHold, keyToPress; // by their names; none to hold: the other is enough. None to press: off
    bool useRenderTexture = true;      // else they are taken from the window, and made as large
    void SetDefaults();
    std::function<void()> DefaultsSet;                  // runs after it
    std::function<bool(const std::string& key)> isHeld; // asks the keyboard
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
    std::filesystem::path BuildSaveLocation() const;
    int GetFileNum(const std::string& base) const;
    void TakeShot(const ShotSize& size) const;
    Routine TakeAll();
    bool isTakingShots = false, wasPressed = false;
};
