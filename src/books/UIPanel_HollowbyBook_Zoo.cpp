/*
 * The album lists the animal families at the left and shows the chosen one at the right, with its
 * head, a card for each age and a switch for merging in fives. InitPanel builds the lasting
 * widgets and keeps two rectangles, which OnRefresh fills from currItem. Choosing a family, buying
 * and turning the switch all lead to OnRefresh, which builds the age cards anew. Merging closes
 * the panel. Without families InitPanel stops early, and the opening and closing movements are
 * left out.
 */
#include "books/UIPanel_HollowbyBook_Zoo.h"
#include "definitions/DiscoveryChain.h"
#include "definitions/MatchObjectDefinition.h"
#include "definitions/Rarity.h"
#include "foundation/Terms.h"
#include "motion/SlideOut.h"
#include "ui/PlateLabel.h"
#include "ui/UIManager.h"
#include "zoo/NewAnimals.h"
#include "zoo/ZooSystem.h"

using Align = TextStyle::Align;
using ZooAlbum::Kind;

namespace {
// A rarity other than these three gets the plain ink.
Colour ColourOf(ZooSystem::Rarility rarility) {
    using enum ZooSystem::Rarility;
    return rarility == SSR ? Rgb(0xC44D22) : rarility == SR ? Rgb(0x6A43B8) : rarility == R ? Rgb(0x426CB6) : Skin::Ink;
}
// One age of the family: who that is, how many there are, and the button that brings them together.
class UI_Book_Zoo_CardItem : public GoodsCard {
public:
    // The younger, the smaller.
    void SetAge(int place, int ages, ZooSystem::Rarility rarility) {
        // Places count from 0 and levels from 1.
        level = Say("Script/ObjectLevelLabel_WithNumber_Short", place + 1);
        // Of four ages the scales are 0.8, 0.85, 0.9 and 0.95; the eldest stays a little below
        // full size.
        icon->scale = 0.8f + 0.2f * float(place) / float(ages);
        colour = ColourOf(rarility);
        // Lay reads the level and the colour, so it runs again once they are set. ShowAges calls
        // Set first, so the card's goods are known by then.
        Lay();
    }

protected:
    // The base class lays its parts first, and this puts them elsewhere. Each cut takes its strip
    // from what is left, so the order of the cuts is the order on the card: name and level from
    // the top, button and note from the bottom, and the icon in between.
    void Lay() override {
        GoodsCard::Lay();
        Rect room = Area().Moved(0, 3).Inside(6, 12);
        label_Name->caption.style = Skin::Dark(Skin::Note, Align::Centre, colour);
        label_Name->Put(room.CutTop(room.Width() < 140 ? 80 : 62)); // three lines, or two
        // Lay can run more than once on a card, and a plain Add would leave a second label.
        Label& label_Level = GetOrAdd<Label>("label_Level", room.CutTop(34));
        label_Level.caption = {level, Skin::Light(Skin::Body, Look::Off)};
        label_Level.caption.style.rim = colour;
        // The strip for the button is kept free only if there is one. Otherwise the icon gets the
        // room.
        if (!goods.button.empty()) room.CutBottom(78);
        label_Note->Put(room.CutBottom(44));
        label_Note->caption.style = Skin::Dark(Skin::Speech);
        icon->Put(room);
        if (goods.look == Look::CardOff) icon->tint = {.look = Tint::Look::Outline};
    }

private:
    std::string level;
    Colour colour = Skin::Ink;
};
constexpr float Slide = 0.5f, Below = 300; // seconds and units of the strip
} // namespace

void UIPanel_HollowbyBook_Zoo::InitPanel() {
    Rect room = AddWindow({1560, 960}, Look::Leaf, Say("window.main.collection"));
    families = ZooAlbum::Families();
    if (families.empty()) return;
    // A family that is already chosen stays. Otherwise the first with a group ready to merge is
    // taken, and if none has one, the first of all.
    if (!currItem) {
        const auto busy = std::ranges::find_if(families, [](Kind family) { return ZooAlbum::HasGroup(family); });
        currItem = busy == families.end() ? families.front() : *busy;
    }
    Rect list = room.CutLeft(std::min(560.f, room.Width() * 0.38f), Skin::Padding);
    Container().Add<Box>("inset", list.Inside(-8, -6), Skin::Style(Look::Inset));
    tabGrid = Container().Add<FaceGrid>("tabGrid", list, Vec2{132, 170}, [this](FaceCard& card, int i) {
        const Kind family = families[std::size_t(i)];
        const bool isMet = ZooAlbum::IsMet(family);
        // The last of the chain, the grown-up animal, stands for the family. One not yet met shows
        // neither its rarity nor its count.
        card.Show({.picture = DiscoveryChain::GetLastPosition(family->EnglishChainName())->PrefabName,
                   .isChosen = family == currItem,
                   .isUnknown = !isMet,
                   .isNew = ZooAlbum::HasGroup(family),
                   .badge = isMet ? RarityBadge(*family) : "",
                   .count = isMet ? "x" + std::to_string(ZooAlbum::CountOf(family)) : ""});
        // A family that was not met when the card was filled doesn't react. The others become the
        // chosen one, and the whole right side follows.
        card.onClick = [this, family, isMet] {
            if (!isMet) return;
            currItem = family;
            OnRefresh();
        };
    });
    tabGrid->SetCount(families.size());
    // The chosen family may lie far down the list, so the grid is moved to its index.
    tabGrid->Reveal(int(std::ranges::find(families, currItem) - families.begin()));
    AddHead(room.CutTop(260, Skin::Cards));
    AddSetting(room.CutBottom(166, Skin::Cards));
    // What the head and the setting leave over is kept, because ShowAges needs it again at each
    // refresh.
    agesAt = room;
}
// The family, and one more of its youngest.
void UIPanel_HollowbyBook_Zoo::AddHead(Rect room) {
    Container().Add<Box>("stage", room, Skin::Style(Look::Bubble));
    room = room.Inside(28, 16);
    // As wide as the room is high, so the icon gets a square.
    icon = Container().Add<Thing>("icon", room.CutLeft(room.Height(), 28));
    rarity = icon->Add<Sprite>("rarity", icon->Area().AtRight(76).AtBottom(76));
    Rect buy = room.CutRight(210, Skin::Cards).Inside(0, 4);
    btn_buy = Container().Add<PriceButton>("btn_buy", buy.CutBottom(92, Skin::Pair));
    // Buying changes the counts and perhaps the groups, so everything is read again. If it fails,
    // nothing has changed.
    btn_buy->onClick = [this] {
        if (ZooAlbum::Buy(currItem)) OnRefresh();
    };
    baby = Container().Add<Thing>("baby", buy);
    // The name, the rarity and the hint share this room. Their final places depend on whether the
    // hint is shown, so OnRefresh divides it.
    nameAt = room;
    label_Name = Container().Add<Label>("label_Name", room, "", Skin::Dark(Skin::Heading, Align::Left));
    // The colour of common ones is as light as what lies below.
    label_Rarity = Container().Add<PlateLabel>("label_Rarity", room, "", Skin::Dark(Skin::Body, Align::Left));
    label_hide =
        Container().Add<Label>("label_hide", room.AtBottom(room.Height() / 2), Say("window.ingredents.message"),
                               Skin::Dark(Skin::Body, Align::Left, Skin::Quiet));
}
void UIPanel_HollowbyBook_Zoo::AddSetting(Rect room) {
    ListRow& row = Container().Add<ListRow>("widget_setting", room, "", Say("window.zoo.merge5.title"),
                                            Say("window.zoo.merge5.message"));
    Switch& toggle = row.AtRight<Switch>("btn_setting", Switch::Width);
    widget_setting = row;
    // Set before onChange is attached, so that showing the saved state can't count as a change by
    // the player.
    toggle.Set(ZooAlbum::OnlyInFives());
    toggle.onChange = [this](bool on) {
        ZooAlbum::SetOnlyInFives(on);
        OnRefresh();
    };
}

// The families pass by until the chosen one is there, and the strip comes from below.
void UIPanel_HollowbyBook_Zoo::OnOpened() {
    // No setting row means that InitPanel stopped for want of families, and then there is no grid
    // either.
    if (!widget_setting) return;
    tabGrid->GlideFromStart({.seconds = Slide});
    Object& strip = widget_setting->GetObject();
    // The final place is read before the strip is moved 300 units down, or the tween would have no
    // way back to it.
    const Vec3 place = strip.Local().position;
    strip.SetPosition(place - Vec3(0, Below));
    Tweens::New(strip).Unscaled().Append(strip, Slide, MoveTo(place), OutBack);
}
Routine UIPanel_HollowbyBook_Zoo::HidePopupTween() {
    if (!widget_setting) co_return;
    if (UIManager::GetUIByPrefabName(PrefabName())) co_return; // another one covers it: it comes back as it is
    SlideOut(Container(), widget_setting->GetObject(), {0, -Below}, Slide);
    // The wait is as long as the slide, so the routine doesn't end while the strip is still
    // moving.
    co_await RealSeconds{Slide};
}

void UIPanel_HollowbyBook_Zoo::OnRefresh() {
    if (!currItem) return;
    tabGrid->Refresh();
    const bool isMet = ZooAlbum::IsMet(currItem);
    icon->Set(DiscoveryChain::GetLastPosition(currItem->EnglishChainName())->PrefabName, isMet);
    // An animal not yet met is only an outline, and the lines below hide its name, rarity and
    // price as well.
    icon->tint = {.look = isMet ? Tint::Look::Plain : Tint::Look::Outline};
    icon->hasGlow = isMet;
    rarity->name = isMet ? RarityBadge(*currItem) : "";
    label_Name->SetText(isMet ? currItem->ChainName() : "");
    // The hint is for a family that is met but has nothing to merge. With merging limited to fives
    // it stays away.
    const bool isAlone = isMet && !ZooAlbum::HasGroup(currItem) && !ZooAlbum::OnlyInFives();
    label_hide->Show(isAlone);
    // With the hint below, the words take the upper 60 percent; without it, a strip of 130 in the
    // middle. The rarity takes the lowest 44 of that, which leaves 86 for the name in the second
    // case.
    Rect words = isAlone ? nameAt.AtTop(nameAt.Height() * 0.6f) : nameAt.Middle(nameAt.Width(), 130);
    label_Rarity->Put(words.CutBottom(44));
    label_Rarity->SetText(isMet && currItem->Rarity ? currItem->Rarity->Name() : "");
    if (currItem->Rarity) {
        // The family's own format comes first, as the lines below change the colour that it has
        // set.
        currItem->Rarity->FormatRarityLabel(*label_Rarity);
        // Light enough for the dark plate.
        TextStyle& tag = label_Rarity->caption.style;
        // Halfway to white: a part of 0.2 becomes 0.6, and 1 stays 1.
        tag.colour = {(1 + tag.colour.r) / 2, (1 + tag.colour.g) / 2, (1 + tag.colour.b) / 2};
        tag.rimWidth = 0;
    }
    label_Name->Put(words);
    // A price of zero means that the family can't be bought. The baby and the button then both
    // disappear.
    const bool isForSale = isMet && currItem->ExchangePrice;
    baby->Set(isForSale ? currItem->PrefabName : "");
    btn_buy->SetPrice(currItem->ExchangePrice);
    btn_buy->Show(isForSale);
    ShowAges(agesAt);
}
// From the youngest to the one that is grown up.
void UIPanel_HollowbyBook_Zoo::ShowAges(Rect room) {
    // The cards are made anew at each refresh. Without this the old ones would stay beneath them.
    if (cardGrid) Scene::Instance().Destroy(cardGrid->GetObject());
    cardGrid = Container().Add<Panel>("cardGrid", room);
    const auto chain = DiscoveryChain::GetChainListByKeyChain(currItem->EnglishChainName());
    // The columns are reckoned from the size alone, without the room's position, because the cards
    // are children of the panel that already stands there.
    const std::vector<Rect> places = Rect(room.Size()).Columns(int(chain.size()), 8);
    for (std::size_t i = 0; i < chain.size(); ++i) {
        const Kind animal = chain[i];
        const int count = ZooSystem::GetAnimalCountInScene(*animal), group = ZooAlbum::GroupOf(animal);
        // An animal that stands in the zoo counts as met, even if it isn't marked as discovered.
        const bool isMet = count > 0 || animal->IsDiscovered();
        // A group of five gives two, any other gives one for three. With no group the text isn't
        // used, as the button stays empty.
        const char* merge = group == 5 ? "5 › 2" : "3 › 1";
        // This look is for a card without a group; gold goes before it.
        const Look known = isMet ? Look::Card : Look::CardOff;
        auto& card = cardGrid->Add<UI_Book_Zoo_CardItem>("UI_Book_Zoo_CardItem" + std::to_string(i + 1), places[i]);
        card.Set({.name = animal->Name(),
                  .picture = animal->PrefabName,
                  .note = count > 0 ? "x" + std::to_string(count) : "",
                  .button = group > 0 ? merge : "",
                  .look = group > 0 ? Look::CardGold : known,
                  .buttonLook = Look::Leaf});
        card.SetAge(int(i), int(chain.size()), ZooSystem::GetRarilityByAnimal(*animal));
        card.btn->onClick = [this, animal] {
            CloseBtnClickedEvent();
            ZooAlbum::Merge(animal);
        };
    }
}
