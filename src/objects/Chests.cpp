#include "objects/Chests.h"
#include "board/Board.h"
#include "board/DrawnObject.h"
#include "definitions/ChestDefinition.h"
#include "definitions/MatchObjectDefinition.h"
#include "definitions/ZooChestDefinition.h"
#include "foundation/Terms.h"
#include "motion/BaseAnimTween.h"
#include "motion/Effects.h"
#include "objects/LootBundle.h"
#include "objects/TapCalls.h"
#include "objects/UIPanel_ChestTip.h"
#include "ui/AudioManager.h"
#include "ui/Toast.h"
#include "ui/UIManager.h"

void UIPanel_OpenChest::InitPanel() {
    const MatchObjectDefinition* kind = MatchObjectDefinition::GetDefinition(data.chestName);
    if (!kind) return;
    constexpr float most = 136, least = 84; // rather smaller than out of sight
    const Rect room = AddMessage({.title = kind->Name(),
                                  .text = ScriptLocalization::Get("window.chest.chance"),
                                  .look = Look::Sun,
                                  .picture = data.chestName,
                                  .isPrize = true,
                                  .more = 1.25f * most});
    // It can hardly wait.
    Container().GetObject().Find("texture")->Add<Component_GameObjBaseAnimTween>(
        IdleMotion{.sway = 1.5f, .swaySeconds = 0.9f, .jitter = {9, 5}, .jitterSeconds = 1.6f});
    constexpr float gap = 20, around = 40; // of the list
    const float count = float(data.itemName.size());
    float side = std::min(most, (room.Width() - around + gap) / count - gap);
    // Where they are too many, half of one at the edge says that more follow.
    if (side < least) side = (room.Width() - around + gap) / 6.5f - gap;
    // Few things lie in the middle.
    const float width = std::min(room.Width(), count * (side + gap) - gap + around);
    auto& list = Container().Add<LongList<Thing>>(
        "IconDrag", room.Middle(width, room.Height()), Vec2{side, 0},
        [this](Thing& thing, int i) {
            thing.scale = 1.3f;
            thing.Set(data.itemName[std::size_t(i)]);
        },
        ScrollView::Along::Horizontal);
    list.SetCount(data.itemName.size());
    if (ZooChestDefinition::IsZooChest(kind->PrefabName)) // beside the words
        Container()
            .Add<PushButton>("sprite_QuestIcon", Rect({room.Right() - 36, room.Top() + 41}, {72, 72}), Look::Sky, "?")
            .onClick = [kind] { UIPanel_ChestTip::ZooOpen(*kind); };
    AddAnswer("btn_Buy", Look::Leaf, ScriptLocalization::Get("screen.chest.open"), data.openAction);
}

namespace {
using Names = std::vector<std::string>;

void Ask(DrawnObject& chest, Names (*mayGive)(const MatchObjectDefinition&)) {
    Names names = mayGive(*chest.OriginalDefinition());
    if (names.empty() && ZooChestDefinition::IsZooChest(chest.GetPrefabName())) return; // no animal is known yet
    UIManager::OpenUIPanel<UIPanel_OpenChest>({.chestName = chest.GetPrefabName(),
                                               .itemName = std::move(names),
                                               .openAction =
                                                   [chest = Ref<DrawnObject>(chest)] {
                                                       if (chest && chest->InTappableState()) Chests::Open(*chest);
                                                   }},
                                              UILayer::Popup, ShowUIType::AddFirst, false);
}
} // namespace

void Chests::Open(DrawnObject& chest) {
    const MatchObjectDefinition& kind = *chest.OriginalDefinition();
    auto& loot = chest.Add<LootBundle>();
    if (loot.HasLoot()) return;
    if (Board::Current()->BoardTooFullFor())
        return Toast::ShowScreenFlyTip(ScriptLocalization::Get("message.error.freeSpace"));
    const bool isAnimalBox = ZooChestDefinition::IsAnimalBox(kind);
    const bool isCrate = isAnimalBox || ZooChestDefinition::IsZooChest(kind.PrefabName);
    Names names = PackedFor(kind);
    if (names.empty())
        names = isAnimalBox ? ZooChestDefinition::OpenAnimalBox(kind)
                : isCrate   ? ZooChestDefinition::OpenZooChestByTap(kind)
                            : ChestDefinition::OpenChestByTap(kind);
    if (names.empty() && isCrate) return;
    for (std::string& name : names) loot.AddPrefabLoot(std::move(name));
    Effects::Play("ParticleRoot_OpenChest1", chest.Position2D());
    AudioManager::Play(AudioPlayID::ChestOpen, chest.Position2D());
    loot.OpenIn(isCrate ? 0.25f : 0.35f);
}

void Chests::Install() {
    for (const char* call : {"CustomCall_chestTapped", "CustomCall_MatchchestTapped"})
        TapCalls::Add(call, [](DrawnObject& chest) { Ask(chest, ChestDefinition::GetChestObjectChancePrefabs); });
    // Who looks out of it tells what is in it.
    DrawnObject::OnTapped->Connect([](DrawnObject& box) {
        if (ZooChestDefinition::IsAnimalBox(*box.OriginalDefinition())) Open(box);
    });
    TapCalls::Add("CustomCall_ZoochestTapped",
                  [](DrawnObject& crate) { Ask(crate, ZooChestDefinition::GetChestObjectChancePrefabs); });
}
