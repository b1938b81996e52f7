/*
 * Shows new animals as a row of cards in two popups that share Present. For those the player
 * finds, Meet listens to discoveries in the zoo, collects the first of each family in found and
 * asks for a single popup, which takes the whole list when its turn comes. For those the game
 * brings, the caller gives names and a callback that runs when the popup opens. Both turn their
 * data into cards in InitPanel.
 */
#include "zoo/NewAnimals.h"
#include "bridge/QZAnalyticsHelper.h"
#include "definitions/CategoryID.h"
#include "definitions/DiscoveryChain.h"
#include "definitions/Extensions.h"
#include "fog/ZooFog.h"
#include "foundation/Game.h"
#include "foundation/Terms.h"
#include "objects/ItemsDiscovered.h"
#include "quests/QuestFinder.h"
#include "ui/AudioManager.h"
#include "ui/Popups.h"
#include "ui/UIManager.h"
#include "zoo/UISubPanel_ZooPackContainer.h"

const char* RarityBadge(const MatchObjectDefinition& animal) {
    switch (ZooSystem::GetRarilityByAnimal(animal)) {
    case ZooSystem::Rarility::SSR:
        return "icon_ssrRarity";
    case ZooSystem::Rarility::SR:
        return "icon_srRarity";
    // Takes in every other rarity too, also an unknown one, so there is always a badge.
    default:
        return "icon_rRarity";
    }
}

namespace {
class UI_NewAnimalItem : public GoodsCard {
public:
    using GoodsCard::GoodsCard;

protected:
    void Lay() override {
        GoodsCard::Lay();
        Rect room = Area().Inside(16);
        // The lowest 72 are kept free of the picture. The badge's centre sits 40 in from the
        // corner on both axes.
        room.CutBottom(72);
        icon->Put(room);
        if (corner) corner->Put({size * 0.5f - Vec2{40, 40}, {84, 84}});
    }
};
} // namespace

Rect NewAnimalsPanel::Present(std::vector<Card> cards, float more, const char* title) {
    constexpr Vec2 card{300, 380};
    constexpr float around = 20; // of the list's own
    const auto widthOf = [](float count) { return count * (card.x + Skin::Cards) + around; };
    // At most four whole cards, fewer on a narrow screen. With four fitting, three cards show as
    // 3, and six show as 3.5.
    const float most = std::min(4.f, std::floor((size.x - 220) / (card.x + Skin::Cards)));
    const auto count = float(cards.size());
    const float seen = count > most ? most - 0.5f : count; // half of one at the edge says that more follow
    // The window is never narrower than two cards need; a single card gets a list of its own
    // width, centred in it below.
    Rect room =
        AddWindow({widthOf(std::max(2.f, seen)) + 2 * Skin::Padding, card.y + more + 190}, Look::Grape, Say(title));
    const Rect rest = room.CutBottom(more, more > 0 ? Skin::Cards : 0);
    room = room.Middle(widthOf(seen), room.Height());
    Container()
        .Add<LongList<UI_NewAnimalItem>>(
            "scrollView", room, Vec2{card.x, 0},
            [cards](UI_NewAnimalItem& item, int i) {
                const auto& [animal, name] = cards[std::size_t(i)];
                item.Set({.name = name,
                          .picture = animal->PrefabName,
                          .look = Look::CardGold,
                          .corner = RarityBadge(*animal)});
            },
            ScrollView::Along::Horizontal)
        .SetCount(cards.size());
    return rest;
}

// ---- Found by the player

Ref<UIPanel_TipNewAnimal> UIPanel_TipNewAnimal::Open(Animals animals) {
    std::erase(animals, nullptr);
    if (animals.empty()) return {};
    return UIManager::OpenUIPanel<UIPanel_TipNewAnimal>({std::move(animals)}, UILayer::PopupNear);
}
namespace {
PerLevel<std::vector<const MatchObjectDefinition*>> found; // whom the player hasn't been told of

void Meet(const MatchObjectDefinition& kind) {
    if (!Game::InAnZooArea() || !kind.HasCategory(CategoryID::creature)) return;
    // Each creature discovered in the zoo is reported, before the checks that decide whether the
    // player is told.
    QZAnalyticsHelper::AdjustEventTrack("zoo_find", {{"label", kind.PrefabName}});
    // Counts on the discovered list already holding this kind: a size of 1 means it is the first
    // of its family, 2 or more that the family is known.
    if (!kind.ChainObj || kind.ChainObj->GetDiscoveredList().size() != 1) return;
    found->push_back(&kind);
    // Only the first one asks; later ones join the same list. Opening empties it by exchange, so
    // the next find asks again.
    if (found->size() == 1)
        Popups::Ask("new animals", [] { return UIPanel_TipNewAnimal::Open(std::exchange(*found, {})); });
}
} // namespace
void UIPanel_TipNewAnimal::Install() {
    Templates::Add<UIPanel_TipNewAnimal>();
    Popups::InTheWay.Enter("land of the zoo that opens", ZooFog::IsShowing);
    Popups::InTheWay.Enter("the drawer of the zoo", UISubPanel_ZooPackContainer::IsUIZooPackShow);
    Menu_ItemsDiscovered::onItemDiscovered->Connect(Meet);
}
void UIPanel_TipNewAnimal::InitPanel() {
    std::vector<Card> cards;
    for (const MatchObjectDefinition* animal : data.matchDefs) {
        // The card shows the last of the family's chain, not the one just found, under the
        // family's name. Without a chain the animal stands for itself.
        const auto* grown = DiscoveryChain::GetLastPosition(animal->EnglishChainName());
        cards.push_back({grown ? grown : animal, animal->ChainName()});
    }
    Present(std::move(cards));
}
// While it only waits for its turn, it holds nothing up.
void UIPanel_TipNewAnimal::OnOpened() {
    // Has its counterpart in OnRemove; without GoOn there the fog would be left waiting.
    ZooFog::Wait();
    AudioManager::Play(AudioPlayID::LevelUp);
}
void UIPanel_TipNewAnimal::OnRemove() {
    ZooFog::GoOn();
}

// ---- Brought by the game

void UIPanel_ShowNewAnimal::Open(std::function<void()> cb, std::vector<std::string> names) {
    // Without names no panel opens, and the callback isn't called either.
    if (!names.empty()) UIManager::OpenUIPanel<UIPanel_ShowNewAnimal>({std::move(names), std::move(cb)});
}
void UIPanel_ShowNewAnimal::InitPanel() {
    std::vector<Card> cards;
    for (const std::string& name : data.showAnimal)
        if (const auto* animal = MatchObjectDefinition::GetDefinition(name); Extensions::IsAnimal(animal))
            cards.push_back({animal, animal->Name()});
    const Rect foot = Present(std::move(cards), 96, "screen.zoo.asleep");
    Container().Add<PushButton>("_btn_showMe", foot.Middle(360, 92), Look::Leaf, Say("screen.tasks.find")).onClick =
        [this] {
            CloseBtnClickedEvent();
            QuestFinder::PointAtButton("btn_travel");
        };
}
void UIPanel_ShowNewAnimal::OnOpened() {
    if (data.cb) data.cb();
}
