#pragma once
#include "engine/widgets/Views.h"

// Several icons over each other as one picture: a family before its castle, a neighbour with his ticket in the light.
//     panel.Add<MergedImage>("mergedImage", room, std::vector<MergedImage::MergedImageItem>{
//         {"CS_A1", 0, {{0, 40}, {200, 200}}}, {"PR_A3", 1, {{-60, -30}, {90, 90}}}});
class MergedImage : public Widget {
public:
    struct MergedImageItem {
        std::string iconNames; // a thing, money, or any picture
        int depth = 0;         // larger ones stand in front
        Rect place = {};       // from the middle of the whole
    };
    std::vector<MergedImageItem> items;
    explicit MergedImage(std::vector<MergedImageItem> items = {}) : items(std::move(items)) {}
    void Awake() override { PageRefresh(); }

    // After the items have changed.
    void PageRefresh();
    // As passes are sold: each has its size by its name, around the middle of its place, and the light turns.
    void PageRefresh_BattlePass();

private:
    void Build(const std::function<void(Widget& icon, const MergedImageItem& item)>& adjust);
};
