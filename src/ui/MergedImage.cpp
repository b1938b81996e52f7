/*
 * Makes one picture out of several icon widgets, one for each item. Both refreshes go through
 * Build, which drops the old icons and adds new ones by depth; the one for passes then adjusts
 * each icon by its name.
 */
#include "ui/MergedImage.h"
#include "engine/Quiet.h"
#include "engine/Sequence.h"
#include "ui/Parts.h"

void MergedImage::Build(const std::function<void(Widget& icon, const MergedImageItem& item)>& adjust) {
    // All children go, also any that were added from elsewhere.
    for (Object* old : GetObject().Children())
        if (!old->Destroyed()) Scene::Instance().Destroy(*old);
    // Pointers are sorted, so items keeps its order and the number in "pic0" is still the index
    // there. Items of equal depth stay in list order.
    std::vector<const MergedImageItem*> order;
    for (const MergedImageItem& item : items) order.push_back(&item);
    std::ranges::stable_sort(order, {}, &MergedImageItem::depth);
    for (const MergedImageItem* item : order) {
        Thing& icon = Add<Thing>("pic" + std::to_string(item - items.data()), item->place, item->iconNames);
        if (adjust) adjust(icon, *item);
    }
}
void MergedImage::PageRefresh() {
    Build({});
}
void MergedImage::PageRefresh_BattlePass() {
    constexpr float turn = 5; // seconds
    Build([](Widget& icon, const MergedImageItem& item) {
        const bool isLight = item.iconNames == "Light2ForPic";
        // The light reaches over ten cells, all others stand on one.
        const float side = isLight                        ? 45 * 10
                           : item.iconNames == "Boost_WR" ? 210
                           : item.iconNames == "CH_NPC"   ? 135
                                                          : 95;
        icon.Put({item.place.centre, {side, side}});
        if (isLight)
            Tweens::New(icon)
                .Append(icon.GetObject(), turn,
                        [](Object& light, float) {
                            // Turns by the time of the frame, 72 degrees a second at full
                            // liveliness. Adding 360 first keeps the angle from going negative: 0
                            // less 1.2 gives 358.8.
                            const float on = 360 / turn * Time::Delta() * Quiet::Liveliness();
                            light.SetAngle(std::fmod(light.Local().angle + 360 - on, 360.f));
                        })
                .Loop(-1);
    });
}
