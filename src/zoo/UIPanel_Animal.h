#pragma once
#include "ui/Parts.h"
#include "ui/PopupUIBase.h"
#include "zoo/ZooSystem.h"

// Travelling animals: one that has grown up sees the world, and a crate with young ones of a rarer family comes for it.
class UIPanel_Animal : public PopupUIBase {
public:
    using Definition = const MatchObjectDefinition*;
    enum class PosType : std::uint8_t { Left, Right };

    // Who may go: grown up, not of legend, and the player has one. UnKnow: of any rarity.
    static std::vector<Definition> WhoMayGo(ZooSystem::Rarility rarility);
    // The young of the families that may come for it, of those that the player has met.
    static std::vector<Definition> WhoMayCome(Definition gone);
    // In which an animal arrives.
    static Definition GetAnimalBox(Definition animal);
    // False, and nothing has changed, when there is none to go.
    static bool Exchange(Definition gone, Definition wanted, const Rewards::From& from = {});

    void InitPanel() override;
    void OnRefresh() override;

private:
    struct Side {
        Definition chosen = nullptr;
        std::vector<Definition> animals;
        Ref<TabRow> tabs;
        Ref<LongList<GoodsCard>> list;
        Ref<Thing> icon;
        Ref<Label> label;
    };
    Side& At(PosType side) { return sides[std::size_t(side)]; }
    void Build(PosType side, Rect room);
    void Choose(PosType side, Definition animal);
    void OnBtnFunClicked();
    std::array<Side, 2> sides;
    Ref<PushButton> btn_Fun;
    int tab = 0; // stays with another language
};
