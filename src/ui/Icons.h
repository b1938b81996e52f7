#pragma once
#include "engine/widgets/Views.h"

// Where a widget shows something of the game: a thing of the board, money, a person.
class Component_UIDrawnObjectIcon : public Sprite {
public:
    // Of what fits, for icons that hang over their frame or leave room in it.
    float scale = 1;

    // As sheets call it: "PR_A1", "coins". An empty name shows nothing.
    void Set(const std::string& name);
    void Draw(const Brush& brush) override;
};

namespace UIHelper {
// The picture behind a reward's name: money and experience have icons of their own.
std::string GetPrefabNameByString(const std::string& name);
} // namespace UIHelper

namespace Globals {
// Another picture for a widget. False for a name that has none: the widget keeps what it shows.
bool ApplySprite(Sprite& widget, const std::string& name);
// Shows a thing in a holder. False for an empty name, which leaves the holder as it was.
bool CreateIconNotCollider(const std::string& name, Component_UIDrawnObjectIcon& holder, float rate = 1);
} // namespace Globals
