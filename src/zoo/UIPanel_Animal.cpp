/*
 * Trades a grown animal for a crate with a young one of the next rarity. Each side of the window
 * holds a list, the one chosen from it and the widgets that show both. Clicks only change a choice
 * or the tab; OnRefresh then works out everything seen from those, left side first, because the
 * right list depends on who was chosen on the left. The button hands both choices to Exchange,
 * which takes the animal, owes the crate and commits.
 */
#include "zoo/UIPanel_Animal.h"
#include "board/DrawnObject.h"
#include "definitions/DiscoveryChain.h"
#include "definitions/Extensions.h"
#include "definitions/Rewards.h"
#include "foundation/Terms.h"
#include "motion/Pulse.h"
#include "persistence/Commit.h"
#include "ui/AudioManager.h"

namespace {
using Rarility = ZooSystem::Rarility;
using Definition = UIPanel_Animal::Definition;

std::string Message(int number, const auto&... arguments) {
    return Say("window.zoo.exchange.message" + std::to_string(number), arguments...);
}
std::string GetRarilityText(Rarility rarility) {
    constexpr const char* words[] = {"", "common", "rare", "legendary"};
    // The value is the index, so the enum has to run from 0 for UnKnow to 3 for legendary. The
    // empty first word only fills that place.
    return rarility == Rarility::UnKnow ? "" : Say(std::string("common.rarity.") + words[std::size_t(rarility)]);
}
std::string TabText(Rarility rarility) {
    // Icons are numbered from 1, so UnKnow with 0 gives AnimalIcon1.
    return "<sprite name=AnimalIcon" + std::to_string(int(rarility) + 1) + ">";
}
Rarility NextAfter(Definition animal) {
    // Needs the rarities in rising order without gaps. There is none above SSR, and the tabs offer
    // no such animal to go.
    return Rarility(int(ZooSystem::GetRarilityByAnimal(*animal)) + 1);
}
int CountOf(Definition animal) {
    // The pack and the board together, as Exchange may take the animal from either.
    return ZooSystem::GetAnimalCount(*animal) + ZooSystem::GetAnimalCountInScene(*animal);
}
// A bare number would be taken for what goes or comes.
std::string HowManyHere(Definition animal) {
    const int count = animal ? CountOf(animal) : 0;
    return count > 0 ? Say("screen.exchange.here", count) : "";
}
} // namespace

std::vector<Definition> UIPanel_Animal::WhoMayGo(Rarility rarility) {
    std::vector<Definition> all = ZooSystem::GetAllAnimalIgnorePack();
    std::erase_if(all, [rarility](Definition animal) {
        const Rarility its = ZooSystem::GetRarilityByAnimal(*animal);
        // The tab for UnKnow lets all but SSR through; another tab only its own rarity.
        const bool isWanted = rarility == Rarility::UnKnow ? its != Rarility::SSR : its == rarility;
        // These lists hold kinds, not single animals, so one the player has none of must be
        // dropped by its count.
        return !isWanted || !ZooSystem::IsMaxLevel(*animal) || CountOf(animal) == 0;
    });
    return all;
}
std::vector<Definition> UIPanel_Animal::WhoMayCome(Definition gone) {
    std::vector<Definition> all = ZooSystem::GetAllAnimalIgnorePack();
    std::erase_if(all, [next = NextAfter(gone)](Definition animal) {
        // An R that goes gives the lowest level of SR families, but only of those already
        // discovered.
        return ZooSystem::GetRarilityByAnimal(*animal) != next || !ZooSystem::IsMinLevel(*animal) ||
               !DiscoveryChain::IsDiscoveredBreed(animal->EnglishChainName());
    });
    return all;
}
Definition UIPanel_Animal::GetAnimalBox(Definition animal) {
    const std::string kind = Extensions::GetAnimalCategory(animal);
    // First a box of the animal's own category, then one for owls. An animal without a category
    // looks for owls right away. Null only when neither is found.
    for (const std::string& wanted : {kind.empty() ? "owl" : kind, std::string("owl")})
        for (Definition box : MatchObjectDefinition::GetDefinitionsForCategory("box"))
            if (box->HasCategory(wanted)) return box;
    return nullptr;
}
bool UIPanel_Animal::Exchange(Definition gone, Definition wanted, const Rewards::From& from) {
    // Looked up before anything is taken, so a missing box costs the player no animal.
    const Definition box = GetAnimalBox(wanted);
    if (!box) return false;
    // The pack is tried first. Only if it has none does one on the board go, and it must be idle;
    // when all there are busy, nothing changes and the answer is false.
    if (!ZooSystem::RemoveAnimalFromPack(gone->PrefabName)) {
        const std::vector<Ref<DrawnObject>> there = ZooSystem::GetAnimalObjectCountInScene(*gone);
        const auto free = std::ranges::find_if(there, [](const Ref<DrawnObject>& animal) { return animal->Idle(); });
        if (free == there.end()) return false;
        (*free)->DestroyDrawnObject_Immediate(DeathReasonID::Replaced);
    }
    Rewards::Owe({box->PrefabName, 1, RewardTargetType::Zoo}, from);
    // Comes after both the removal and the debt, so the two are committed together.
    Commit();
    return true;
}

// ---- What is seen

void UIPanel_Animal::InitPanel() {
    Rect room = AddWindow({1560, 960}, Look::Sun, Say("screen.swap.title"));
    btn_Fun = Container().Add<PushButton>("btn_Fun", room.CutBottom(92, Skin::Cards).Middle(420, 92), Look::Off,
                                          Say("screen.swap.go"));
    btn_Fun->onClick = [this] { OnBtnFunClicked(); };
    constexpr float arrow = 70;
    Container().Add<Label>("icon_Arrow", room.AtTop(190).Middle(arrow, 150), "›", Skin::Dark(110));
    const std::vector<Rect> halves = room.Columns(2, arrow);
    // The arrow and the button were placed first; the halves share what is left, with a gap as
    // wide as the arrow.
    Build(PosType::Left, halves[0]);
    Build(PosType::Right, halves[1]);
}
// Who was chosen, and below it all that could be.
void UIPanel_Animal::Build(PosType which, Rect room) {
    Side& side = At(which);
    const bool isLeft = which == PosType::Left;
    const auto named = [&](const char* name) { return name + std::string(isLeft ? "_Left" : "_Right"); };
    Rect stage = room.CutTop(190, Skin::Pair);
    Container().Add<Box>(named("stage"), stage, Skin::Style(Look::Bubble));
    stage = stage.Inside(Skin::Cards, 14);
    side.icon = Container().Add<Thing>(named("drawnObjectIcon"), stage.CutLeft(160, Skin::Cards));
    side.icon->hasGlow = true;
    side.label = Container().Add<Label>(named("label"), stage, "", Skin::Dark(Skin::Value, TextStyle::Align::Left));

    // The right side has a single tab. Its text is only a start: OnRefresh puts in the rarity
    // above the chosen animal's.
    std::vector<std::string> tabs{TabText(Rarility::SR)};
    if (isLeft) tabs = {TabText(Rarility::UnKnow), TabText(Rarility::R), TabText(Rarility::SR)};
    side.tabs =
        Container().Add<TabRow>(named("grid_Tab"), room.CutTop(TabRow::Height), std::move(tabs), isLeft ? tab : 0);
    side.list = Container().Add<LongList<GoodsCard>>(
        named("scrollView"), room, Vec2{170, 196}, [this, which](GoodsCard& card, int i) {
            // Read from the side when a card is filled, not copied, so the list follows each
            // refresh.
            const Definition animal = At(which).animals[std::size_t(i)];
            card.Set({.name = HowManyHere(animal),
                      .picture = animal->PrefabName,
                      .look = animal == At(which).chosen ? Look::CardGold : Look::Card});
            // Keeps the animal itself, not its index, which can mean another one after a refresh.
            card.onClick = [this, which, animal] { Choose(which, animal); };
            Component_GrowIn::Show(card.GetObject(), animal->PrefabName);
        });
    if (isLeft)
        side.tabs->onSelect = [this](int to) {
            tab = to;
            OnRefresh();
            At(PosType::Left).list->ResetPosition();
        };
}

void UIPanel_Animal::Choose(PosType which, Definition animal) {
    // The exchange gives back the former choice, so a second click on the same card refreshes
    // nothing.
    if (std::exchange(At(which).chosen, animal) != animal) OnRefresh();
}
void UIPanel_Animal::OnRefresh() {
    Side &left = At(PosType::Left), &right = At(PosType::Right);
    left.animals = WhoMayGo(Rarility(tab));
    // Another tab doesn't undo the choice, even if its list lacks the animal; only having none
    // left does.
    if (left.chosen && CountOf(left.chosen) == 0) left.chosen = nullptr; // it left meanwhile
    right.animals = left.chosen ? WhoMayCome(left.chosen) : std::vector<Definition>();
    // After a change on the left the right choice may no longer fit. With an SSR chosen for an SR,
    // switching the left to an R empties the right.
    if (!Contains(right.animals, right.chosen)) right.chosen = nullptr;

    right.tabs->Show(left.chosen);
    if (left.chosen) right.tabs->At(0).SetText(TabText(NextAfter(left.chosen)));
    left.list->empty.text = Message(1);
    right.list->empty.text = left.chosen ? Message(2) : "";
    for (Side& side : sides) side.list->SetCount(side.animals.size());

    // As long as nobody is chosen, a shape stands there.
    const auto show = [](Side& side, Definition picture, const char* shape, std::string count, std::string text) {
        side.icon->Set(picture ? picture->PrefabName : shape);
        side.icon->tint = {.look = picture ? Tint::Look::Plain : Tint::Look::Outline};
        side.icon->hasGlow = picture;
        side.icon->count.text = picture ? std::move(count) : "";
        side.label->SetText(std::move(text));
    };
    const auto about = [](int message, Definition animal) {
        return Message(message, GetRarilityText(ZooSystem::GetRarilityByAnimal(*animal)), animal->ChainName());
    };
    // The left side shows the animal, the right one the crate it would come in, not the young one
    // itself. The texts go with the state: 3 or 4 on the left, 5 or 6 on the right, none there
    // until the left is chosen.
    show(left, left.chosen, "CR_E5", HowManyHere(left.chosen), left.chosen ? about(4, left.chosen) : Message(3));
    show(right, right.chosen ? GetAnimalBox(right.chosen) : nullptr, "BOX_CR_E", "1",
         right.chosen  ? about(6, right.chosen)
         : left.chosen ? Message(5)
                       : "");
    // Only the look changes here; the click itself checks both choices again.
    btn_Fun->SetLook(left.chosen && right.chosen ? Look::Leaf : Look::Off);
}

void UIPanel_Animal::OnBtnFunClicked() {
    const Definition gone = At(PosType::Left).chosen, wanted = At(PosType::Right).chosen;
    if (!gone || !wanted) return;
    // Both are cleared before the exchange, whatever comes of it, so the same pair can't be sent
    // twice by another click.
    At(PosType::Left).chosen = At(PosType::Right).chosen = nullptr;
    if (Exchange(gone, wanted, UIPoint(At(PosType::Right).icon->GetObject().World().position.XY())))
        AudioManager::Play(AudioPlayID::GetAdvance);
    OnRefresh();
}
