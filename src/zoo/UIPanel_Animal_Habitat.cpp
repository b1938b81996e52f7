/*
 * Builds the window about one animal's family: the grown one in large, its home, a reward, and the
 * whole chain in order below. InitPanel reads the chain once and takes its last member as the
 * grown one. It cuts the window from the bottom up, then splits the rest into the big card and two
 * smaller ones. AddFamily lays the chain out in a list of rows, where undiscovered members are
 * shown as a question mark.
 */
#include "zoo/UIPanel_Animal_Habitat.h"
#include "definitions/DiscoveryChain.h"
#include "definitions/MatchObjectDefinition.h"
#include "foundation/Terms.h"
#include "ui/UIManager.h"
#include "zoo/NewAnimals.h"
#include "zoo/UIPanel_ZooHabitat.h"

namespace {

// Some words over a picture in a card of its own.
Thing& AddShown(Panel& container, const char* label, const char* icon, Rect room, std::string text,
                const std::string& picture, Look look = Look::Card) {
    // The words get the top 52 of the card and the picture the rest. The picture is given back so
    // that the caller can still tint it.
    container.Add<Box>("card", room, Skin::Style(look));
    room = room.Inside(Skin::Cards, 14);
    container.Add<Label>(label, room.CutTop(52), std::move(text), Skin::Dark(Skin::Value));
    Thing& shown = container.Add<Thing>(icon, room.Inside(0, Skin::Pair), picture);
    shown.hasGlow = true;
    return shown;
}
} // namespace

Ref<UIPanel_Animal_Habitat> UIPanel_Animal_Habitat::Open(const MatchObjectDefinition& animal) {
    // The panel keeps only a pointer, so the definition has to outlive it.
    return UIManager::OpenUIPanel<UIPanel_Animal_Habitat>({&animal}, UILayer::PopupNear);
}
const MatchObjectDefinition* UIPanel_Animal_Habitat::WhoLivesIn(const std::string& home) {
    // Swaps the prefix and adds the first level: "HB_A" gives "CR_A1". Any name without that
    // prefix gives null.
    return home.starts_with("HB_") ? MatchObjectDefinition::GetDefinition("CR_" + home.substr(3) + "1") : nullptr;
}

void UIPanel_Animal_Habitat::InitPanel() {
    // Without an animal the window stays empty, as all below is derived from it.
    if (!data.HabitatMatchDef) return;
    const MatchObjectDefinition& animal = *data.HabitatMatchDef;
    const auto members = DiscoveryChain::GetChainListByKeyChain(animal.EnglishChainName());
    // The chain runs from young to grown, so the last is the grown one. An animal with an empty
    // chain is shown itself.
    const MatchObjectDefinition& grown = members.empty() ? animal : *members.back();
    const std::string family = grown.ChainName();
    Rect room = AddWindow({1440, 940}, Look::Leaf, Say("window.zoo.habitat.title", family));

    Container().Add<Label>("Label_Bottom", room.CutBottom(84, Skin::Pair), Say("window.zoo.habitat.messgae4", family),
                           Skin::Dark(Skin::Body, TextStyle::Align::Centre, Skin::Quiet));
    Rect below = room.CutBottom(250, Skin::Cards);
    Container().Add<Label>("Label_AnimalUp", below.CutTop(48), Say("window.zoo.habitat.messgae1", family),
                           Skin::Dark(Skin::Value));
    AddFamily(below, members);

    // The big card takes 40% of the width that is left, and the other two share the rest.
    Rect middle = room.CutLeft(room.Width() * 0.4f, Skin::Cards);
    const std::vector<Rect> others = room.Columns(2, Skin::Cards);
    Thing& main = AddShown(Container(), "Label_AnimalName", "AnimalMainIcon", middle, grown.Name(), grown.PrefabName,
                           Look::CardGold);
    // A grown one not met yet is shown only as an outline, though its name is given.
    if (!grown.IsDiscovered()) main.tint = {.look = Tint::Look::Outline};
    Container().Add<Sprite>("RarityIcon", {{middle.Right() - 62, middle.Bottom() + 70}, {100, 100}},
                            RarityBadge(animal));
    AddShown(Container(), "Label_HabitatUp", "HabitatIcon", others[0], Say("window.zoo.habitat.messgae2"),
             UIPanel_ZooHabitat::HomeOf(animal) + "_icon");
    AddShown(Container(), "Label_RewardUp", "RewardIcon", others[1], Say("window.zoo.habitat.messgae3"), "BOX_Feed");
}

// One leads to the next. Whom the player never had can only be guessed.
void UIPanel_Animal_Habitat::AddFamily(const Rect& room, const std::vector<const MatchObjectDefinition*>& members) {
    // How many stand in one row at most; the arrows below rely on the same number.
    constexpr int line = 6;
    class UI_Animal_Habitat_Item : public Widget {
    public:
        void Set(const MatchObjectDefinition& kind, bool showArrow) {
            constexpr float arrow = 44;
            Rect place = Area().Inside(0, 6);
            // An item can be filled again for another member, so its widgets are reused, and the
            // arrow is set each time, shown or not.
            GetOrAdd<Label>("widget_Arrow", place.CutLeft(arrow), "›", Skin::Dark(Skin::Prize)).Show(showArrow);
            GetOrAdd<GoodsCard>("widget_ItemContent", place)
                .Set({.picture = kind.PrefabName,
                      .look = kind.IsDiscovered() ? Look::Card : Look::CardOff,
                      .dot = kind.IsDiscovered() ? "" : "?"});
        }
    };
    constexpr float around = 56; // of the list's own
    // Up to four members get cells as wide as four would need, five get narrower ones. From six on
    // the width stays, and a seventh begins a second row.
    const float count = std::clamp(float(members.size()), 4.f, float(line));
    // So many cells and one gap fewer fill the width: adding one gap first lets each cell be
    // counted with its own.
    const float width = (room.Width() - around + Skin::Cards) / count - Skin::Cards;
    // Rounded down, as a row even slightly too wide would have no room for its last cell.
    const Vec2 cell{std::floor(width), 170};
    auto& list = Container().Add<LongList<UI_Animal_Habitat_Item>>(
        "itemContaier", room, cell,
        [members](UI_Animal_Habitat_Item& item, int i) { item.Set(*members[std::size_t(i)], i % line != 0); });
    list.fewCell = cell;
    list.SetCount(members.size());
}
