#pragma once
#include "engine/widgets/Controls.h"
#include "engine/widgets/CustomWrapContent.h"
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
    void Awake() override;

private:
    Look look;
    float letters;
};

// The cross on a window's corner.
class CloseButton : public Button {
public:
    static constexpr float Side = 80;
    CloseButton();
    void Draw(const Brush& brush) override;
};

// Says that something waits: "!" or a number. An empty text hides it.
class Dot : public Widget {
public:
    static constexpr float Side = 38;
    explicit Dot(std::string text = "!") : text(std::move(text)) {}
    void Set(std::string to) { text = std::move(to); }
    void Draw(const Brush& brush) override;

private:
    std::string text;
};

// A few words in a dark plate, as a clock's.
class Plate : public Widget {
public:
    static constexpr float Height = 34;
    explicit Plate(std::string text = {});
    void SetText(std::string text) { caption.text = std::move(text); }
    void Draw(const Brush& brush) override;

private:
    Caption caption;
};

// One of a window's pages. The inset below covers its foot.
class Tab : public Button {
public:
    static constexpr float Height = 104;
    explicit Tab(std::string text);
    void SetOn(bool to);
    bool On() const { return on; }
    void SetDot(std::string text);
    void Draw(const Brush& brush) override;

private:
    bool on = false;
    Ref<Dot> dot;
};

// The pages of a window, side by side; one is on. They stand on the inset that is added after them.
class TabRow : public Widget {
public:
    static constexpr float Height = Tab::Height - 8; // the rest is covered
    explicit TabRow(std::vector<std::string> texts) : texts(std::move(texts)) {}
    std::function<void(int page)> onSelect;
    int Selected() const { return selected; }
    void Select(int page);
    Tab& At(int page) const { return *tabs.at(std::size_t(page)); }
    void Awake() override;

private:
    std::vector<std::string> texts;
    std::vector<Ref<Tab>> tabs;
    int selected = 0;
};

// A picture on a round button, with its name over the lower edge, a dot, and a clock below.
class RoundButton : public Button {
public:
    std::string picture;
    explicit RoundButton(std::string picture, std::string name = {});
    void SetDot(std::string text);
    void SetClock(std::string text);
    void Draw(const Brush& brush) override;

private:
    Ref<Dot> dot;
    Ref<Plate> clock;
};

// How much there is of something, with its picture, and a plus where more can be had. All of it is one button.
class Counter : public Button {
public:
    static constexpr float Height = 58;
    std::string picture;
    bool plus;
    explicit Counter(std::string picture, bool plus = true);
    void Draw(const Brush& brush) override;
};

// A bar in a button's colours.
class ProgressBar : public Bar {
public:
    explicit ProgressBar(Look look = Look::Leaf);
    void SetLook(Look look) { fill = &Skin::Filling(look); }
    void Awake() override;
};

class VolumeSlider : public Slider {
public:
    VolumeSlider() : Slider(Skin::Style(Look::Well), Skin::Filling(Look::Sky), Skin::Style(Look::Round)) {}
};
class Switch : public Toggle {
public:
    static constexpr float Width = 108, Height = 52;
    Switch() : Toggle(Skin::Style(Look::Well), Skin::Filling(Look::Leaf), Skin::Style(Look::Round)) {}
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

// Something to look at, or to have: its name, its picture, a note, a tag at the side, and a button at the foot, if that
// says anything.
struct Goods {
    std::string name, picture, note, tag, button;
    Look look = Look::Card; // or CardGold, CardPass, CardOff, which also greys what lies on it
    Look buttonLook = Look::Sun, tagLook = Look::Sun;
};
class GoodsCard : public Pane {
public:
    explicit GoodsCard(Goods goods = {});
    void Set(Goods goods);
    Ref<PushButton> btn;
    void Awake() override;
    void Draw(const Brush& brush) override;

private:
    Goods goods;
    Caption name, note;
};

// A few of them side by side in the middle: what a chest held, what a level brings.
class GoodsRow : public Widget {
public:
    explicit GoodsRow(std::vector<Goods> goods) : goods(std::move(goods)) {}
    void Awake() override;

private:
    std::vector<Goods> goods;
};

// A line of a list: a picture, words with a note below, and on the right whatever can be done.
class ListRow : public Pane {
public:
    static constexpr float Height = 102;
    explicit ListRow(std::string picture = {}, std::string text = {}, std::string note = {});
    std::string picture;
    Caption text, note;
    // Takes room for a button, a switch, a slider from the right end.
    Rect CutRight(float width);
    void Draw(const Brush& brush) override;

private:
    float taken = 0;
};

// A list of any length in its hollow: only the rows in sight exist. Each is a widget of one kind, which is filled with
// one thing after the other.
//     list = &Container().Add<LongList<GoodsCard>>("_ScrollView", room, Vec2{230, 256},
//                                                  [this](GoodsCard& card, int i) {
//                                                      card.Set(goods[i]);
//                                                      card.btn->onClick = [this, i] { Buy(i); };
//                                                  });
//     list->SetCount(goods.size());
template <class Row> class LongList : public ScrollView {
public:
    using Fill = std::function<void(Row& row, int index)>;
    // As many columns as fit; a width of 0 makes one.
    LongList(Vec2 cell, Fill fill) : cell(cell), fill(std::move(fill)) {}
    void Awake() override {
        Put(Rect(GetObject().Local().position.XY(), size).Inside(8, 6));
        margin = 12;
        rows = Add<CustomWrapContent>("_Grid", Rect());
        const float room = size.x - 2 * Skin::Cards + 4;
        rows->across = cell.x > 0 ? std::max(1, int((room + rows->gap.x) / (cell.x + rows->gap.x))) : 1;
        rows->cell = {(room + rows->gap.x) / float(rows->across) - rows->gap.x, cell.y};
        rows->onCreateItem = [this]() -> Widget& { return rows->Add<Row>("item", rows->cell); };
        rows->onInitializeItem = [this](Widget& row, int index) { fill(static_cast<Row&>(row), index); };
    }
    // So many things, the same or others. It stays where the player has scrolled to; another page calls ResetPosition.
    void SetCount(std::size_t count) { rows->InitWrapContent(int(count)); }
    // The same ones, as they are now.
    void Refresh() { rows->RefreshAllItem(); }
    void Draw(const Brush& brush) override { brush.Box(Skin::Style(Look::Inset), Area().Inside(-8, -6)); }

private:
    Vec2 cell;
    Fill fill;
    Ref<CustomWrapContent> rows;
};
