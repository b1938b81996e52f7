#pragma once
#include "definitions/CurrencyID.h"
#include "engine/widgets/Views.h"

// Where a widget shows something of the game: a thing of the board, money, a person. That is a picture, or the thing
// itself: then it moves as it does in the world, and is clipped and faded with its panel.
class Component_UIDrawnObjectIcon : public Sprite {
public:
    // Of what fits, for icons that hang over their frame or leave room in it.
    float scale = 1;
    // It stands on the lower edge instead of in the middle.
    bool alignToBottom = false;
    // Later things of a chain are larger.
    bool IsAdjustScaleByChainSize = false;

    using Sprite::Sprite;
    // As sheets call it: "PR_A1", "coins". An empty name shows nothing.
    void Set(const std::string& name, bool isAlive = false);
    // Something that stands already, in place of what it showed. It goes with the icon.
    void AttachDrawnObject(Object& thing);
    // None while it shows a picture.
    Ref<Object> DrawnObj() const { return thing; }
    void Awake() override { Set(std::exchange(name, {})); }
    void Draw(const Brush& brush) override;
    void OnEnable() override;

protected:
    void DrawIn(const Brush& brush, const Rect& room);

private:
    bool isAlive = false;
    Ref<Object> thing, frame; // which carries the thing, and is fitted to the room
    Bounds fittedTo;
    float fittedScale = 0;
    Tint shownTint;
};

// The same over the board: in a glass case, below a balloon.
class Component_ObjectIcon : public Component {
public:
    Vec2 size{1, 1};
    void AttachDrawnObject(Object& thing, bool alignToBottom = false);

    // ---- Nothing uses it yet
    Ref<Object> Obj() const { return thing; }

private:
    Ref<Object> thing;
};

// A face in its frame: a picture with round corners, grey until it was earned.
class UIRoundSquare : public Sprite {
public:
    explicit UIRoundSquare(std::string name = {}) : Sprite(std::move(name), {.round = 0.4f}) {}
    void SetGrey(bool unlock) { tint.grey = unlock ? 0 : 1; }

    // ---- Nothing uses it yet
    bool IsSpriteNameEqual(std::string_view other) const { return name == other; }
};

// How large something counts when it is shown as an icon, whatever its pictures measure.
class SpriteRange : public Component {
public:
    Bounds range;
    explicit SpriteRange(Bounds range) : range(range) {}
};

namespace UIHelper {
// The picture behind a reward's name: money and experience have icons of their own, clothes are shown by who wears
// them.
std::string GetPrefabNameByString(const std::string& name);
// The picture of an amount of money, larger for more of it; and the one for some of it, whatever the amount. Empty for
// what isn't money.
std::string GetCurrencyIDPrefabNameByCount(CurrencyID id, int amount);
std::string GetCurrencyQuickIconPrefabName(CurrencyID id);

// ---- Nothing uses it yet

// The picture for some of it, by a reward's name. A thing has its own picture.
std::string GetCurrencyNameOrPrefabName(const std::string& name);
} // namespace UIHelper

namespace Globals {
// Another picture for a widget. False for a name that has none: the widget keeps what it shows.
bool ApplySprite(Sprite& widget, const std::string& name);
// In the world: all that is seen of an object and those below it.
std::optional<Bounds> SeenBounds(const Object& root);
// Scales and moves an object so that all that stands below it fits the room in its parent. False: nothing can be seen.
bool FitInto(Object& frame, const Rect& room, float scale = 1, bool alignToBottom = false);
// Things of a chain grow from step to step.
float ScaleByChainSize(const std::string& name);
} // namespace Globals
