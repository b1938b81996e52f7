#pragma once
#include "engine/Run.h"
#include <array>

class Component_FogArea;

// At home, land that is sold lies under a second layer of clouds, until the player is far enough and has a look at it.
class PremiumLandFogManager : public Singleton<PremiumLandFogManager> {
public:
    // Covers it, and hangs the button over it when its time has come. False: there is nothing more to uncover.
    static bool Cover(Component_FogArea& area, bool isReady);
    static void Reveal(Component_FogArea& area);
    static bool IsCovered(const Component_FogArea& area);
    bool IsClicked(int number) const { return clicked[std::size_t(number - 1)]; }

    template <class Archive> void Fields(Archive& archive) {
        archive.Version(1);
        for (bool& one : clicked) archive(one);
    }

private:
    std::array<bool, 4> clicked{};
};
