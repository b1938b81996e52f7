/*
 * Draws one thing of a chain as a tile, and lays out a whole chain as a card with its name, a
 * progress bar and lines of such tiles. The card works out place and size and hands each tile its
 * thing; the tile keeps a pointer to it, so the definition has to outlive the tile, and Draw reads
 * its state from there. A tap on a gift goes through Click, which unlocks the thing, saves, lets
 * the box burst and then tells the owner through onOpened. OpenNext does the same for the next
 * waiting tile, without a tap.
 */
#include "books/UI_Book_Item.h"
#include "books/PlayerCharacterData.h"
#include "definitions/CategoryID.h"
#include "definitions/Currencies.h"
#include "definitions/MatchObjectDefinition.h"
#include "foundation/NumberText.h"
#include "motion/BaseAnimTween.h"
#include "motion/Pulse.h"
#include "motion/Sparkle.h"
#include "objects/CastleObject.h"
#include "objects/ItemsDiscovered.h"
#include "persistence/Commit.h"
#include "ui/AudioManager.h"
#include "ui/Icons.h"

using enum DiscoveryItemStateID;
using Align = TextStyle::Align;

namespace {
constexpr std::size_t Across = 8; // the longest chain that stands on one line
constexpr float HeadHeight = 62, Margin = 18;

std::size_t LinesOf(const DiscoveryChain::Members& chain) {
    // Rounds up: 8 things stand on one line, 9 on two, 17 on three.
    return (chain.size() + Across - 1) / Across;
}
std::string Amount(std::string_view icon, int count, const char* sign = "") {
    return "<sprite name=" + std::string(icon) + ">" + sign + NumberText::Whole(count);
}
// Of money it is told how much it is worth.
std::string NameOf(const MatchObjectDefinition& thing) {
    constexpr std::pair<CategoryID, CurrencyID> money[] = {{CategoryID::coins, CurrencyID::Emblems},
                                                           {CategoryID::gems, CurrencyID::Premium},
                                                           {CategoryID::mana, CurrencyID::MagicWand},
                                                           {CategoryID::energy, CurrencyID::Energy}};
    // The first category that fits wins. Money with no strength keeps its plain name.
    for (const auto& [category, id] : money)
        if (thing.Strength > 0 && thing.HasCategory(category))
            return Amount(UIHelper::GetPrefabNameByCurrencyID(id), int(thing.Strength));
    return thing.Name();
}
// How large it is drawn beside the others of its chain. Houses, money and chests grow more than the rest; the last of a
// chain always fills its room.
float ShareOf(const MatchObjectDefinition& thing, std::size_t number, std::size_t length) {
    // Numbers begin at 1, so this ends at exactly 1 for the last thing.
    const float way = float(number) / float(length);
    // In a chain of eight the first gets about 0.87, and the seventh already reaches the limit of
    // 1.
    const float plain = std::min(0.85f + 0.175f * way, 1.f);
    // The divisor is the sum of the two factors, which brings the last one back to 1. The first of
    // eight houses gets 0.87 * 0.69 / 1.3, about 0.46; for money and chests below it is about
    // 0.55.
    if (thing.HasCategory(CategoryID::building)) return plain * (0.6f + 0.7f * way) / 1.3f;
    if (thing.HasCategory(CategoryID::currency) || thing.HasCategory(CategoryID::chest))
        return plain * (0.7f + 0.5f * way) / 1.2f;
    return plain;
}
// What it is good for, where that can't be seen: neighbours ask for it, or it is cut.
const char* SignOf(const MatchObjectDefinition& thing) {
    if (thing.CanCollect && thing.HasCategory(CategoryID::product)) return "icon_Orders";
    return thing.Template == "HL_A" ? "icon_Sign_axe" : nullptr;
}
} // namespace

Widget& UI_Book_Item::AddGift(Widget& to, const Rect& place) {
    constexpr IdleMotion waiting{.bob = {0, 7}, .bobSeconds = 0.7f, .sway = 7, .swaySeconds = 0.35f};
    Widget& gift = to.Add("icon_GiftBox", place);
    // The idle motion sits on the inner picture, so the holder that is returned can be placed and
    // scaled without disturbing it.
    gift.Add<Sprite>("box", gift.Area(), "icon_gift").GetObject().Add<Component_GameObjBaseAnimTween>(waiting);
    return gift;
}

void UI_Book_Item::Set(const MatchObjectDefinition& thing, bool isFirst, OnPage onPage) {
    // Stays null for a thing without a chain, and then counts as nothing found before it.
    const auto* before = thing.ChainObj ? thing.ChainObj->GetPreNotNullBegin(&thing) : nullptr;
    const bool isGift = thing.DiscoveryState == JustDiscoveredAndUnlockable;
    // A tile can be given another thing while its box still shrinks. The old motion is finished
    // first, so that it doesn't run on over the new thing.
    if (giftBoxTween && self != &thing) giftBoxTween->Complete();
    self = &thing;
    how = onPage;
    icon_Arrow = !isFirst;
    // The next step after a found thing is shown as an outline without the mark: of found, found,
    // unknown, unknown only the fourth gets it. A thing before it that is still a gift doesn't
    // count as found.
    questionIcon = !thing.IsDiscovered() && (!before || before->DiscoveryState != Discovered);
    caption.leastShare = 0.9f;
    if (isGift)
        caption = {thing.UnlockBonus ? Amount(UIHelper::GetPrefabNameByString(thing.UnlockBonus.PrefabName),
                                              thing.UnlockBonus.Num, "+")
                                     : "",
                   Skin::Dark(Skin::Body)};
    else
        caption = {thing.DiscoveryState == Discovered || how.isNamed ? NameOf(thing) : "", Skin::Dark(Skin::Note)};
    Rect room = Area();
    // Only a bonus needs the strip for words here; without one the box stands in the middle of the
    // whole tile.
    if (thing.UnlockBonus) room.CutBottom(WordsHeight);
    const float box = std::min(112.f, size.x - 8);
    room = room.Middle(box, box);
    if (icon_GiftBox)
        icon_GiftBox->Put(room);
    else if (isGift)
        icon_GiftBox = AddGift(*this, room);
    // Unwrap starts its motion before it calls Set, so the box stays visible to shrink even though
    // the thing is no longer a gift.
    if (icon_GiftBox) icon_GiftBox->Show(isGift || giftBoxTween);
}
bool UI_Book_Item::HasGift() const {
    return self && self->DiscoveryState == JustDiscoveredAndUnlockable;
}
void UI_Book_Item::Click() {
    // If the thing can't be unlocked, all that follows is left out: nothing is saved, heard or
    // reported.
    if (!self || !UIHelper::OnLockObjectDefinition(*self, UIPoint(GetObject().World().position.XY()))) return;
    PlayerCharacterData::AddCharacterAvatorList(self->PrefabName);
    Commit();
    AudioManager::Play(AudioPlayID::BookGiftBreak);
    Unwrap();
    // Called through a copy, because the refresh it sets off may give this tile a new onOpened
    // while the old one is still running.
    if (const auto call = onOpened) call();
}
// The box goes in a burst of sparks, and leaves what was in it.
void UI_Book_Item::Unwrap() {
    Sparkle::Burst(*this);
    if (!icon_GiftBox) return;
    const auto shrink = [](Object& box, float t) { box.SetScale(std::lerp(1.f, 0.1f, t)); };
    // The box is kept and only hidden. Its scale goes back to 1, since Set puts the same box to
    // use again for a later gift.
    giftBoxTween = Tweens::New(*this).Unscaled().Append(icon_GiftBox->GetObject(), 0.2f, shrink).Call([this] {
        icon_GiftBox->Show(false);
        icon_GiftBox->GetObject().SetScale(1);
    });
    // Draws on what the last Set stored: no arrow means that it was the first of its line.
    Set(*self, !icon_Arrow, how);
}
void UI_Book_Item::Draw(const Brush& brush) {
    if (!self) return;
    const bool isGift = self->DiscoveryState == JustDiscoveredAndUnlockable;
    Rect room = Area();
    const Rect words = room.CutBottom(WordsHeight);
    // The share makes the picture smaller within its room: with a side of 120, a share of 0.46
    // leaves about 55.
    const float side = std::min(room.Width() - 30, room.Height() - 8) * how.share;
    if (icon_Arrow) brush.Text("›", {Area().Left(), room.centre.y}, Arrow);
    const float wide = std::min(size.x - 24, 156.f);
    if (CastleObject::IsOf(*self) && !isGift) brush.Box(Skin::Style(Look::CardPass), room.Middle(wide, room.Height()));
    // A gift hides what it holds: the golden card is drawn in place of the picture, and the box is
    // a widget of its own.
    if (isGift)
        brush.Box(Skin::Style(Look::CardGold), Area().Middle(wide, size.y - 4));
    else
        brush.Icon(self->PrefabName, room.centre, side,
                   {.look = self->DiscoveryState == Discovered ? Tint::Look::Plain : Tint::Look::Outline});
    if (self->DiscoveryState == Discovered)
        if (const char* sign = SignOf(*self)) brush.Picture(sign, room.centre + Vec2{side * 0.5f, -side * 0.3f}, 54);
    if (questionIcon) brush.Text("?", room.centre, Skin::Light(54, Look::Off));
    caption.Draw(brush, words.Inside(isGift ? 18 : 4, 0));
}

// The list takes its row lengths from here, so this has to match what Set lays out. Nine things
// need the head, the margin and two lines.
float UI_Book_ItemContainer::HeightOf(const DiscoveryChain::Members& chain) {
    return HeadHeight + Margin + UI_Book_Item::Height * float(LinesOf(chain));
}
void UI_Book_ItemContainer::Set(const DiscoveryChain::Members& chain, const std::function<void()>& onOpened) {
    // The chain must not be empty: its first thing is read here, and the division into lines below
    // needs at least one. OpenRest later knows the row by this thing.
    first = chain.front();
    Rect room = Area().Moved(0, 3).Inside(Margin, 0);
    Rect head = room.CutTop(HeadHeight).Moved(0, -5).Inside(8, 0);
    room.CutBottom(Margin - 6);
    // Gifts that are still closed don't count: three opened of five show 3/5, and the tick comes
    // with the last one.
    const auto found = std::ranges::count(chain, Discovered, &MatchObjectDefinition::DiscoveryState);
    const bool isWhole = std::size_t(found) == chain.size();
    GetOrAdd<Sprite>("tick", head.AtRight(46), "icon_Tick").Show(isWhole);
    if (isWhole) head.CutRight(46, 10);
    GetOrAdd<ProgressBar>("bar", head.CutRight(200, 24).Middle(200, 34))
        .Set(float(found) / float(chain.size()), std::to_string(found) + "/" + std::to_string(chain.size()));
    GetOrAdd<Label>("label_Title", head).caption = {chain.front()->ChainName(), Skin::Dark(Skin::Value, Align::Left)};

    // A long one is cut into equal lines.
    const std::size_t lines = LinesOf(chain), across = (chain.size() + lines - 1) / lines;
    const float width = std::min(room.Width() / float(across), 280.f);
    // Tiles are only added. Those beyond a shorter chain are hidden in the loop below and wait for
    // a longer one.
    while (items.size() < chain.size())
        items.push_back(Add<UI_Book_Item>("UI_Book_Item" + std::to_string(items.size()), Rect()));
    for (std::size_t i = 0; i < items.size(); ++i) {
        UI_Book_Item& item = *items[i];
        item.Show(i < chain.size());
        if (i >= chain.size()) continue;
        // Cut from a fresh copy for each tile. With five across, tile 7 skips one line and two
        // widths.
        Rect line = room;
        line.CutTop(UI_Book_Item::Height * float(i / across));
        line.CutLeft(width * float(i % across));
        item.Put(line.AtTop(UI_Book_Item::Height).AtLeft(width));
        item.Set(*chain[i], i % across == 0, {ShareOf(*chain[i], i + 1, chain.size()), true});
        Component_GrowIn::Show(item.GetObject(), chain[i]->PrefabName);
        item.onOpened = onOpened;
    }
}
void UI_Book_ItemContainer::OpenNext() {
    const auto next = std::ranges::find_if(
        items, [](const Ref<UI_Book_Item>& item) { return item->GetObject().Active() && item->HasGift(); });
    // Hidden tiles still hold the thing they showed last, so being active is tested as well as
    // having a gift.
    if (next != items.end()) (*next)->Click();
}
