/*
 * Asks before a chest or a zoo crate is opened, then fills it and lets the contents leap out. A
 * tap leads to Ask, which opens the panel with what may be inside; its button calls Chests::Open,
 * where the names come from PackedFor or else are drawn. They go into the chest's LootBundle,
 * which opens in step with the shaking and the light. Animal boxes go straight to Open without the
 * question. Install ties all this to the taps, so it has to run first.
 */
#include "objects/Chests.h"
#include "board/Board.h"
#include "board/DrawnObject.h"
#include "definitions/ChestDefinition.h"
#include "definitions/MatchObjectDefinition.h"
#include "definitions/ZooChestDefinition.h"
#include "foundation/Terms.h"
#include "motion/BaseAnimTween.h"
#include "motion/Effects.h"
#include "motion/Tween.h"
#include "objects/LootBundle.h"
#include "objects/TapCalls.h"
#include "objects/UIPanel_ChestTip.h"
#include "ui/AudioManager.h"
#include "ui/Toast.h"
#include "ui/UIManager.h"

namespace {
// What a crate holds: so many of each rarity that the player can have.
std::vector<Goods> AnimalsIn(const ZooChestDefinition& crate) {
    const struct {
        RarityID rarity;
        const RangeI& amount;
        const char *picture, *term;
    } rows[] = {{RarityID::Common, crate.CommonAmount, "icon_rRarity", "common"},
                {RarityID::Rare, crate.RareAmount, "icon_srRarity", "rare"},
                {RarityID::Legendary, crate.LegendaryAmount, "icon_ssrRarity", "legendary"}};
    std::vector<Goods> goods;
    for (const auto& [rarity, amount, picture, term] : rows) {
        if (amount.Max < 1 || ZooChestDefinition::AnimalsOf(rarity).empty()) continue;
        // From 2 to 5 reads 2-5, while a fixed amount of 3 reads just 3.
        const std::string most = amount.Max > amount.Min ? "-" + std::to_string(amount.Max) : "";
        goods.push_back({.name = Say(std::string("window.habitat.info.") + term),
                         .picture = picture,
                         .note = std::to_string(amount.Min) + most});
    }
    return goods;
}
} // namespace

void UIPanel_OpenChest::InitPanel() {
    const MatchObjectDefinition* kind = MatchObjectDefinition::GetDefinition(data.chestName);
    if (!kind) return;
    constexpr float most = 136, around = 18;
    // Up to 6 things lie in one line, up to 16 in two, more in three.
    const float count = float(data.itemName.size()), lines = count > 16 ? 3 : count > 6 ? 2 : 1;
    // As large as the width allows: 10 things make two lines of 5, so 144 less the gap, with 108
    // as the most. With 20 there are 7 across, which leaves about 103 less the gap. The 1 prevents
    // a division by zero when the list is empty.
    const float side = std::min(lines > 1 ? 108 : most, 720 / std::max(1.f, std::ceil(count / lines)) - Skin::Tabs);
    // There is one gap fewer than there are lines, hence the one taken off.
    const float height = lines * (side + Skin::Tabs) - Skin::Tabs + 2 * around;
    const ZooChestDefinition* crate = ZooChestDefinition::GetDefinition(kind->PrefabName);
    const std::vector<Goods> animals = crate ? AnimalsIn(*crate) : std::vector<Goods>();
    const float rows = float(animals.size()) * (ListRow::Height + Skin::Pair);
    const Rect room = AddMessage({.title = kind->Name(),
                                  .text = Say("window.chest.chance"),
                                  .look = Look::Sun,
                                  .picture = data.chestName,
                                  .isPrize = true,
                                  .more = crate ? rows : height});
    // It can hardly wait.
    Container().GetObject().Find("texture")->Add<Component_GameObjBaseAnimTween>(
        IdleMotion{.sway = 1.5f, .swaySeconds = 0.9f, .jitter = {9, 5}, .jitterSeconds = 1.6f});
    SetStaysOpen(!data.colseWindow);
    AddAnswer("btn_Buy", Look::Leaf, Say("screen.chest.open"), data.openAction);
    // A crate shows a row for each rarity instead of single things, so it returns before the grid
    // is laid out.
    if (crate) {
        Rect rest = room;
        for (const Goods& one : animals)
            Container().Add<ListRow>(one.picture, rest.CutTop(ListRow::Height, Skin::Pair), one);
        Container() // beside the words
            .Add<PushButton>("sprite_QuestIcon", Rect({room.Right() - 36, room.Top() + 41}, {72, 72}), Look::Sky, "?")
            .onClick = [kind] { UIPanel_ChestTip::ZooOpen(*kind); };
        return;
    }
    // All of them are seen at once, the same number in each line, and few lie in the middle.
    const float across = std::ceil(count / lines), width = across * (side + Skin::Tabs) - Skin::Tabs + 2 * around;
    Panel& list = Container().Add<Panel>("IconDrag", room.Middle(width, height));
    list.Add<Box>("inset", list.Area(), Skin::Style(Look::Inset));
    // Runs on from line to line, so that no thing is laid out twice.
    std::size_t next = 0;
    for (const Rect& line : list.Area().Inside(around).Rows(int(lines), Skin::Tabs)) {
        // The last line gets what remains: 7 things lie as 4 and 3.
        const std::size_t end = std::min(next + std::size_t(across), data.itemName.size());
        // Just as wide as its own things, which puts a shorter line in the middle.
        Rect rest = line.Middle(float(end - next) * (side + Skin::Tabs) - Skin::Tabs, side);
        while (next < end) list.Add<Thing>("item", rest.CutLeft(side, Skin::Tabs), data.itemName[next++]).scale = 1.3f;
    }
}

namespace {
using Names = std::vector<std::string>;

// The list function handed in is what differs here between chests and crates; it tells what may
// come out and draws nothing for the player yet.
void Ask(DrawnObject& chest, Names (*mayGive)(const MatchObjectDefinition&)) {
    Names names = mayGive(*chest.OriginalDefinition());
    if (names.empty() && ZooChestDefinition::IsZooChest(chest.GetPrefabName())) return; // no animal is known yet
    UIManager::OpenUIPanel<UIPanel_OpenChest>({.chestName = chest.GetPrefabName(),
                                               .itemName = std::move(names),
                                               .openAction =
                                                   [chest = Ref<DrawnObject>(chest)] {
                                                       // The panel may have stood open for a while, so the
                                                       // chest could be gone or no longer ready for a tap.
                                                       if (chest && chest->InTappableState()) Chests::Open(*chest);
                                                   }},
                                              UILayer::Popup, ShowUIType::AddFirst, false);
}

Names DrawContents(const MatchObjectDefinition& kind) {
    // The box is tested first, so a kind that passed both tests would be opened as a box.
    if (ZooChestDefinition::IsAnimalBox(kind)) return ZooChestDefinition::OpenAnimalBox(kind);
    if (ZooChestDefinition::IsZooChest(kind.PrefabName)) return ZooChestDefinition::OpenZooChestByTap(kind);
    return ChestDefinition::OpenChestByTap(kind);
}

// Light streams out of it as long as things leap out.
void Shine(DrawnObject& chest) {
    constexpr float size = 2.4f, seconds = 1.2f;
    Object& light = chest.GetObject().AddChild("light");
    Picture& beam = light.Add<Picture>();
    beam.name = "fx_Beam";
    beam.size = size;
    beam.offset = {0, size * 0.36f};
    light.SetPosition({0, 0.5f * float(chest.OriginalDefinition()->HeightInTiles), 0.01f}); // behind the lid
    light.SetScale({0.3f, 0.1f});
    // The beam opens in 0.15 seconds, stands for 1.2 and closes in 0.2. After these 1.55 seconds
    // it has to be destroyed, or it would stay on as a child of the chest.
    Tweens::New(light)
        .Append(light, 0.15f, ScaleTo({1, 1}), OutBack)
        .Wait(seconds)
        .Append(light, 0.2f, ScaleTo({0.2f, 0}))
        .OnEnd([&light] { Scene::Instance().Destroy(light); });
}
} // namespace

void Chests::Open(DrawnObject& chest) {
    const MatchObjectDefinition& kind = *chest.OriginalDefinition();
    auto& loot = chest.Add<LootBundle>();
    // What is still inside came from an earlier opening; it has to go before anything new is
    // drawn.
    if (loot.HasLoot()) return;
    // Asked before the contents are drawn, so a full board leaves the chest as it was.
    if (Board::Current()->BoardTooFullFor()) return Toast::TellNoRoom();
    const bool isOfZoo = ZooChestDefinition::IsAnimalBox(kind) || ZooChestDefinition::IsZooChest(kind.PrefabName);
    // A packed answer wins over chance, and an empty one counts as no answer.
    Names names = PackedFor(kind);
    if (names.empty()) names = DrawContents(kind);
    // An ordinary chest without names goes on and plays its opening all the same.
    if (names.empty() && isOfZoo) return; // no animal is known yet
    for (std::string& name : names) loot.AddPrefabLoot(std::move(name));
    // It trembles, then the lid flies up.
    constexpr float wait = 0.45f;
    AudioManager::Play(AudioPlayID::ChestOpen, chest.Position2D());
    Tween::ShakePosition(chest.LocalPositionAnimTarget(), "opens", {0.1f, 0.04f}, wait);
    // The same wait as for the shaking and the light, so that they stay in step; a change belongs
    // in the constant.
    loot.OpenIn(wait);
    Tweens::After(chest, wait, [&chest] {
        Shine(chest);
        const WorldPoint lid = chest.Position2D() + Vec2{0, 0.5f};
        Effects::Play("MergeRays", lid, 1.4f);
        Effects::Play(ParticleSystemConfig::OpenChestPaticle, lid, 1.2f);
        Effects::Play(ParticleSystemConfig::MergeFiveOrOver, lid);
    });
}

void Chests::Install() {
    for (const char* call : {"CustomCall_chestTapped", "CustomCall_MatchchestTapped"})
        TapCalls::Add(call, [](DrawnObject& chest) { Ask(chest, ChestDefinition::GetChestObjectChancePrefabs); });
    // Who looks out of it tells what is in it.
    DrawnObject::OnTapped->Connect([](DrawnObject& box) {
        // This hears of taps on other things too, so whatever isn't an animal box has to be passed
        // by.
        if (ZooChestDefinition::IsAnimalBox(*box.OriginalDefinition())) Open(box);
    });
    // Differs from the chests above in the list it hands to Ask.
    TapCalls::Add("CustomCall_ZoochestTapped",
                  [](DrawnObject& crate) { Ask(crate, ZooChestDefinition::GetChestObjectChancePrefabs); });
}
