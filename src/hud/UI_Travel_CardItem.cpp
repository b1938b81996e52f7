/*
 * Lays out one travel card and plays the balloon's flight into its picture. Awake cuts the foot
 * and the words off the bottom of the card, and the picture gets what is left; HeightOf sums up
 * nearly the same strips, so the two must change together. The balloon that Awake may make is what
 * TakeIn later looks for before it lets the journey go on.
 */
#include "hud/UI_Travel_CardItem.h"
#include "engine/Sequence.h"
#include "foundation/Terms.h"
#include "motion/BaseAnimTween.h"
#include "ui/TimePill.h"

namespace {
constexpr float Edge = 14, Foot = 88, Narrow = 380;

// Being here wins over being locked.
Look LookOf(const UI_Travel_CardItem::Data& data) {
    if (data.isHere) return Look::CardGold;
    return data.locked.empty() ? Look::Card : Look::CardOff;
}
// Below the picture; in a narrow card they have more lines.
float WordsHeight(float width) {
    return width < Narrow ? 236 : 190;
}
} // namespace

// The base is set up first, so LookOf still reads the parameter whole before it is moved into the
// member.
UI_Travel_CardItem::UI_Travel_CardItem(Data data) : Pane(Skin::Style(LookOf(data))), data(std::move(data)) {}
// At a width of 400 this gives 400 + 190 + 88 = 678; the margins in Awake come out of the
// picture's share.
float UI_Travel_CardItem::HeightOf(float width) {
    return width + WordsHeight(width) + Foot; // the picture is nearly square
}
void UI_Travel_CardItem::Awake() {
    constexpr float side = 76;
    const float pill = size.x < Narrow ? 48 : 56; // its words stay in one line
    const bool isAhead = data.start > TimerService::UtcNow(), isLocked = !data.locked.empty();
    Rect inside = Area().Inside(Edge);
    inside.CutBottom(10);
    const Rect foot = inside.CutBottom(Foot, 12);
    const Rect words = inside.CutBottom(WordsHeight(size.x));
    AreaView& view = Add<AreaView>("sprite_Icon", inside, data.area);
    // An empty date means that nothing is counted down, and then there is no pill.
    if (const DateTime next = isAhead ? data.start : data.end; next != DateTime())
        Add<TimePill>("sprite_CountDown", inside.AtBottom(pill).Inside(-Edge, 0).Moved(0, -pill / 2 + 6),
                      Countdown::How{.end = next, .atEnd = data.changed}, isAhead ? TimePill::Starts : TimePill::Ends);
    Rect room = words.Inside(8, 0);
    room.CutTop(30);
    Add<Label>("label_Name", room.CutTop(56), data.name, Skin::Dark(Skin::Speech));
    Add<Label>("label_Desc", room, data.desc, Skin::Dark(Skin::Note, TextStyle::Align::Centre, Skin::Quiet));
    if (data.isHere) {
        Add<Label>("label_Here", foot, Say("screen.travel.here"), Skin::Dark(Skin::Value));
    } else {
        std::string text = Say(isAhead ? "window.main.event" : "screen.travel.go");
        if (isLocked) text = "<sprite name=icon_Lock>" + data.locked;
        Add<PushButton>("btn_Go", foot, isAhead || isLocked ? Look::Off : Look::Leaf, text).onClick = data.go;
    }
    // The plates belong to the card and not to the view, so the view's area is moved to where the
    // view lies in the card.
    Rect column = view.Area().Inside(12).Moved(inside.centre.x, inside.centre.y).AtRight(side);
    for (const std::string& picture : data.news) {
        Pane& plate = Add<Pane>(picture, column.CutTop(side, Skin::Pair), Skin::Style(Look::Round));
        plate.Add<Sprite>("picture", plate.Area().Inside(12), picture);
    }
    if (!data.balloon) return;
    balloon = Add<BalloonView>("Air_Balloon", {{inside.Left() + 60, inside.Top() - 20}, {150, 150}}, *data.balloon,
                               data.cargo);
    balloon->GetObject().Add<Component_GameObjBaseAnimTween>(IdleMotion{.bob = {0, 8}, .bobSeconds = 1.4f});
}
void UI_Travel_CardItem::TakeIn(std::function<void()> go) {
    // Without a balloon there is nothing to wait for.
    if (!balloon) return go();
    constexpr float seconds = 0.8f, small = 0.1f;
    Object& flying = balloon->GetObject();
    // The bobbing would move the same object as the flight does, so it ends first.
    if (const auto idle = flying.Get<Component_GameObjBaseAnimTween>()) Scene::Instance().Destroy(*idle);
    Tweens::New(*this)
        .Unscaled()
        .Append(flying, seconds, MoveTo(GetObject().Find("sprite_Icon")->Local().position))
        .Join(flying, seconds, ScaleTo({small, small}), InQuad)
        .OnEnd(std::move(go));
}
