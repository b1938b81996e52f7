/*
 * Builds the panels that explain something in pictures. PictureTip::Tell lays out a row of steps
 * that fade in one by one; UIPanel_Tip feeds it from the table of tips, and the Boost_CR panel
 * plays a looping scene instead. InstallInfoTips registers them all with Templates, which has to
 * happen before one can be made by name.
 */
#include "ui/InfoTips.h"
#include "engine/Sequence.h"
#include "foundation/Terms.h"
#include "ui/Parts.h"

Rect PictureTip::Tell(std::string title, const std::vector<Step>& steps, float more) {
    constexpr float width = 390, arrow = 64, words = 110;
    constexpr float first = 0.15f, next = 0.25f, fade = 0.3f;
    const int count = int(steps.size());
    // The window grows with the steps: three need 3 * (390 + 64) - 64 = 1298 and the padding, as
    // there is one arrow fewer than columns. The extra height is cut off below and returned for
    // the caller to fill.
    Rect room = AddWindow({float(count) * (width + arrow) - arrow + 2 * Skin::Padding, 560 + more}, Look::Sun, title);
    const Rect below = room.CutBottom(more, more > 0 ? Skin::Cards : 0);
    int i = 0;
    for (Rect place : room.Columns(count, arrow)) {
        const Step& step = steps[std::size_t(i)];
        // Hidden at once, then faded in after a wait. The third step starts at 0.15 + 2 * 0.25 =
        // 0.65 seconds; each begins shortly before the one ahead of it has finished its 0.3.
        const auto appear = [&](Widget& widget) { // one step after the other
            widget.GetObject().SetAlpha(0);
            Tweens::New(*this).Unscaled().Wait(first + next * float(i)).Append(widget.GetObject(), fade, FadeTo(1));
        };
        // The arrow is centred in the gap left of its column. It comes before the words are cut
        // off, so it sits at half the height of the whole column.
        if (i > 0)
            appear(Container().Add<Label>("icon_Arrow", place.AtLeft(0).Moved(-arrow / 2, 0).Middle(arrow, arrow), "›",
                                          Skin::Dark(Skin::Prize)));
        appear(Container().Add<Label>("label_desc" + std::to_string(i), place.CutBottom(words), step.text,
                                      Skin::Dark(Skin::Value)));
        // CutBottom has shortened the place by now, and the picture gets what is left above the
        // words.
        Thing& picture = Container().Add<Thing>("pic" + std::to_string(i), place, step.picture, step.count);
        if (!step.pictures.empty()) {
            // The items give their places as shares of the shorter side. With a side of 300, one
            // centred at 0.25 and 0.5 wide lands at 75 and is 150 wide. They are scaled in a copy,
            // as the steps are const.
            const float side = std::min(place.Width(), place.Height());
            auto items = step.pictures;
            for (auto& item : items) item.place = {item.place.centre * side, item.place.Size() * side};
            picture.Add<MergedImage>("mergedImage", picture.Area(), std::move(items));
        }
        appear(picture);
        ++i;
    }
    return below;
}

namespace {
struct Tip {
    // The name is both what Templates knows the panel by and what UIPanel_Tip searches for, so it
    // must be unique in the table.
    const char *name, *title;
    std::vector<std::pair<const char*, const char*>> steps; // pictures and terms
};
const Tip Tips[] = {
    {"UIPanel_Tip_Mana",
     "window.windmill.title",
     {{"NPC_A", "window.windmill.message1"},
      {"Mana1", "window.windmill.message2"},
      {"Mana4", "window.windmill.message3"},
      {"icon_Mana", "window.windmill.message4"}}},
    {"UIPanel_Tip_ManaAfterFog",
     "window.windmill.title",
     {{"NPC_A", "window.windmill.message1"},
      {"Mana1", "window.windmill.message2"},
      {"Mana4", "window.windmill.message3"},
      {"icon_Market", "window.windmill.message5"}}},
    // Nothing opens this one yet: there are no such tickets.
    {"UIPanel_Tip_Match3",
     "window.match3.passticket.title",
     {{"icon_Rings", "window.match3.passticket1"},
      {"icon_Clock", "window.match3.passticket2"},
      {"CH1_A", "window.match3.passticket3"}}},
    {"UIPanel_Tip_Mist",
     "piece.name.Mist_Balloon",
     {{"Cloud_MainFog2", "window.SN.message1"},
      {"Mist_Balloon", "window.SN.message2"},
      {"SN_A8", "window.SN.message3"}}},
};

// One class serves the whole table: the name it was made under picks the row. For a name that
// isn't there no window is built.
class UIPanel_Tip : public PictureTip {
public:
    void InitPanel() override {
        const auto tip = std::ranges::find(Tips, PrefabName(), &Tip::name);
        if (tip == std::end(Tips)) return;
        std::vector<Step> steps;
        // Terms are turned into words when the panel opens, not when the table is built.
        for (const auto& [picture, term] : tip->steps) steps.push_back({picture, Say(term)});
        Tell(Say(tip->title), steps);
    }
};

// A finger leads the star to two equal things, as if it were the third; again and again.
class UIPanel_Boost_CRTip : public PopupUIBase {
public:
    void InitPanel() override {
        constexpr float side = 150, apart = 170, seconds = 0.5f, rest = 2;
        Rect room = AddWindow({1000, 560}, Look::Sun, Say("piece.name.Boost_CR"));
        Container().Add<Label>("titleLabel", room.CutTop(110), Say("window.Boost_CR.Helptips"),
                               Skin::Dark(Skin::Value));
        const auto add = [&](const char* name, const char* thing, float x) {
            Thing& shown = Container().Add<Thing>(name, room.Middle(side, side).Moved(x, 0), thing);
            shown.scale = 1.4f;
            return Ref<Object>(shown.GetObject());
        };
        const std::vector<Ref<Object>> joined{add("obj_plant1", "PR_C1", -apart), add("obj_plant1", "PR_C1", 0),
                                              add("obj_Boost_CR", "Boost_CR", 2 * apart)};
        // The grown plant shares the middle place with the second small one, so the two must not
        // be shown together; show sees to that.
        const Ref<Object> star = joined.back(), grown = add("obj_plant2", "PR_C2", 0);
        // Taken before anything moves, so that each round can return to the same places.
        const Vec3 there = joined[1]->Local().position, home = star->Local().position;
        const Vec3 touch{50, -70}, away = home + Vec3(100, -110); // the picture's tip lies at its upper left
        const Ref<Object> finger =
            Container().Add<Sprite>("obj_Finger", Rect(away.XY(), {side, side}), "GuideHand").GetObject();
        const auto show = [=](bool isGrown) {
            for (const Ref<Object>& one : joined) one->SetActive(!isGrown);
            grown->SetActive(isGrown);
            finger->SetActive(!isGrown);
        };
        const auto lead = [](Vec3 from, Vec3 to) {
            return [from, to](Object& o, float t) { o.SetPosition(from + (to - from) * t); };
        };
        // A round takes four seconds: half a second each for the wait, the finger's approach, the
        // pull and the growing, then two of rest. Finger and star are joined in the pull and cover
        // the same way, so the finger keeps its hold. The grown plant swells from a third to full
        // size.
        Tweens::New(*this)
            .Unscaled()
            .Call([=] {
                // The round before ended with the star on the middle plant and only the grown one
                // showing, so everything is put back first.
                show(false);
                star->SetPosition(home);
                finger->SetPosition(away);
            })
            .Wait(seconds)
            .Append(*finger, seconds, lead(away, home + touch))
            .Append(*finger, seconds, lead(home + touch, there + touch))
            .Join(*star, seconds, lead(home, there))
            .Call([=] { show(true); })
            .Append(*grown, seconds, [](Object& o, float t) { o.SetScale(1 / 3.f + t * 2 / 3); })
            .Wait(rest)
            .Loop(-1);
    }
};
} // namespace

void InstallInfoTips() {
    // The maker keeps nothing of the tip; the panel finds its row again by its name.
    for (const Tip& tip : Tips) Templates::Add(tip.name, [](Object& object) { object.Add<UIPanel_Tip>(); });
    Templates::Add<UIPanel_Boost_CRTip>();
}
