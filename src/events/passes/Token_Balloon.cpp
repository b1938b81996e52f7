/*
 * Puts balloons on the board that carry their points and their hunt as loot, and finds them again
 * by it. The first piece of loot is the points and the second the hunt's time, both as text.
 * Create writes them in that order and the others read them by place, so the order must stay.
 */
#include "events/passes/Token_Balloon.h"
#include "board/DrawnObject.h"
#include "foundation/Convert.h"
#include "objects/LootBundle.h"

namespace {
constexpr const char* Name = "Token_Balloon";

void Clear(const std::function<bool(const std::vector<std::string>& loot)>& goes) {
    // Goes through a copy, so that destroying tokens can't disturb the loop.
    for (const Ref<DrawnObject>& token : std::vector(DrawnObject::GetDefObject(Name))) {
        const Ref<LootBundle> loot = token->Part<LootBundle>();
        if (goes(loot ? loot->PrefabLoot : std::vector<std::string>())) token->DestroyDrawnObject(DeathReasonID::Clear);
    }
}
} // namespace

Ref<DrawnObject> Token_Balloon::Create(int points, WorldPoint at, TimeStamp hunt) {
    constexpr float above = 1.05f;
    const Ref<DrawnObject> token =
        LootBundle::CreateAndSwoopAndSetCustomLootBundle(Name, at + Vec2{0, above}, std::to_string(points), true);
    token->Add<LootBundle>().AddLoot(std::to_string(hunt.GetTime()));
    return token;
}
int Token_Balloon::PointsOf(const DrawnObject& token) {
    const Ref<LootBundle> loot = token.Part<LootBundle>();
    return loot && loot->HasLoot() ? ConvertExtensions::Int(loot->PrefabLoot.front()) : 0;
}
int Token_Balloon::TakeAll(TimeStamp hunt) {
    int points = 0;
    Clear([&, key = std::to_string(hunt.GetTime())](const auto& loot) {
        const bool isOfIt = loot.size() > 1 && loot[1] == key;
        if (isOfIt) points += ConvertExtensions::Int(loot[0]);
        return isOfIt;
    });
    return points;
}
void Token_Balloon::ClearAll() {
    Clear([](const auto&) { return true; });
}
void Token_Balloon::TryClearAll(TimeStamp hunt) {
    // A balloon without a second piece of loot names no hunt and stays. ClearAll takes it too.
    Clear([key = std::to_string(hunt.GetTime())](const auto& loot) { return loot.size() > 1 && loot[1] != key; });
}
