#include "waiting/ui/RangeWrapContent.h"

namespace {
constexpr int Lines = 2000; // that an endless list has at a time
}

float RangeWrapContent::LineLength() const {
    const Vec2 one = PlaceOf(across).centre - PlaceOf(0).centre;
    return std::abs(one.x) + std::abs(one.y);
}
void RangeWrapContent::InitWrapContent(int minIndex, int maxIndex) {
    if (!fill) fill = std::move(onInitializeItem);
    onInitializeItem = [this](Widget& item, int index) { fill(item, first + index); };
    const bool hasNoEnd = minIndex == maxIndex;
    isEndless = false; // it stands where it stood until now
    first = hasNoEnd ? minIndex - Lines / 2 * across : minIndex;
    CustomWrapContent::InitWrapContent(hasNoEnd ? Lines * across : maxIndex - minIndex + 1);
    if (!hasNoEnd) return;
    const Ref<ScrollView> view = GetObject().Parent()->Get<ScrollView>();
    view->SetValue(float(Lines / 2) * LineLength() / (view->Before() + view->After()));
    isEndless = true;
    RefreshAllItem();
}
// Long before an end comes near, the same cells stand in the middle again.
void RangeWrapContent::LateUpdate() {
    if (const Ref<ScrollView> view = GetObject().Parent()->Get<ScrollView>(); isEndless && view) {
        const float all = view->Before() + view->After();
        if (std::min(view->Before(), view->After()) < all / 4) {
            const int lines = int(std::round((view->Before() - all / 2) / LineLength()));
            first += lines * across;
            view->SetValue((view->Before() - float(lines) * LineLength()) / all);
            return RefreshAllItem(); // which comes here again
        }
    }
    CustomWrapContent::LateUpdate();
}
