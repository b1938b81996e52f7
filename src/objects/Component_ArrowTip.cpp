#include "objects/Component_ArrowTip.h"
#include "engine/Time.h"
#include "objects/BuildSite.h"
#include "objects/LootBundle.h"
#include "objects/MineObject.h"
#include "objects/ObstacleObject.h"
#include "objects/ThingMark.h"
#include "persistence/ObjectRecord.h"
#include "ui/GuideGate.h"

namespace {
using enum SoftGuideType;
// The most useful first.
constexpr std::pair<std::string_view, SoftGuideType> firsts[] = {
    {"PR_C5", firstOrder}, {"Mana1", firstMana}, {"CH1_A", lockOB}, {"A3Fake", firstBuild},
    {"OB1_TT", lockOB},    {"OB2_TT", lockOB},   {"OB2_A", lockOB}, {"OB3_A", lockOB},
};
// Dishes come before all of them.
std::ptrdiff_t RankOf(const Component_ArrowTip& arrow) {
    const std::string name = arrow.Thing().GetPrefabName();
    if (name.starts_with("RC_")) return -1;
    return std::ranges::find(firsts, name, [](auto& first) { return first.first; }) - firsts;
}
// The player hasn't done such a thing often enough yet.
bool IsNews(const DrawnObject& thing) {
    const auto* first = std::ranges::find(firsts, thing.GetPrefabName(), [](auto& one) { return one.first; });
    return first == std::end(firsts) || GuideGate::IsLegal_Local(first->second);
}
} // namespace

void Component_ArrowTip::TryGuideArrow(DrawnObject& thing) {
    if (!thing.OnLivingLand()) return;
    const std::string name = thing.GetPrefabName();
    const bool isOrder = name.starts_with("RC_") && GuideGate::IsLegal_Local(firstOrder);
    if (isOrder) GuideGate::Unlock_Local(firstOrder);
    if (isOrder || std::ranges::any_of(firsts, [&](const auto& first) {
            return first.first == name && GuideGate::IsLegal_Local(first.second);
        }))
        CreateGuideArrow(thing);
}

void Component_ArrowTip::CreateGuideArrow(DrawnObject& thing) {
    thing.Add<Component_ArrowTip>().hasGuideArrow = true;
    LookAgain();
}
void Component_ArrowTip::Point(DrawnObject& thing, float seconds) {
    if (!thing.OnLivingLand()) return;
    thing.Add<Component_ArrowTip>().secondsLeft = seconds;
    thing.WakeUp();
}
void Component_ArrowTip::Add(DrawnObject& thing, const std::string& group) {
    Point(thing, std::numeric_limits<float>::infinity());
    if (const Ref<Component_ArrowTip> arrow = thing.Part<Component_ArrowTip>()) arrow->group = group;
}
int Component_ArrowTip::GetCountForGroup(const std::string& group) {
    return int(std::ranges::count_if(DrawnObject::GetAllParts<Component_ArrowTip>(), [&](const auto& arrow) {
        return arrow->secondsLeft > 0 && arrow->group == group;
    }));
}
bool Component_ArrowTip::IsShown() const {
    return bool(mark);
}
void Component_ArrowTip::SetCovered(bool on) {
    isCovered = on;
    Thing().WakeUp();
}

std::optional<bool> Component_ArrowTip::IsAtWork() const {
    if (group.empty()) return {};
    if (const Ref<ObstacleObject> obstacle = Thing().Part<ObstacleObject>()) return obstacle->CurentIndex() > 0;
    if (const Ref<MineObject> mine = Thing().Part<MineObject>()) return mine->work.Running();
    return {};
}
bool Component_ArrowTip::Tapped() {
    if (!IsAtWork()) secondsLeft = 0;
    if (Thing().IsCategoryProduct()) hasGuideArrow = false;
    Thing().WakeUp();
    LookAgain();
    return false;
}
void Component_ArrowTip::LookAgain() {
    for (const Ref<Component_ArrowTip>& arrow : DrawnObject::GetAllParts<Component_ArrowTip>())
        if (arrow->hasGuideArrow) arrow->Thing().WakeUp();
}
// One of those that stand is enough for the eye: the most useful.
bool Component_ArrowTip::IsFirst() const {
    return std::ranges::none_of(DrawnObject::GetAllParts<Component_ArrowTip>(), [this](const auto& other) {
        return other->hasGuideArrow && other->Thing().OnLivingLand() && IsNews(other->Thing()) &&
               std::pair(RankOf(*other), other->Thing().Guid()) < std::pair(RankOf(*this), Thing().Guid());
    });
}
// Not while the thing is on its way, nor beside a bubble that shows what it holds.
void Component_ArrowTip::UpdateObject() {
    secondsLeft = IsAtWork().value_or(false) ? 0 : std::max(0.f, secondsLeft - Time::Delta());
    const Ref<LootBundle> loot = Thing().Part<LootBundle>();
    const bool wanted = ((hasGuideArrow && IsNews(Thing()) && IsFirst()) || secondsLeft > 0) && !isCovered &&
                        Thing().Idle() && Thing().OnLivingLand() && !(loot && loot->HasShowLoot());
    if (wanted == bool(mark)) return;
    constexpr float siteBadge = 20; // with the face of who could build there
    if (wanted)
        mark = ThingMark::Hang<ArrowMark>(Thing(), Thing().Part<BuildSite>() ? siteBadge : 0);
    else
        ThingMark::TakeDown(mark);
}

bool Component_ArrowTip::IsIn(const SaveData_DrawnObject& record) {
    return record.hasGuideArrow;
}
void Component_ArrowTip::FillRecord(SaveData_DrawnObject& record) const {
    record.hasGuideArrow = hasGuideArrow;
}
void Component_ArrowTip::ApplyRecord(SaveData_DrawnObject& record) {
    hasGuideArrow = std::exchange(record.hasGuideArrow, false);
}
