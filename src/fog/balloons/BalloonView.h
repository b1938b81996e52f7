#pragma once
#include "definitions/RewardItem.h"
#include "engine/widgets/Widget.h"

// How delivery balloons look, wherever they are seen: each area has its colour, and what they bring peeps out of the
// basket.
struct BalloonLook {
    static constexpr const char* Basket = "Air_Balloon_Basket"; // in front of what lies in it
    static const char* PictureFor(RewardTargetType area);
    static constexpr std::size_t Slots = 3;
    static constexpr float SlotSize = 0.36f; // of the balloon's picture, as all that follows
    static Vec2 SlotAt(std::size_t slot, std::size_t count);
    // The different things first; the same ones again only if there is room for all that is left.
    static std::vector<std::string> Shown(const std::vector<BundleItem>& cargo, std::size_t slots = Slots);
    static constexpr Vec2 CountAt{0.24f, -0.36f};
    // "x5", to 99. The garden's say nothing.
    static std::string Count(const std::vector<BundleItem>& cargo, RewardTargetType area);
};

// One in the user interface, as large as fits.
class BalloonView : public Widget {
public:
    explicit BalloonView(RewardTargetType area, std::vector<BundleItem> cargo = {}) : area(area) { Set(cargo); }
    const RewardTargetType area;
    void Set(const std::vector<BundleItem>& cargo);
    void Draw(const Brush& brush) override;

private:
    std::vector<std::string> shown;
    std::string count;
};
