/*
 * Builds a question from its Data and keeps its tail aimed at the thing below. Awake first
 * collects the lines that the data calls for, then knows the height, then makes the widgets from
 * top to bottom. LateUpdate moves the tail after the base class has placed the popup. A tapped
 * answer goes through Take, which closes the popup before it acts.
 */
#include "bubbles/ActionPopup.h"
#include "bubbles/Component_Progress_Green.h"
#include "definitions/Currencies.h"
#include "definitions/MatchObjectDefinition.h"
#include "foundation/NumberText.h"
#include "foundation/TimeText.h"
#include "motion/Pulse.h"
#include "ui/BubbleTail.h"
#include "ui/Parts.h"

// Not only a text: each call with an energy price above what the player has raises OnTooDear. A
// price of 5 with 3 in hand gives the picture and "[FFA294]5[-]". Other currencies are never
// marked here, however little the player has.
std::string ActionPopup::PriceText(const PrefabItem& price) {
    const CurrencyID money = UIHelper::GetCurrencyIDByString(price.name);
    const bool isEnergy =
        money == CurrencyID::Energy || money == CurrencyID::EventEnergy || money == CurrencyID::NpcEventEnergy;
    // What is free shows 0 whatever the price says, and so a free energy doesn't count as too
    // dear.
    const int num = Currencies::IsFree(money) ? 0 : price.num;
    const std::string number = std::to_string(num);
    const std::string picture(isEnergy ? UIHelper::GetPrefabNameByCurrencyID(money)
                                       : UIUtils::GetCurrencyOrPrefabIconName(price.name));
    const bool isTooDear = isEnergy && Currencies::GetCurrencyAmount(money) < num;
    if (isTooDear) OnTooDear->Raise(money);
    return "<sprite name=" + picture + ">" + (isTooDear ? "[FFA294]" + number + "[-]" : number);
}

void ActionPopup::Awake() {
    Component_WorldPopup::Awake();
    constexpr float width = 380, margin = 24, gap = 12;
    constexpr float titleRoom = 40, kindRoom = 96, pictureRoom = 88, barRoom = 36, noteRoom = 44, answerRoom = 76;
    // From top to bottom; each line is made once the height of all is known.
    struct Line {
        float height;
        std::function<void(Widget&, const Rect&)> make;
    };
    std::vector<Line> lines;
    // The functions capture by reference and run further down in Awake, while its locals still
    // exist. They must not be kept beyond it.
    const auto add = [&](float height, auto make) { lines.push_back({height, std::move(make)}); };
    if (!data.title.empty())
        add(titleRoom, [&](Widget& pane, const Rect& room) {
            pane.Add<Label>("titleLabel", room, data.title, Skin::Dark(Skin::Value));
        });
    if (data.kind) add(kindRoom, [&](Widget& pane, const Rect& room) { AddKind(pane, room); });
    if (!data.pictures.empty())
        add(pictureRoom, [&](Widget& pane, const Rect& room) {
            const float count = float(data.pictures.size());
            // Squares that fit both ways. The room is 380 - 2 * 24 = 332 wide: three pictures get
            // the full 88, five get 332 / 5 = 66.4 each.
            const float side = std::min(room.Height(), room.Width() / count);
            Rect rest = room.Middle(side * count, side);
            for (const std::string& one : data.pictures) pane.Add<class Thing>("icon", rest.CutLeft(side), one);
        });
    // Up to 12 steps are drawn one by one; from 13 on a plain bar says it in numbers, such as
    // 9/20.
    constexpr int countable = 12; // steps, at a glance
    if (data.steps > countable)
        add(barRoom, [&](Widget& pane, const Rect& room) {
            pane.Add<ProgressBar>("progress_Green", room)
                .Set(float(data.stepsLeft) / float(data.steps),
                     NumberText::Whole(data.stepsLeft) + "/" + NumberText::Whole(data.steps));
        });
    else if (data.steps > 0)
        add(barRoom, [&](Widget& pane, const Rect& room) {
            pane.Add<Component_Progress_Green>("progress_Green", room, data.steps, data.stepsLeft);
        });
    if (data.bar)
        add(barRoom, [&](Widget& pane, const Rect& room) {
            auto& bar = pane.Add<ProgressBar>("sliderProgress", room, data.bar->look);
            bar.Set(data.bar->share, data.bar->text);
            if (data.bar->share >= 1) bar.GetObject().Add<Component_FadeTo>();
        });
    // With a kind, the clock or the note stands in the kind's own row, see AddKind. Without one
    // each gets a line, and both may appear.
    if (HasClock() && !data.kind) add(ClockRoom, [&](Widget& pane, const Rect& room) { AddClock(pane, room); });
    if (!data.note.empty() && !data.kind)
        add(noteRoom, [&](Widget& pane, const Rect& room) {
            pane.Add<Label>("contentLabel", room, data.note, Skin::Dark(Skin::Body));
        });
    for (const Answer& answer : data.answers)
        add(answerRoom, [&](Widget& pane, const Rect& room) {
            // The click comes long after Awake, so it may hold on to the answer only because that
            // lies in data, which is const and lives as long as the popup.
            pane.Add<PushButton>(answer.name, room.Inside(20, 0), answer.look, answer.text).onClick = [this, &answer] {
                Take(answer);
            };
        });

    // Every line adds a gap, the last one too, so one gap is taken off beforehand. A title and two
    // answers: 48 - 12 + (40 + 12) + 2 * (76 + 12) = 264.
    size = {width, 2 * margin - gap};
    for (const Line& line : lines) size.y += line.height + gap;
    Pane& pane = Add<Pane>("Container", Area(), Skin::Style(Look::Bubble));
    Rect room = Area().Inside(margin);
    for (const Line& line : lines) line.make(pane, room.CutTop(line.height, gap));
    tail = Add<BubbleTail>("tail", BubbleTail::At(Area(), 0));
}
void ActionPopup::LateUpdate() {
    Component_WorldPopup::LateUpdate();
    if (!Owner()) return;
    // It may have moved aside, or below the thing.
    const Object& object = GetObject();
    // From the popup to the foot of the thing, in world units; dividing by the scale below turns
    // it into the popup's own.
    const Vec2 to = Foot() - WorldPoint(object.World().position.XY());
    constexpr float corner = 60;
    // The tail keeps 60 away from the corners: with a width of 380 it moves between -130 and 130.
    const float room = size.x / 2 - corner;
    // Only a foot that is lower than the popup gets a tail.
    tail->Show(to.y < 0);
    tail->Put(BubbleTail::At(Area(), std::clamp(to.x / object.World().scale.x, -room, room)));
}
void ActionPopup::AddKind(Widget& pane, Rect room) {
    pane.Add<class Thing>("icon", room.CutLeft(room.Height(), 14), data.kind->PrefabName);
    constexpr auto left = TextStyle::Align::Left;
    // The lower strip is cut off only when something will stand in it; else the name has the whole
    // height. When there are both a clock and a note, the clock is shown and the note is not.
    const Rect below = HasClock() || !data.note.empty() ? room.CutBottom(ClockRoom) : Rect();
    pane.Add<Label>("nameLabel", room, data.kind->Name(), Skin::Dark(Skin::Body, left));
    if (HasClock())
        AddClock(pane, below);
    else if (!data.note.empty())
        pane.Add<Label>("contentLabel", below, data.note, Skin::Dark(Skin::Value, left));
}
void ActionPopup::AddClock(Widget& pane, Rect room) {
    auto& clock = pane.Add<Sprite>("clock", room, "icon_Clock");
    auto& label =
        pane.Add<Label>("timeLabel", room, TimeText::GetFormatCountDownTime(data.seconds), Skin::Dark(Skin::Value));
    if (data.clock.end != DateTime()) {
        // A copy, because data is const. An atEnd that the caller gave is kept and then has to
        // close the question itself, if it should close.
        Countdown::How until = data.clock;
        if (!until.atEnd) until.atEnd = [this] { OnHide(); }; // nothing to ask any more
        Countdown::On(label, std::move(until));
    }
    constexpr float changes = 12; // digits are of different widths
    // Clock and label were first put into the whole room, because the width of the text can only
    // be measured once the label has it. Now both are placed side by side, to the left beside a
    // kind's picture, else in the middle.
    const float width = ClockRoom + Skin::Pair + label.Extent().x + changes;
    room = data.kind ? room.AtLeft(width) : room.Middle(width, ClockRoom);
    clock.Put(room.CutLeft(ClockRoom, Skin::Pair));
    label.Put(room);
}

// A popup that is already going takes no second answer. Each answer needs an act, as an empty
// function would throw here; can may be left out. The answer lies in data, so the popup has to
// exist until act has been called.
void ActionPopup::Take(const Answer& answer) {
    if (IsGoing() || (answer.can && !answer.can())) return;
    OnHide();
    answer.act();
}
