/*
 * Builds three popups around castles: one for a castle at rest, one for what a castle grows by,
 * and one for how a building site becomes a castle. Open() hands the data to UIManager, and
 * InitPanel() fills the window by cutting pieces off a Rect, so the order of the cuts is the
 * layout. The two tips end in the same row of cards from AddChain(). The first popup stays live:
 * Update() closes it when the castle is gone or IsCollect() holds, and otherwise keeps the price
 * for skipping the rest up to date.
 */
#include "objects/UIPanel_Castle.h"
#include "board/DrawnObject.h"
#include "definitions/DiscoveryChain.h"
#include "definitions/MatchObjectDefinition.h"
#include "definitions/PieceDefinitions.h"
#include "foundation/Terms.h"
#include "foundation/TimeText.h"
#include "objects/BuildObject.h"
#include "objects/CastleObject.h"
#include "ui/UIManager.h"

namespace {
// The members of a chain side by side, one leading to the next, with a word about each. What the player never had can
// only be guessed. What all of it is for may stand out as the last.
void AddChain(Panel& container, const Rect& room, const DiscoveryChain::Members& members, bool isLastTheGoal,
              std::string (*about)(const MatchObjectDefinition& kind, bool isKnown)) {
    constexpr float around = 20;                                                      // of the list's own
    // Ten members in a room of 1020 would get 100 each, less the gap, and are raised to 130, so
    // the row scrolls. A few members stop at 170 instead of being stretched.
    const float card = (room.Width() - around) / float(members.size()) - Skin::Cards; // all at once, if they are few
    container
        .Add<LongList<GoodsCard>>(
            "grid_scrollView", room, Vec2{std::clamp(card, 130.f, 170.f), 0},
            [members, isLastTheGoal, about](GoodsCard& card, int i) {
                // The list may fill cards after AddChain() has returned, so the lambda holds its
                // own copy of the members; a reference could point to a temporary of the caller.
                const MatchObjectDefinition& kind = *members[std::size_t(i)];
                const bool isKnown = kind.IsDiscovered(), isGoal = isLastTheGoal && i + 1 == int(members.size());
                const Look look = isKnown ? Look::Card : Look::CardOff;
                // The goal keeps its own look and its "?" even when the player knows it. In a
                // chain of five with a goal that is the card with i == 4.
                card.Set({.name = about(kind, isKnown),
                          .picture = kind.PrefabName,
                          .look = isGoal ? Look::CardPass : look,
                          .dot = isKnown && !isGoal ? "" : "?"});
                // The arrow lies half a gap to the left of the card, between it and the one
                // before, so the first card hides it. GetOrAdd() keeps a card that is filled again
                // from getting a second arrow.
                card.GetOrAdd<Label>("icon_Arrow", card.Area().AtLeft(0).Moved(-Skin::Cards / 2, 0).Middle(30, 60), "›",
                                     Skin::Dark(Skin::Heading))
                    .Show(i > 0);
            },
            ScrollView::Along::Horizontal)
        .SetCount(members.size());
}
} // namespace

// ---- One that rests

void UIPanel_Castle::Open(CastleObject& castle) {
    UIManager::OpenUIPanel<UIPanel_Castle>({castle}, UILayer::Popup, ShowUIType::AddFirst, false);
}
// The castle itself, how large it has become, and how long it rests until it has something again.
void UIPanel_Castle::InitPanel() {
    // Without a castle btn_Func stays unset. Update() tests the castle before it calls
    // ShowPrice(), so the button isn't touched then.
    if (!data.castle) return;
    const CastleObject& castle = *data.castle;
    const MatchObjectDefinition& kind = *castle.Thing().OriginalDefinition();
    Rect room = AddWindow({1160, 700}, Look::Sun, kind.Name());

    const Rect portrait = room.CutLeft(400, Skin::Padding);
    Container().Add<Thing>("sprite_Castle", portrait.Inside(6), kind.PrefabName).hasGlow = true;

    // Both take their strips off the same room by reference. The gifts below get what is left, so
    // they have to come last.
    AddLevel(room);
    AddRest(room);
    // What it may bring then.
    if (const PiecesMakingDefinition* gifts = castle.GetPieceDefinition()) {
        const auto& kinds = gifts->PieceWeights.Elements();
        // Each kind gets 100 in width, three kinds 300 in the middle, until the room is full and
        // they share it. With no kinds there is still one column, so that nothing is divided by
        // zero.
        const std::vector<Rect> places = room.Middle(std::min(room.Width(), 100.f * float(kinds.size())), room.Height())
                                             .Columns(std::max(1, int(kinds.size())), Skin::Pair);
        for (std::size_t i = 0; i < kinds.size(); ++i) Container().Add<Thing>("icon_Gift", places[i], kinds[i].Element);
    }
    // The button is new here, and the number remembered from a former one must not keep
    // ShowPrice() from setting it.
    shown = -1; // also in another language
    ShowPrice();
}
// A star for each level, and how far it is to the next one.
void UIPanel_Castle::AddLevel(Rect& room) {
    constexpr float plain = 84, grown = 1.25f;
    const CastleObject& castle = *data.castle;
    // The strip is 84 * 1.25 = 105 high, so that the enlarged star fits into it.
    const std::vector<Rect> places = room.CutTop(plain * grown, Skin::Pair).Columns(CastleObject::MaxLevel);
    for (int i = 0; i < CastleObject::MaxLevel; ++i) {
        // At level 2 the stars 0 and 1 are full, star 2 is larger and filled as far as the castle
        // has come, and the rest are empty. When the level equals MaxLevel no star is the next one
        // and all are full.
        const bool isNext = i == castle.CurentLevel();
        const float side = isNext ? plain * grown : plain;
        const Rect place = places[std::size_t(i)].Middle(side, side);
        Container().Add<Sprite>("ratioStarsBG", place, "starBar_Empty");
        const float full = i < castle.CurentLevel() ? 1 : 0;
        Container().Add<Sprite>("ratioStars", place, "starBar_Mine2").share = isNext ? castle.StarFillAmount() : full;
    }

    Rect line = room.CutTop(60, Skin::Cards);
    Container().Add<PushButton>("pip", line.CutRight(60, Skin::Cards), Look::Sky, "?").onClick = [this] {
        // The castle may be gone by the time of the click, so it is tested again.
        if (data.castle) UIPanel_Tip_Castle::Open(*data.castle->Thing().OriginalDefinition());
    };
    // A castle that can't rise any more has a full bar with "MAX", and GetNextExp() isn't asked
    // for a level that doesn't exist.
    const bool isUp = castle.IsUpLevel();
    Container()
        .Add<ProgressBar>("slider_ratio", line.Middle(line.Width(), 48), Look::Leaf)
        .Set(isUp ? castle.StarFillAmount() : 1,
             isUp ? std::to_string(castle.GetExp()) + "/" + std::to_string(castle.GetNextExp()) : "MAX");
}
// Until when it has nothing, and what it costs not to wait.
void UIPanel_Castle::AddRest(Rect& room) {
    Rect foot = room.CutBottom(92, Skin::Cards);
    // The button starts with an empty price; ShowPrice() sets the real one at the end of
    // InitPanel().
    btn_Func = Container().Add<PriceButton>("btn_Func", foot.CutRight(220, Skin::Cards), PrefabItem(), Skin::Value);
    btn_Func->onClick = [this] {
        // If Skip() returns false the popup stays open.
        if (data.castle && data.castle->rest.Skip()) CloseBtnClickedEvent();
    };
    Container().Add<Label>("label_wake", foot, Say("window.castle.wake"),
                           Skin::Dark(Skin::Value, TextStyle::Align::Right));
    Rect time = room.CutTop(104, Skin::Tabs);
    Container().Add<Pane>("rest", time, Skin::Style(Look::Inset));
    time = time.Inside(Skin::Cards, Skin::Pair);
    Container().Add<Sprite>("clock", time.CutLeft(64, Skin::Cards).Middle(64, 64), "icon_Clock");
    Countdown::On(Container().Add<Label>("label_time", time, "", Skin::Dark(Skin::Speech, TextStyle::Align::Left)),
                  {.end = data.castle->rest.End(), .form = [](double seconds) {
                       return Say("window.castle.rests", TimeText::GetFormatCountDownTime_Two(seconds));
                   }});
}
void UIPanel_Castle::ShowPrice() {
    const PrefabItem price = data.castle->rest.SkipPrice();
    // Update() comes here again and again, so the button is set only when the number differs from
    // the last one. exchange() compares and remembers in one step.
    if (std::exchange(shown, price.num) != price.num) btn_Func->SetPrice(price);
}
void UIPanel_Castle::Update() {
    // This test has to come first, as ShowPrice() uses the castle without asking.
    if (!data.castle || data.castle->IsCollect()) return CloseBtnClickedEvent();
    ShowPrice();
}

// ---- What it eats

void UIPanel_Tip_Castle::Open(const MatchObjectDefinition& castle) {
    // The panel keeps a bare pointer, so the definition must outlive it.
    UIManager::OpenUIPanel<UIPanel_Tip_Castle>({&castle}, UILayer::PopupNear);
}
void UIPanel_Tip_Castle::InitPanel() {
    if (!data.def) return;
    Rect room = AddWindow({1320, 720}, Look::Sun, Say("window.castle.upgrade.title2"));
    Rect head = room.CutTop(210, Skin::Pair);
    const Rect family = head.CutLeft(360, Skin::Cards);
    Container().Add<Label>("label_desc", head, Say("window.castle.upgrade.message3", data.def->Name()),
                           Skin::Dark(Skin::Value, TextStyle::Align::Left));
    Container().Add<Label>("label_other", room.CutTop(50), Say("window.castle.upgrade.message2"),
                           Skin::Dark(Skin::Body, TextStyle::Align::Centre, Skin::Quiet));
    DiscoveryChain::Members members = DiscoveryChain::GetChainListByKeyChain(data.def->EnglishChainName());
    // The chain holds the castle too. It is taken out so that it doesn't stand among its own
    // family, neither in the picture nor in the row of cards.
    std::erase(members, data.def);
    // The whole family stands before it, the smallest in front.
    const int count = int(members.size());
    std::vector<MergedImage::MergedImageItem> pictures{{data.def->PrefabName, 0, {{0, 20}, {190, 190}}}};
    // With five members the sides run from 76 to 92 and x * 320 from -128 to 128. Half the side is
    // added to the height, so that small and large stand on one line. From 13 members on, the
    // castle is shown alone.
    for (int i = 0; i < count && count < 13; ++i) {
        const float side = 96 - 4 * float(count - i), x = (float(i) + 0.5f) / float(count) - 0.5f;
        pictures.push_back({members[std::size_t(i)]->PrefabName, count - i, {{x * 320, side / 2 - 110}, {side, side}}});
    }
    Container().Add<MergedImage>("mergedImage", family, std::move(pictures));
    // The experience is told for unknown kinds as well, so the second argument isn't used.
    AddChain(Container(), room, members, false,
             [](const MatchObjectDefinition& kind, bool) { return "+" + std::to_string(kind.MKExp); });
}

// ---- How it is built

void UIPanel_Tip_CreatCastle::Open(BuildObject& site) {
    UIManager::OpenUIPanel<UIPanel_Tip_CreatCastle>({site}, UILayer::PopupNear);
}
void UIPanel_Tip_CreatCastle::InitPanel() {
    const MatchObjectDefinition* source = data.site ? data.site->SourceDefinition() : nullptr;
    if (!source) return;
    // The definition of the site names in DelayFinishTo what it turns into, which is the castle.
    const auto* castle = MatchObjectDefinition::GetDefinition(data.site->Thing().OriginalDefinition()->DelayFinishTo);
    const auto* before = castle->ChainObj->GetPreNotNullBegin(source);
    // The & belongs to house alone, smaller is a copy. If nothing comes before the source in the
    // chain, the source stands in for it.
    const std::string &house = source->PrefabName, smaller = (before ? before : source)->PrefabName;
    const std::string count =
        std::to_string(data.site->GetCurrentSourceCout()) + "/" + std::to_string(BuildObject::SourceSlots);
    constexpr float chain = 220;
    // The first picture has three of the smaller kind around one house, the second four houses
    // with the count so far, the third the castle. The chain goes into the room that Tell() gives
    // back.
    const Rect below = Tell(castle->Name(),
                            {{.text = Say("window.castlebase.message1"),
                              .pictures = {{house, 0, {{0, 0.2f}, {0.62f, 0.62f}}},
                                           {smaller, 1, {{-0.36f, -0.14f}, {0.42f, 0.42f}}},
                                           {smaller, 1, {{0.36f, -0.14f}, {0.42f, 0.42f}}},
                                           {smaller, 2, {{0, -0.3f}, {0.42f, 0.42f}}}}},
                             {.text = Say("window.castlebase.message2"),
                              .count = count,
                              .pictures = {{house, 0, {{-0.26f, 0.27f}, {0.48f, 0.48f}}},
                                           {house, 0, {{0.26f, 0.27f}, {0.48f, 0.48f}}},
                                           {house, 1, {{-0.26f, -0.13f}, {0.48f, 0.48f}}},
                                           {house, 1, {{0.26f, -0.13f}, {0.48f, 0.48f}}}}},
                             {castle->PrefabName, Say("window.castlebase.message3")}},
                            chain);
    // All that leads to it, and how many of each the player has.
    AddChain(Container(), below, DiscoveryChain::GetChainListByKeyChain(castle->EnglishChainName()), true,
             [](const MatchObjectDefinition& kind, bool isKnown) {
                 // A known kind the player has none of reads "x0", an unknown one has no text.
                 // Things that aren't on living land don't count.
                 const auto& all = DrawnObject::GetDefObject(&kind);
                 return isKnown ? "x" + std::to_string(std::ranges::count_if(
                                            all, [](const Ref<DrawnObject>& one) { return one->OnLivingLand(); }))
                                : std::string();
             });
}
