/*
 * Shows a Pack as a card: what it holds, what it costs and what a tap does. PackCard::Set settles
 * goods, look, button words and tap, and hands them to GoodsPane; Lay then places the parts. Lay
 * reads the pack that Set has stored, with the rewards resolved there, so a change of the goods
 * has to go through Set. Lay cuts strips off one shrinking rectangle, and Contents gets what
 * remains; it chooses between pictures and a line of text by the size it is given.
 */
#include "purchases/PackCard.h"
#include "definitions/Currencies.h"
#include "foundation/NumberText.h"
#include "hud/MainScreen.h"
#include "motion/BaseAnimTween.h"
#include "purchases/Billing.h"
#include "purchases/Stage.h"
#include "purchases/StorePrices.h"
#include "ui/GiveReward.h"

using Align = TextStyle::Align;

std::string NumberOf(const RewardItem& reward) {
    const bool isMoney = UIHelper::GetCurrencyIDByString(reward.PrefabName) != CurrencyID::NONE;
    return (isMoney ? "" : "x") + NumberText::Whole(reward.Num);
}
std::string Inline(const RewardItem& reward) {
    return "<sprite name=" + UIHelper::GetPrefabNameByString(reward.PrefabName) + ">" + NumberOf(reward);
}

std::vector<RewardItem> Pack::Items() const {
    return IsSold() ? Billing::GoodsNow(product) : rewards;
}

Rect FlagOn(const Rect& card, const std::string& text) {
    // The words are measured without a bound, so the flag grows with them: a text 100 wide gives a
    // flag of 132.
    const float words = Caption(text, Skin::Dark(Skin::Note)).Layout({}).Extent().x;
    return {{card.centre.x, card.Top() + 4}, {words + 32, Tag::Height}};
}

void Contents::Set(const std::vector<RewardItem>& rewards, const std::map<std::string, std::string>& pictures) {
    // Children of an earlier call are hidden, not removed, and GetOrAdd below takes them again by
    // their names. Without this, a card that goes from three goods to one would still show the
    // other two.
    for (Object* one : GetObject().Children()) one->SetActive(false);
    if (rewards.empty()) return;
    // Half is rounded up: of five goods two stand in the upper row and three in the lower.
    const int count = int(rewards.size()), half = (count + 1) / 2;
    if (size.y < LineHeight * 2) { // all in a line, below a picture
        std::string text;
        for (const RewardItem& reward : rewards) text += (text.empty() ? "" : " ") + Inline(reward);
        Label& line = GetOrAdd<Label>("num", size);
        line.caption = {std::move(text), Skin::Dark(count == 1 ? 46 : Skin::Value)};
        return line.Show(true);
    }
    // The side of the largest square picture that fits a cell, with a quarter of the height left
    // for the number. Three goods in 300 x 300 get 100 in one row but 112 in two, so they take
    // two; in 400 x 300 one row wins with 133.
    const auto side = [&](int rows, int columns) {
        return std::min(size.x / float(columns), size.y / float(rows) * 0.75f);
    };
    const bool isRow = count == 1 || side(1, count) >= side(2, half);
    const int first = isRow ? count : count - half; // of three one stands alone, above
    int next = 0;
    std::vector<Ref<Label>> numbers;
    // The columns are chosen when a row begins. Next is 0 just for the upper row, which therefore
    // takes the smaller part; the lower one takes half.
    for (const Rect& row : Area().Rows(isRow ? 1 : 2, Skin::Pair))
        for (Rect room : row.Columns(next == 0 ? first : half, Skin::Pair)) {
            const RewardItem& reward = rewards[std::size_t(next)];
            const std::string number = std::to_string(++next);
            // A cell 300 high would ask for letters of 66 and gets 46.
            const float letters = std::clamp(room.Height() * 0.22f, Skin::Body, 46.f), line = letters * 1.2f;
            // A tall, narrow cell is cut to picture and number, so that the two stay together: 100
            // x 300 with a line of 55 becomes 100 x 155.
            room = room.Middle(room.Width(), std::min(room.Height(), room.Width() + line));
            Label& label = GetOrAdd<Label>("num_" + number, room.CutBottom(line));
            label.caption = {UIGlobal::GetGiftRewardShowCount(reward), Skin::Dark(letters)};
            label.caption.leastShare = 0.5f; // a sign needs room, too
            numbers.push_back(label);
            const float width = std::min(room.Width(), room.Height());
            Thing& thing = GetOrAdd<Thing>("icon_" + number, room.Middle(width, width));
            const auto own = pictures.find(reward.PrefabName);
            thing.Set(own == pictures.end() ? UIGlobal::GetGiftRewardShowPrefabName(reward) : own->second);
            thing.hasGlow = true;
            label.Show(true);
            thing.Show(true);
        }
    // Rather all without a sign than one on two lines: the pictures above show it, too.
    const auto isBroken = [](const Ref<Label>& label) { return label->caption.Layout(label->size).lines.size() > 1; };
    // One number that breaks is enough to take the signs from all of them, so that they still look
    // alike. A reward without a count keeps its text.
    if (std::ranges::any_of(numbers, isBroken))
        for (std::size_t i = 0; i < numbers.size(); ++i) {
            if (rewards[i].Num > 0) numbers[i]->caption.text = NumberOf(rewards[i]);
            numbers[i]->caption.style.size = Skin::Body; // larger, two of them read as one: "290 900"
        }
    // All of them as small as the longest.
    const auto sizeOf = [](const Ref<Label>& label) { return label->caption.Layout(label->size).size; };
    // The sizes are compared after the layout has shrunk them. There is at least one label here,
    // because empty rewards have returned above.
    const float letters = sizeOf(*std::ranges::min_element(numbers, {}, sizeOf));
    for (const Ref<Label>& label : numbers) label->caption.style.size = letters;
}

void PackCard::Set(Pack to) {
    // Indexed by Pack::State, so the order must be that of the enum, and a new state needs its
    // look here.
    constexpr Look looks[] = {Look::Card, Look::CardGold, Look::CardPass, Look::CardOff, Look::CardOff};
    pack = std::move(to);
    pack.time.form = MainScreen::TimeLeft;
    const bool isLocked = pack.state == Pack::State::Locked, isTaken = pack.state == Pack::State::Taken,
               isSold = pack.IsSold() && !isTaken;
    // From here on the rewards are the goods in effect, also for a product of the store. Lay
    // counts and shows these.
    pack.rewards = pack.Items();
    // The button of a film trembles now and then; it is at rest while it gets its place.
    using Tremble = Component_GameObjBaseAnimTween;
    const bool isFilm = pack.buttonLook == Look::Sky && !pack.button.empty() && !isLocked && !isTaken;
    Ref<Tremble> tremble = btn->GetObject().Get<Tremble>();
    if (tremble) tremble->SetEnabled(false);
    std::string button = pack.button;
    if (isTaken) button = pack.taken;
    if (isSold) button = "?"; // until it says the price
    // A lock takes the corner before the pack's own mark. A locked pack keeps the words of its
    // button, which just looks switched off, while a taken one loses its price.
    GoodsPane::Set({.name = pack.name,
                    .picture = pack.picture,
                    .note = pack.note,
                    .tag = pack.value,
                    .button = std::move(button),
                    .look = looks[std::size_t(pack.state)],
                    .buttonLook = isLocked || isTaken ? Look::Off : pack.buttonLook,
                    .tagLook = Look::Coral,
                    .price = isTaken ? PrefabItem() : pack.price,
                    .progress = pack.progress,
                    .count = pack.count,
                    .clock = pack.time,
                    .dot = pack.dot,
                    .corner = isLocked ? "icon_Lock" : pack.mark,
                    .isDone = isTaken});
    // Added when the card shows a film for the first time; later calls switch the same one on and
    // off.
    if (isFilm && !tremble) tremble = btn->GetObject().Add<Tremble>(IdleMotion{.jitter = {7, 3}, .jitterSeconds = 5});
    if (tremble) tremble->SetEnabled(isFilm);
    // A locked pack keeps its action, as that explains the lock. Where takeFrom is set too, it
    // replaces this one below.
    btn->onClick = isTaken ? nullptr : pack.take;
    if (pack.takeFrom && !isTaken)
        btn->onClick = [this, take = pack.takeFrom] {
            // The place is asked for at the tap, not in Set, as the card may have moved since.
            const Object& from = pack.leavesPicture ? icon->GetObject() : btn->GetObject();
            take(UIPoint(from.World().position.XY()));
        };
    // The card may have shown a product before, and its button must not go on getting that price.
    if (!isSold) return StorePrices::Forget(btn->GetObject());
    StorePrices::Show(*btn, pack.product);
    // Buying is the fallback for a product without an action of its own. The lambda has its own
    // copy of the product, so it buys what was shown when it was set.
    if (!btn->onClick && !isLocked) btn->onClick = [product = pack.product] { Billing::TryMakePurchase(product); };
}
// On the corner, or where that would hide the name on the upper edge.
float PackCard::LayStar(Rect& room) {
    // On a card wider than 480 the star hangs over the left corner and the name gives way by 86;
    // on a narrower one it sits in the middle and the room loses 56 at its top. At a width of 600
    // its centre lies 264 left of the middle, so it reaches 26 beyond the edge.
    constexpr float wide = 480, side = 124, below = 56, beside = 86;
    const bool isSeen = !pack.worth.empty() && !goods.isDone;
    if (isSeen && !star) star = Add<ValueStar>("label_Value", Rect());
    if (!star) return 0;
    star->Show(isSeen);
    if (!isSeen) return 0;
    star->Set(pack.worth, ValueStar::Words());
    const Rect at = Area().AtTop(side).Middle(side, side);
    star->Put(size.x > wide ? at.Moved(36 - size.x / 2, 22) : at.Moved(0, 46));
    if (size.x > wide) return beside;
    room.CutTop(below);
    return 0;
}
void PackCard::Lay() {
    constexpr float button = 84, line = 44;
    Rect room = Area().Moved(0, 3).Inside(18, 14);
    if (tag) room.CutTop(14);
    constexpr float besideDot = 14;
    // Taken from both sides of the name, so that it stays in the middle although star and dot
    // stand on one side.
    const float beside = std::max(LayStar(room), goods.dot.empty() ? 0 : besideDot),
                nameWidth = room.Width() - 2 * beside;
    if (tick) tick->Show(goods.isDone && goods.button.empty());
    if (btn->GetObject().Active()) {
        btn->Put(room.CutBottom(button, 10));
        btn->caption.style.size = Skin::Speech;
    } else if (tick)
        tick->Put(room.CutBottom(button, 10).Middle(66, 66));
    else if (goods.progress)
        bar->Put(room.CutBottom(button, 10).Middle(room.Width() - 20, 50));
    if (clock) { // in the button's place, if there is none
        const bool isAlone = !btn->GetObject().Active() && !tick;
        clock->Put(room.CutBottom(isAlone ? button : Plate::Height, 8).Middle(130, Plate::Height));
        clock->GetObject().SetScale(isAlone ? 1.5f : 1);
    }
    const bool isUntil = clock && clock->GetObject().Active() && !pack.until.empty();
    if (isUntil) GetOrAdd<Label>("label_Until", room.CutBottom(30)).caption = {pack.until, Skin::Dark(Skin::Note)};
    // The label stays from an earlier pack, so it is looked up and hidden when this one has
    // nothing to say over its clock.
    if (const Ref<Object> words = GetObject().Find("label_Until")) words->SetActive(isUntil);
    label_Name->caption.style = Skin::Dark(Skin::Value, Align::Centre, label_Name->caption.style.colour);
    for (const Ref<Label>& words : {label_Name, label_Note}) words->caption.leastShare = TextLayout::LeastShare;
    // Two lines are cut off only if the name breaks at the very width that it gets afterwards.
    if (!goods.name.empty())
        label_Name->Put(
            room.CutTop(label_Name->caption.Layout({nameWidth, 2 * line}).lines.size() > 1 ? 2 * line : line)
                .Inside(beside, 0));
    label_Note->caption.style = Skin::Dark(Skin::Note, Align::Centre, Skin::Quiet);
    if (!goods.note.empty())
        label_Note->Put(room.CutTop(label_Note->caption.Layout({room.Width(), 62}).lines.size() > 1 ? 62 : 34));
    room.CutTop(8);
    if (!goods.picture.empty()) {
        // Below 300 the goods get a strip of 60, which is too low for pictures, so Contents writes
        // them as a line. From 300 on they get 45 percent, at least 135, and that is enough for
        // pictures. Without rewards the picture has all of the room.
        const bool isLine = pack.rewards.size() == 1 || room.Height() < 5 * Contents::LineHeight;
        const float below = pack.rewards.empty() ? 0 : isLine ? Contents::LineHeight : room.Height() * 0.45f;
        icon->Put(room.CutTop(room.Height() - below));
    }
    if (goods.name.empty()) room = room.Inside(beside * 0.6f, 0); // the star would hide what lies there
    if (!contents) contents = Add<Contents>("contents", room);
    // Placed before it is filled, because Contents::Set arranges the goods by its own size.
    contents->Put(room);
    contents->Set(pack.rewards, pack.pictures);
    contents->GetObject().SetAlpha(goods.isDone ? 0.5f : 1);
    if (tag) tag->Put(FlagOn(Area(), goods.tag));
    if (corner) corner->Put({size * 0.5f - Vec2{20, 18}, {64, 64}});
    // A lock stays in the corner of the card; the pack's own mark moves to the corner of the
    // picture.
    if (corner && goods.corner == pack.mark && !goods.picture.empty()) // the name needs all of its line
        corner->Put({icon->GetObject().Local().position.XY() + icon->size * 0.5f - Vec2{26, 24}, {56, 56}});
    if (dot) dot->Put({size * 0.5f - Vec2{8, 10}, {Dot::Side, Dot::Side}});
}
