#include "ui/Icons.h"
#include "definitions/Currencies.h"
#include "engine/Studio.h"

std::string UIHelper::GetPrefabNameByString(const std::string& name) {
    if (name == "Experience" || name == "experience") return "icon_Experience";
    const std::string_view money = GetPrefabNameByCurrencyID(GetCurrencyIDByString(name));
    return money.empty() ? name : std::string(money);
}

void Component_UIDrawnObjectIcon::Set(const std::string& thing) {
    name = UIHelper::GetPrefabNameByString(thing);
}
void Component_UIDrawnObjectIcon::Draw(const Brush& brush) {
    if (!name.empty()) brush.Picture(name, {}, std::min(size.x, size.y) * scale, tint, flipped);
}

bool Globals::ApplySprite(Sprite& widget, const std::string& name) {
    if (!Studio::Current()->Pictures().All().contains(name)) return false;
    widget.name = name;
    return true;
}

bool Globals::CreateIconNotCollider(const std::string& name, Component_UIDrawnObjectIcon& holder, float rate) {
    if (name.empty()) return false;
    holder.Set(name);
    holder.scale = rate;
    return true;
}
