#pragma once
#include "definitions/Price.h"
#include "engine/Sequence.h"
#include "engine/widgets/Controls.h"
#include "engine/widgets/CustomWrapContent.h"
#include "ui/Countdown.h"
#include "ui/Icons.h"
#include "ui/Skin.h"

// What every screen is composed of. A part is made by the widget that holds it, with its name, its place and its words:
//     panel.Add<PushButton>("btn_OK", foot.AtRight(290), Look::Leaf, "OK").onClick = [this] { Take(); };
// Texts may hold pictures, so a price is "<sprite name=icon_Coins>450".

// The title on a window's upper edge, with its two tails.
class Ribbon : public Widget {
public:
    static constexpr float Height = 92;
    Caption caption;
    Ribbon(Look look, std::string text);
    void Draw(const Brush& brush) override;

private:
    Look look;
};

class PushButton : public Button {
public:
    // Letters 0.4 of its height, unless said otherwise.
    PushButton(Look look, std::string text, float letters = 0);
    void SetLook(Look to);
    Look ItsLook() const { return look; }
    void Awake() override;

private:
    Look look;
    float letters;
};

// A price with its picture, in the colour of what is paid: "Free" when that is nothing. One that can't be read has no
// button.
class PriceButton : public PushButton {
public:
    explicit PriceButton(PrefabItem price = {}, float letters = 0)
        : PushButton(Look::Off, {}, letters), price(std::move(price)) {}
    void SetPrice(const PrefabItem& price);
    void Awake() override;
    // Gems aren't taken where something else was a moment ago.
    void Click() override;

private:
    PrefabItem price;
};

// The cross on a window's corner.
class CloseButton : public Button {
public:
    static constexpr float Side = 80;
    CloseButton();
    void Draw(const Brush& brush) override;
};

// Says that something waits: "!" or a number. While it is new, it throbs. An empty text hides it.
class Dot : public Panel {
public:
    static constexpr float Side = 38;
    explicit Dot(std::string text = "!") : text(std::move(text)) {}
    void Set(std::string to);
    void OnEnable() override { Throb(); }
    void OnDisable() override { Rest(); }
    void Draw(const Brush& brush) override;

private:
    void Throb();
    void Rest();
    std::string text;
    Ref<Sequence> throbbing;
};

// A few words in a dark plate, as a clock's. It grows with them, and an empty one isn't seen.
class Plate : public Widget {
public:
    static constexpr float Height = 34;
    explicit Plate(std::string text = {});
    void SetText(std::string text) { caption.text = std::move(text); }
    void Draw(const Brush& brush) override;

private:
    Caption caption;
};

// "-20%": a few letters on a coloured plate at the side of something.
class Tag : public Widget {
public:
    static constexpr float Height = 44;
    void Set(std::string text, Look look);
    void Draw(const Brush& brush) override;

private:
    Caption caption;
    Look look = Look::Sun;
};

// One of a window's pages, a little longer than is seen: it stands behind what is below it.
class Tab : public Button {
public:
    static constexpr float Height = 104, Foot = 8;
    Tab(std::string text, float letters);
    void SetOn(bool to);
    bool On() const { return on; }
    void SetDot(std::string text);
    Rect Room() const; // of its words
    void Draw(const Brush& brush) override;

private:
    float letters;
    bool on = false;
    Ref<Dot> dot;
};

// The pages of a window, side by side; one is on. A text may begin with a picture, which goes when there are too many.
// Many pages have their words below it, after a line break: there the words go.
// The panel shows the first page by itself, as soon as its widgets stand: onSelect comes then, and with each other one.
class TabRow : public Widget {
public:
    static constexpr float Height = Tab::Height - Tab::Foot;
    explicit TabRow(std::vector<std::string> texts, int first = 0) : texts(std::move(texts)), selected(first) {}
    std::function<void(int page)> onSelect;
    int Selected() const { return selected; }
    void Select(int page);
    void Open(); // the panel's call
    Tab& At(int page) const { return *tabs.at(std::size_t(page)); }
    void Awake() override;

private:
    std::vector<std::string> texts;
    std::vector<Ref<Tab>> tabs;
    int selected;
    bool opened = false;
};

// Below a list: how many follow, "+5", and a tap shows them; from the end it leads back.
class MoreButton : public Button {
public:
    static constexpr Vec2 Size{150, 60};
    MoreButton();
    void Set(int below); // 0: it is the end
    void Draw(const Brush& brush) override;

private:
    bool isEnd = false;
};

// A picture on a round button, with its name over the lower edge, a dot, and a clock below.
class RoundButton : public Button {
public:
    std::string picture;
    explicit RoundButton(std::string picture, std::string name = {});
    void SetName(std::string name);
    void SetDot(std::string text);
    void SetClock(std::string text);
    void Draw(const Brush& brush) override;

private:
    void PutClock();
    Ref<Dot> dot;
    Ref<Plate> clock;
};

// How much there is of something, with its picture, and a plus where more can be had. All of it is one button.
class Counter : public Button {
public:
    static constexpr float Height = 58;
    bool plus;
    Look plusLook = Look::Leaf;
    Ref<Sprite> icon; // hangs over the left end
    explicit Counter(std::string picture, bool plus = true);
    Rect Room() const; // of its words
    void Awake() override;
    void Draw(const Brush& brush) override;

private:
    std::string picture;
};

// A bar in a button's colours.
class ProgressBar : public Bar {
public:
    explicit ProgressBar(Look look = Look::Leaf);
    void SetLook(Look look) { fill = &Skin::Filling(look); }
    void Draw(const Brush& brush) override;
};

class VolumeSlider : public Slider {
public:
    VolumeSlider() : Slider(Skin::Style(Look::Well), Skin::Filling(Look::Sky), Skin::Style(Look::Round)) {}
};
// Says "On" or "Off" beside its knob.
class Switch : public Toggle {
public:
    static constexpr float Width = 156, Height = 52;
    std::string OnText = "ScreenUI/Setting/ON", OffText = "ScreenUI/Setting/OFF"; // terms
    bool showLabel = true;
    bool ShowElipsisAfterText = false; // "On...": more follows
    bool ToggleOnPress = true;         // else only Set turns it
    Switch() : Toggle(Skin::Style(Look::Well), Skin::Filling(Look::Leaf), Skin::Style(Look::Round)) {}
    void Click() override;
    void Draw(const Brush& brush) override;
};
// To type into, with what stands there while it is empty.
class Field : public TextInput {
public:
    static constexpr float Height = 86;
    explicit Field(std::string hint);
};

// The light around a prize.
class Rays : public Widget {
public:
    void Draw(const Brush& brush) override;
};

// A thing of the game: its picture, in a soft light perhaps, how many at its foot ("3/3"), a tick when it is done with.
class Thing : public Component_UIDrawnObjectIcon {
public:
    explicit Thing(std::string name = {}, std::string count = {});
    Caption count;
    bool hasGlow = false, isDone = false;
    void Draw(const Brush& brush) override;
};

// A step on a track of rewards: its piece of the way, with its number. Side by side they make one bar.
class Step : public Widget {
public:
    float gap = Skin::Cards; // to the next one
    // How far the player is on all of it: 6.4 is nearly half the way from step 6 to step 7.
    void Set(int number, float reached, bool isFirst = false, bool isLast = false);
    void Draw(const Brush& brush) override;

private:
    int number = 0;
    float reached = 0;
    bool isFirst = false, isLast = false;
};

// Something to look at, to have or to do, as cards and rows of lists show it. Whatever is left out isn't there.
struct Goods {
    std::string name, picture, note, tag, button;
    Look look = Look::Card; // or CardGold, CardPass, CardOff, which also greys what lies on it
    Look buttonLook = Look::Sun, tagLook = Look::Sun;
    PrefabItem price;              // what the button says, in place of words of its own
    std::optional<float> progress; // from 0 to 1
    std::string count;             // on the bar of the progress: "2/5"
    Countdown::How clock;          // the time until its end
    std::string dot;               // "!", or a number
    std::string corner;            // a picture at the upper right: "icon_Lock"
    bool isDone = false;           // it was taken
    bool isAlive = false;          // the picture moves as the thing does in the world
};

// What shows goods. A kind of one's own says where its parts stand, and has more of them perhaps:
//     class AnimalCard : public GoodsCard {
//         void Lay() override {
//             GoodsCard::Lay();
//             GetOrAdd<Thing>("food", Area().AtLeft(60)).Set(...);
class GoodsPane : public Pane {
public:
    explicit GoodsPane(Goods goods = {}) : Pane(Skin::Style(Look::Card)), goods(std::move(goods)) {}
    void Set(Goods goods);
    Ref<PriceButton> btn;
    void Awake() override;

protected:
    virtual void Lay() = 0; // gives its parts their places, whenever other goods came
    Goods goods;
    Ref<Thing> icon;
    Ref<Label> label_Name, label_Note;
    Ref<ProgressBar> bar; // this one and those that follow: none until they are needed
    Ref<Plate> clock;
    Ref<Tag> tag;
    Ref<Dot> dot;
    Ref<Sprite> corner, tick;

private:
    template <class W> W* Need(Ref<W>& part, const char* name, bool isNeeded) {
        if (!part && isNeeded) part = Add<W>(name, Rect());
        if (part) part->Show(isNeeded);
        return isNeeded ? part.Get() : nullptr;
    }
};

// The name above, the picture, and the button at the foot, if there is any.
class GoodsCard : public GoodsPane {
public:
    using GoodsPane::GoodsPane;

protected:
    void Lay() override;
};

// A few of them side by side in the middle: what a chest held, what a level brings. Many take two lines.
class GoodsRow : public Widget {
public:
    explicit GoodsRow(std::vector<Goods> goods) : goods(std::move(goods)) {}
    void Awake() override;

private:
    std::vector<Goods> goods;
};

// A line of a list: the picture, words with a note or a bar below, and on the right whatever can be done.
class ListRow : public GoodsPane {
public:
    static constexpr float Height = 102;
    using GoodsPane::GoodsPane;
    explicit ListRow(std::string picture, std::string text, std::string note = {})
        : GoodsPane({.name = std::move(text), .picture = std::move(picture), .note = std::move(note)}) {}
    // One more widget at the right end, beside those that are there: a switch, a slider, what an order asks for. A row
    // that is filled again gets the same one.
    template <class W, class... A> W& AtRight(const std::string& name, float width, A&&... how) {
        W& widget = GetOrAdd<W>(name, {width, 0}, std::forward<A>(how)...);
        if (!Contains(right, &widget, [](auto& one) { return one.Get(); })) right.push_back(widget);
        Lay();
        return widget;
    }

protected:
    void Lay() override;

private:
    std::vector<Ref<Widget>> right;
};

// Where a list goes on, its things fade into the hollow. It lies in the list, before them.
class SoftEdges : public Widget {
public:
    void Draw(const Brush& brush) override;
};

// A list of any length in its hollow: only the rows in sight exist. Each is a widget of one kind, which is filled with
// one thing after the other.
//     list = Container().Add<LongList<GoodsCard>>("_ScrollView", room, Vec2{230, 256}, [this](GoodsCard& card, int i) {
//         card.Set(goods[i]);
//         card.btn->onClick = [this, i] { Buy(i); };
//     });
//     list->SetCount(goods.size());
template <class Row> class LongList : public ScrollView {
public:
    using Fill = std::function<void(Row& row, int index)>;
    Caption empty{"", Skin::Dark(Skin::Value, TextStyle::Align::Centre, Skin::Quiet)}; // what it says without any
    Vec2 fewCell; // if set: what fits in one line of this size is shown so large, in the middle
    // As many side by side as fit; a width of 0 makes one. A list that goes to the right wants a height of 0 instead.
    LongList(Vec2 cell, Fill fill, Along along = Along::Vertical)
        : ScrollView(along), cell(cell), fill(std::move(fill)) {}
    void Awake() override {
        Put(Rect(GetObject().Local().position.XY(), size).Inside(8, 6));
        rows = Add<CustomWrapContent>("_Grid", Rect());
        Add<SoftEdges>("edges", Rect(size));
        FitCells(cell);
        rows->onCreateItem = [this]() -> Widget& { return rows->Add<Row>("item", rows->cell); };
        rows->onInitializeItem = [this](Widget& row, int index) { fill(static_cast<Row&>(row), index); };
    }
    // So many things, the same or others. It stays where the player has scrolled to; another page calls ResetPosition.
    void SetCount(std::size_t count) {
        isEmpty = count == 0;
        FitCells(cell);
        if (count > 0 && (fewCell.x + rows->gap.x) * float(count) <= size.x && fewCell != Vec2()) {
            rows->cell = fewCell;
            rows->across = int(count);
            margin = (size.y - fewCell.y) / 2;
        } else
            rows->FitAlong(int(count));
        rows->InitWrapContent(int(count));
    }
    // One for each length, along the way that it scrolls.
    void SetLengths(std::vector<float> lengths) {
        isEmpty = lengths.empty();
        rows->SetItemSize(std::move(lengths));
    }
    // The same ones, as they are now.
    void Refresh() { rows->RefreshAllItem(); }
    // Goes to one of them, unless it can be seen already.
    void Reveal(int index) { rows->Reveal(index); }
    // Glides until it is the first in sight, or the list has come to its end.
    void GlideToItem(int index, Glide how = {}) {
        const auto line = std::size_t(index / rows->across);
        if (line < stops.size()) GlideToPlace(std::min(stops[line], Before() + After()), std::move(how));
    }
    void Draw(const Brush& brush) override {
        brush.Box(Skin::Style(Look::Inset), Area().Inside(-8, -6));
        if (isEmpty) empty.Draw(brush, Area().Inside(60, 20));
    }

private:
    void FitCells(Vec2 wanted) {
        margin = 12;
        rows->cell = wanted;
        rows->FitAcross(Upright() ? size.x - 36 : size.y - 2 * margin);
    }
    bool isEmpty = false;
    Vec2 cell;
    Fill fill;
    Ref<CustomWrapContent> rows;
};
