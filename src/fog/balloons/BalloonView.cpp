/*
 * Draws a delivery balloon and chooses what peeps out of its basket. Set turns the cargo into
 * picture names and a count text through BalloonLook, and Draw uses only these stored results, so
 * a changed cargo shows after the next Set.
 */
#include "fog/balloons/BalloonView.h"
#include "engine/widgets/Brush.h"
#include "ui/Skin.h"

Vec2 BalloonLook::SlotAt(std::size_t slot, std::size_t count) {
    const float aside = float(slot) - float(count - 1) / 2;
    return {aside * 0.13f, -0.15f};
}
const char* BalloonLook::PictureFor(RewardTargetType area) {
    if (area == RewardTargetType::Garden) return "Air_Balloon";
    return area == RewardTargetType::Zoo ? "Air_Balloon_Zoo" : "Air_Balloon_Level";
}
// Left counts the pieces not yet handled, the current one included. With 3 slots, 2 A and 1 B give
// A, A, B: at the second A, 2 slots remain for 2 pieces. With 3 A and 1 B, 2 slots face 3 pieces,
// so the other A's are skipped and A, B remain.
std::vector<std::string> BalloonLook::Shown(const std::vector<BundleItem>& cargo, std::size_t slots) {
    std::vector<std::string> shown;
    std::size_t left = 0;
    for (const BundleItem& item : cargo) left += std::size_t(std::max(0, item.Num));
    for (const BundleItem& item : cargo)
        for (int i = 0; i < item.Num && shown.size() < slots; ++i, --left) {
            const bool isNew = !Contains(shown, item.PrefabName);
            if (isNew || slots - shown.size() >= left)
                shown.push_back(item.PrefabName);
            else { // so are all that follow of it
                left -= std::size_t(item.Num - i);
                break;
            }
        }
    return shown;
}
std::string BalloonLook::Count(const std::vector<BundleItem>& cargo, RewardTargetType area) {
    std::int64_t count = 0;
    for (const BundleItem& item : cargo) count += item.Num;
    if (area == RewardTargetType::Garden || count == 0) return "";
    return "x" + std::to_string(std::min<std::int64_t>(count, 99));
}

void BalloonView::Set(const std::vector<BundleItem>& cargo) {
    shown = BalloonLook::Shown(cargo);
    count = BalloonLook::Count(cargo, area);
}
void BalloonView::Draw(const Brush& brush) {
    const float side = std::min(size.x, size.y);
    brush.Picture(BalloonLook::PictureFor(area), {}, side);
    for (std::size_t i = 0; i < shown.size(); ++i)
        brush.Picture(shown[i], BalloonLook::SlotAt(i, shown.size()) * side, BalloonLook::SlotSize * side);
    // Drawn after the things, so that it covers their lower part.
    brush.Picture(BalloonLook::Basket, {}, side);
    if (!count.empty()) brush.Text(count, BalloonLook::CountAt * side, Skin::OverMap(side * 0.15f));
}
