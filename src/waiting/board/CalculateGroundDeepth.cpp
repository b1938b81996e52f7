#include "waiting/board/CalculateGroundDeepth.h"
#include "board/Board.h"
#include "board/DrawnObject.h"
#include "engine/Log.h"
#include "engine/Sequence.h"

void CalculateGroundDeepth::OnEnable() {
    Tweens::After(*this, 0.03f, [this] { StartCalculate(); });
}
void CalculateGroundDeepth::StartCalculate() {
    constexpr float back = 0.15f, behindAll = 6; // the upper pieces lie behind whatever stands on the lower ones
    const Ref<DrawnObject> thing = GetObject().GetInParents<DrawnObject>();
    if (!thing) return Log::Error(GetObject().Name() + " lies on the ground beside nothing");
    const WorldPoint at(GetObject().World().position.XY());
    const Ref<Cell> cell = Board::Current() ? Board::Current()->GetCellNear(at) : nullptr;
    if (thing->InFog() || !cell) return;
    const float depth = offset + (GetObject().Local().position.y >= back ? behindAll : 0);
    GetObject().SetWorldPosition(Vec3(at, depth + cell->Center().y));
}
