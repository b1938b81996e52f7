#include "events/passes/Token_Balloon.h"
#include "board/DrawnObject.h"
#include "foundation/Convert.h"
#include "objects/LootBundle.h"

namespace {
constexpr const char* Name = "Token_Balloon";

void Clear(const std::function<bool(const std::vector<std::string>& loot)>& goes) {
    for (const Ref<DrawnObject>& token : std::vector(DrawnObject::GetDefObject(Name))) {
        const Ref<LootBundle> loot = token->Part<LootBundle>();
        if (goes(loot ? loot->PrefabLoot : std::vector<std::string>())) token->DestroyDrawnObject(DeathReasonID::Clear);
    }
}
} // namespace

void Token_Balloon::Create(int points, WorldPoint at, TimeStamp hunt) {
    constexpr float above = 1.05f;
    const Ref<DrawnObject> token =
        LootBundle::CreateAndSwoopAndSetCustomLootBundle(Name, at + Vec2{0, above}, std::to_string(points), true);
    token->Add<LootBundle>().AddLoot(std::to_string(hunt.GetTime()));
}
int Token_Balloon::PointsOf(const DrawnObject& token) {
    const Ref<LootBundle> loot = token.Part<LootBundle>();
    return loot && loot->HasLoot() ? ConvertExtensions::Int(loot->PrefabLoot.front()) : 0;
}
void Token_Balloon::ClearAll() {
    Clear([](const auto&) { return true; });
}
void Token_Balloon::TryClearAll(TimeStamp hunt) {
    Clear([key = std::to_string(hunt.GetTime())](const auto& loot) { return loot.size() > 1 && loot[1] != key; });
}
