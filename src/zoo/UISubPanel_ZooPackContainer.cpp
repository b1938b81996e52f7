/*
 * Runs the drawer of resting animals and the way of an animal into the pack, whether the drawer is
 * open or not. Install hooks the static methods into the object mover, which asks them whether the
 * finger is over the pack and tells them of a drop. TakeIn then stores the animal through
 * ZooSystem, and the open drawer redraws from there: Refresh rebuilds its lists from the pack,
 * using the chosen chain, the rarility and whether something is being held. The shared pointer
 * named open decides whether pictures go to the strip or to the button on the main screen.
 */
#include "zoo/UISubPanel_ZooPackContainer.h"
#include "board/Board.h"
#include "board/DrawnObject.h"
#include "board/InputManager.h"
#include "board/MasterObjectMover.h"
#include "bubbles/Component_WorldPopup.h"
#include "definitions/CategoryID.h"
#include "definitions/DiscoveryChain.h"
#include "definitions/EconTypes.h"
#include "definitions/MatchObjectDefinition.h"
#include "engine/Input.h"
#include "engine/Screen.h"
#include "foundation/DevTools.h"
#include "foundation/Game.h"
#include "foundation/Geometry.h"
#include "foundation/Terms.h"
#include "hud/UIPanel_PellimarMainPanel.h"
#include "motion/EffectManager.h"
#include "motion/FlyTargets.h"
#include "objects/LootBundle.h"
#include "persistence/Commit.h"
#include "ui/GuideGate.h"
#include "ui/Messages.h"
#include "ui/Toast.h"
#include "zoo/ZooPackSlots.h"

namespace {
using Kind = MatchObjectDefinition;
// The one drawer there is, or null. Awake sets it, and HidePackUI or OnDestroy empties it.
PerRun<Ref<UISubPanel_ZooPackContainer>> open;

constexpr float StripHeight = 262, ColumnWidth = 236, HeadHeight = 112, BedWidth = 148, FamilyHeight = 106;
constexpr const char* Strip = "dragPackItemWidget";

// Place and finger are measured from the centre, so half the size, scaled as the widget is in the
// world, is the limit on either side. The edge itself is outside, and a turned widget is treated
// as upright.
bool Contains(const Widget& widget, UIPoint finger) {
    const Place& place = widget.GetObject().World();
    const Vec2 off = finger - UIPoint(place.position.XY());
    return std::abs(off.x) < widget.size.x / 2 * place.scale.x && std::abs(off.y) < widget.size.y / 2 * place.scale.y;
}

// What is in the hand, where a widget would hide it. An animal that is let go there shrinks on its way in.
class DragIcon : public Thing {
public:
    bool Ghost() const override { return true; }
    void Update() override {
        // From here on the tween in GoInto moves the icon and destroys it. Without this return the
        // icon would vanish in the next frame, as nothing is held any more.
        if (isGoingIn) return;
        const Ref<DrawnObject> held = MasterObjectMover::Instance().ActiveObject();
        // The icon ends itself as soon as the hand is empty or has left the pack, so nobody else
        // has to take it away. IsSeenOverPack makes a new one when it is needed again.
        if (!held || !MasterObjectMover::IsDraggingOverBasket()) return Scene::Instance().Destroy(GetObject());
        if (name != held->GetPrefabName()) Set(held->GetPrefabName());
        const Ref<Picture> look = held->GetPicture(); // it lies over the thing itself
        const WorldPoint at = look ? WorldPoint(look->WorldBounds().centre) : held->Position2D();
        GetObject().SetWorldPosition(Vec3(View::ToUI(at)));
    }
    void GoInto(const std::string& place) {
        // UI positions span 2 over the height of the screen, so unit turns a length of the layout
        // into one of the world.
        constexpr float unit = 2 / Screen::UIHeight, most = 100 * unit;
        isGoingIn = true;
        const Vec2 from = GetObject().World().position.XY();
        const Ref<Widget> goal = FlyTargets::Find(place);
        // Without a goal the way is zero: the icon rises a little, comes back and shrinks where it
        // was let go.
        Vec2 way = goal ? goal->GetObject().World().position.XY() - from : Vec2();
        // The open strip is already under the finger, so the icon goes at most 100 layout units
        // towards its middle: a way of 300 is cut to a third. Towards the button it goes all the
        // way.
        if (*open && way.Length() > most) way = way * (most / way.Length());
        // This is the control point of the curve, halfway along and 100 units higher, which makes
        // the path an arc.
        const Vec2 over = from + way * 0.5f + Vec2{0, most};
        Tweens::New(*this)
            .Unscaled()
            .Append(GetObject(), InSeconds,
                    [=](Object& icon, float t) {
                        icon.SetWorldPosition(EMath::Bezier_2(Vec3(from), Vec3(over), Vec3(from + way), t));
                    })
            .Join(GetObject(), InSeconds, ScaleTo({}), Linear)
            .OnEnd([this, hold = FlyTargets::Hold(place)] {
                *hold = false;
                // The target is released before the icon goes. A ZooButton doesn't count up while
                // its name is held, so its number rises when the animal arrives and not before.
                Scene::Instance().Destroy(GetObject());
            });
    }
    static constexpr float InSeconds = 0.5f;

private:
    bool isGoingIn = false;
};
PerRun<Ref<DragIcon>> dragIcon;
} // namespace

// ---- Open and closed

bool UISubPanel_ZooPackContainer::IsUIZooPackShow() {
    return bool(*open);
}
void UISubPanel_ZooPackContainer::ShowPackUI() {
    // A second drawer would take over the pointer and leave the first one without a way to be
    // hidden, so an open one stays as it is.
    if (*open || !Game::InAnZooArea()) return;
    Component_WorldPopup::RemovePopWorldUI();
    Widget::Make<UISubPanel_ZooPackContainer>(UIManager::GetUIParent(UILayer::Background),
                                              "UISubPanel_ZooPackContainer", {});
}
void UISubPanel_ZooPackContainer::HidePackUI() {
    // The pointer is emptied before the object is destroyed, so whatever asks during the
    // destruction already finds the drawer closed.
    if (const Ref<UISubPanel_ZooPackContainer> drawer = std::exchange(*open, nullptr))
        Scene::Instance().Destroy(drawer->GetObject());
}
void UISubPanel_ZooPackContainer::Awake() {
    *open = this;
    if (const auto main = UIPanel_PellimarMainPanel::Current()) main->Show(false);
    // The pointer must be set by now, because the loot bundles that DimOthers updates ask through
    // AreBubblesSeen whether the drawer is open. OnDestroy keeps the same order and empties it
    // first.
    DimOthers(true);
    // DimOthers reaches only what is on the board at this moment; things that spawn later are
    // dimmed one by one.
    DrawnObject::OnObjectSpawn->Connect(*this, [this](DrawnObject& thing) { Dim(thing); });
    Lay();
    ZooSystem::OnPackChanged->Connect(*this, [this] {
        // While the tip is active, a change of the pack is not drawn. Refresh would hide the tip
        // at once, and the Choose at the end of Await catches up anyway.
        if (!dragPackItem_FinishTip->GetObject().Active()) Refresh();
    });
    ScriptLocalization::OnLanguageChanged->Connect(*this, [this] { Lay(); });
}
void UISubPanel_ZooPackContainer::OnDestroy() {
    if (*open == this) *open = nullptr;
    DimOthers(false);
    if (const auto main = UIPanel_PellimarMainPanel::Current()) main->Show(true);
    MainScreen::Refresh();
}
void UISubPanel_ZooPackContainer::Update() {
    // A lesson needs the main screen.
    if (!Game::InAnZooArea() || Game::State() != GameStateID::InLevel || GuideGate::IsTutoring()) return HidePackUI();
    // The layout is made for one width, so another width builds it anew. The hand is looked at
    // again in the next frame.
    if (width != Screen::UIWidth()) return Lay();
    LookAtHand();
    // A panel lying over the drawer gets the key first. Taking the release out of the input keeps
    // the same press from being answered twice.
    if (!UIManager::HasUI() && Input::Instance().Released(Input::Key::Back)) {
        Input::Instance().TakeReleased(Input::Key::Back);
        HidePackUI();
    }
}
void UISubPanel_ZooPackContainer::LookAtHand() {
    const Ref<DrawnObject> held = MasterObjectMover::Instance().ActiveObject();
    // A thing from the land has a cell, while an animal drawn out of the drawer has none yet. Only
    // the first kind makes the drawer offer room.
    const bool invites = MasterObjectMover::IsDraggingObject() && held->GetMetaCell();
    if (std::exchange(isInviting, invites) != invites) Refresh();
}
// What can't rest steps back, and nothing that lies in things is offered.
void UISubPanel_ZooPackContainer::DimOthers(bool on) {
    // Their bubbles depend on whether the drawer is open, so they are brought up to date on
    // opening and on closing.
    if (Board::Current())
        for (const Ref<LootBundle>& loot : DrawnObject::GetAllParts<LootBundle>()) loot->UpdateObject();
    // What was dimmed before is cleared first, also when dimming again, so that nothing stays in
    // the list twice. Things that have left the board meanwhile are null here.
    for (const Ref<DrawnObject>& thing : dimmed)
        if (thing) thing->FillClear();
    dimmed.clear();
    if (!on) return;
    for (const Ref<DrawnObject>& thing : DrawnObject::GetAllDrawnObjects()) Dim(*thing);
}
void UISubPanel_ZooPackContainer::Dim(DrawnObject& thing) {
    if (!thing.OnLivingLand() || (thing.Definition() && thing.Definition()->HasCategory(CategoryID::zoopack))) return;
    thing.FillAlpha(0.5f);
    dimmed.emplace_back(thing);
}

// ---- Its parts

void UISubPanel_ZooPackContainer::SlideIn(Widget& widget, Vec2 from) const {
    // The widget must already lie at its final place, since that is read as the goal before it is
    // moved off by from.
    const Vec3 rest = widget.GetObject().Local().position;
    widget.GetObject().SetPosition(rest + Vec3(from));
    Tweens::New(widget).Unscaled().Append(widget.GetObject(), 0.3f, MoveTo(rest));
}
void UISubPanel_ZooPackContainer::Lay() {
    // Width is 0 only until the first layout. A new width or language builds everything again, but
    // without the sliding in.
    const bool isNew = width == 0;
    width = Screen::UIWidth();
    // The children are copied into a vector because destroying them changes the list. They go at
    // once, so that old and new parts with the same names don't exist side by side.
    for (Object* child : std::vector(GetObject().Children())) Scene::Instance().DestroyNow(*child);
    btn_packs.clear();
    Put(Rect(width, Screen::UIHeight));
    Rect room = Area().Inside(Skin::Edge, 18);
    // The order of the cuts makes the layout: the strip takes the whole width at the foot, the
    // head the whole width at the top, and the families get the column between them.
    AddAnimals(room.CutBottom(StripHeight, Skin::Tabs));
    const Rect top = room.CutTop(HeadHeight);
    AddFamilies(room.CutLeft(ColumnWidth));
    const std::vector<Ref<Widget>> head = AddHead(top); // in front
    Refresh();
    if (!isNew) return;
    SlideIn(*dragPackItemWidget, {0, -StripHeight - 40});
    SlideIn(*packsBg, {-ColumnWidth - 60, 0});
    for (const Ref<Widget>& widget : head) SlideIn(*widget, {0, HeadHeight + 40});
}
void UISubPanel_ZooPackContainer::AddAnimals(const Rect& strip) {
    dragPackItemWidget = Add<Pane>(Strip, strip, Skin::Style(Look::Window));
    // Under this name the strip is found by the finger test, by GoInto and by ShowStored while the
    // drawer is open.
    FlyTargets::Set(Strip, *dragPackItemWidget);
    Rect inside = dragPackItemWidget->Area().Inside(24, 14);
    inside.CutBottom(8);
    Rect line = inside.CutTop(44, 4);
    dragPackItem_Title =
        dragPackItemWidget->Add<Label>("dragPackItem_Title", line, "", Skin::Dark(Skin::Value, TextStyle::Align::Left));
    line.CutLeft(line.Width() * 0.42f, 20); // so long is no family's name
    dragPackItem_Bottom = dragPackItemWidget->Add<Label>("dragPackItem_Bottom", line, Say("zoo.pack.hint"),
                                                         Skin::Dark(Skin::Note, TextStyle::Align::Right, Skin::Quiet));
    scrollView_PackItem = dragPackItemWidget->Add<LongList<UI_ZooPackItem>>(
        "scrollView_PackItem", inside, Vec2{BedWidth, 0},
        [this](UI_ZooPackItem& item, int i) {
            // Places beyond the last animal get null.
            item.RefreshInfo(i < int(chosen.size()) ? chosen[std::size_t(i)] : nullptr);
        },
        ScrollView::Along::Horizontal);
    // It covers the same room as the list of animals, which is why Await empties that list before
    // showing it.
    dragPackItem_FinishTip =
        dragPackItemWidget->Add<Label>("dragPackItem_FinishTip", inside,
                                       "<sprite name=icon_Tick>" + Say("screen.zoo.inside"), Skin::Dark(Skin::Prize));
}
void UISubPanel_ZooPackContainer::AddFamilies(const Rect& column) {
    packsBg = Add<Pane>("packsBg", column, Skin::Style(Look::Window));
    Rect inside = packsBg->Area().Inside(16, 14);
    inside.CutBottom(8);
    const std::vector<Rect> lines = inside.CutTop(2 * 96 + Skin::Pair, Skin::Tabs).Rows(2, Skin::Pair);
    for (int i = 0; i < 4; ++i) {
        // Four buttons in two rows of two: i = 2 lies in row 1, column 0, and i = 3 in row 1,
        // column 1.
        const Rect place = lines[std::size_t(i / 2)].Columns(2, Skin::Pair)[std::size_t(i % 2)];
        const std::string icon = i == 0 ? "icon_Zoo" : ZooSystem::GetRarilityIcon(ZooSystem::Rarility(i));
        btn_packs.push_back(packsBg->Add<PushButton>("btn_pack" + std::to_string(i), place, Look::Card,
                                                     "<sprite name=" + icon + ">", 46.f));
        btn_packs.back()->onClick = [this, i] {
            rarility = i;
            // The chain is forgotten so that Refresh picks the first family of this rarility. If
            // it were kept, a family of another rarility would set the filter back to 0.
            chain.clear();
            Refresh();
            scrollView_Pack->ResetPosition();
        };
    }
    scrollView_Pack = packsBg->Add<LongList<UI_ZooPack>>("scrollView_Pack", inside, Vec2{0, FamilyHeight},
                                                         [this](UI_ZooPack& card, int i) {
                                                             if (i < int(shown.size()))
                                                                 Fill(card, shown[std::size_t(i)]);
                                                             else
                                                                 card.ShowFree();
                                                         });
}
std::vector<Ref<Widget>> UISubPanel_ZooPackContainer::AddHead(Rect head) {
    // The cuts go from the right: first the close button, then the counter beside it. Lay slides
    // in what is returned here.
    Ribbon& title = Add<Ribbon>("lbl_Title", head.Middle(460, Ribbon::Height), Look::Leaf, Say("zoo.pack.title"));
    CloseButton& close = Add<CloseButton>("btn_Close", head.CutRight(CloseButton::Side, 30).Middle(80, 80));
    close.onClick = HidePackUI;
    lbl_PackCount = Add<Counter>("btn_AddPackCount", head.CutRight(200).Middle(200, Counter::Height), "icon_Zoo");
    lbl_PackCount->onClick = [this] { OnBtnAddPackCountClicked(); };
    return {title, close, lbl_PackCount};
}

// ---- What it shows

std::vector<UISubPanel_ZooPackContainer::Family> UISubPanel_ZooPackContainer::Families() {
    std::vector<Family> all;
    for (const Kind* kind : ZooSystem::GetAllAnimalInPack()) {
        auto family = std::ranges::find(all, kind->ChainLocID(), &Family::chain);
        if (family == all.end()) family = all.insert(all.end(), {kind->ChainLocID(), {}});
        // A kind is entered as often as it rests, so two of one and one of its elder make three
        // entries. The calls of front() below rely on each listed kind having a count of at least
        // one.
        family->animals.insert(family->animals.end(), std::size_t(ZooSystem::GetAnimalCount(*kind)), kind);
    }
    for (Family& family : all) std::ranges::stable_sort(family.animals, {}, &Kind::ChainPosition);
    // Families are ordered by rarility, and by chain within the same one, so their order doesn't
    // depend on who came in first.
    std::ranges::sort(all, {}, [](const Family& family) {
        return std::pair(ZooSystem::GetRarilityByAnimal(*family.animals.front()), family.chain);
    });
    return all;
}
bool UISubPanel_ZooPackContainer::ShowsRoom() const {
    return isInviting && !ZooSystem::IsPackFull();
}
void UISubPanel_ZooPackContainer::Refresh() {
    // A running tip is stopped together with its pending Choose, which could otherwise change the
    // chosen family later on. Hiding the tip also lets OnPackChanged refresh again.
    Tweens::Instance().KillOf(dragPackItem_FinishTip->GetObject());
    dragPackItem_FinishTip->Show(false);
    const std::vector<Family> all = Families();
    const auto rare = [](const Family& family) { return int(ZooSystem::GetRarilityByAnimal(*family.animals.front())); };
    // Another family than those on the left was chosen: then all are there.
    const auto found = std::ranges::find(all, chain, &Family::chain);
    // With the filter at 3 and a chosen family of rarility 1, the filter goes back to 0, as the
    // family would not be in the list otherwise.
    if (found != all.end() && rarility != 0 && rare(*found) != rarility) rarility = 0;
    shown = all;
    std::erase_if(shown, [&](const Family& family) { return rarility != 0 && rare(family) != rarility; });
    // The family may be gone because its last animal has left. Then the first one shown follows,
    // or an empty chain if there is none.
    if (found == all.end()) chain = shown.empty() ? "" : shown.front().chain;
    const auto now = std::ranges::find(shown, chain, &Family::chain);
    // While room is shown the animals are left out, though chain keeps its value, so the same
    // family is back once the hand is empty.
    chosen = now == shown.end() || ShowsRoom() ? std::vector<const Kind*>() : now->animals;

    for (int i = 0; i < int(btn_packs.size()); ++i)
        btn_packs[std::size_t(i)]->SetLook(i == rarility ? Look::Sun : Look::Card);
    // Free beds fill both lists, so that it is seen where animals may lie.
    const auto beds = [](float room, float length) { return std::size_t((room - 4) / (length + Skin::Cards)); };
    // The lists have at least as many places as fit into view. Where three beds fit, two animals
    // still give 3 places, and five give 5.
    scrollView_Pack->SetCount(std::max(beds(scrollView_Pack->size.y, FamilyHeight), shown.size()));
    scrollView_PackItem->SetCount(std::max(beds(scrollView_PackItem->size.x, BedWidth), chosen.size()));
    dragPackItem_Title->SetText(isInviting       ? Say(ZooSystem::IsPackFull() ? "zoo.pack.full" : "screen.zoo.bring")
                                : all.empty()    ? Say("zoo.pack.empty")
                                : chosen.empty() ? "" // nobody of that kind
                                                 : chosen.front()->ChainName() + " x" + std::to_string(chosen.size()));
    dragPackItem_Bottom->Show(!isInviting && !chosen.empty());
    lbl_PackCount->SetText(std::to_string(ZooSystem::PackItemCount()) + "/" +
                           std::to_string(ZooSystem::PackCapacity()));
}
void UISubPanel_ZooPackContainer::Fill(UI_ZooPack& card, const Family& family) {
    // The card shows the last of the whole chain, even if that one doesn't rest here. If none is
    // found it is the eldest in the pack, which lies at the back of the sorted list.
    const Kind* eldest = DiscoveryChain::GetLastPosition(family.chain);
    card.RefreshInfo(eldest ? *eldest : *family.animals.back(), int(family.animals.size()),
                     !ShowsRoom() && family.chain == chain);
    // The chain is copied into the handler, because family belongs to a list that the next Refresh
    // replaces.
    card.onClick = [this, chosen = family.chain] { Choose(chosen); };
}
void UISubPanel_ZooPackContainer::Choose(const std::string& to) {
    // The text may belong to the card's handler or to the tween of Await, both of which Refresh
    // can replace or stop. So it is copied first and not read afterwards.
    chain = to;
    Refresh();
    const auto family = std::ranges::find(shown, chain, &Family::chain);
    // The index is looked up after Refresh, since the filter, and with it the order in the list,
    // may have changed.
    if (family != shown.end()) scrollView_Pack->Reveal(int(family - shown.begin()));
    scrollView_PackItem->ResetPosition();
}

// Somebody of that family is on his way in.
void UISubPanel_ZooPackContainer::Await(const std::string& family) {
    constexpr float grow = 0.4f, seen = 0.6f;
    chain = family;
    // Set by hand so that LookAtHand sees no change once the hand is empty. Its Refresh would end
    // the tip too early.
    isInviting = false;
    chosen.clear();
    scrollView_PackItem->SetCount(0);
    dragPackItem_Title->SetText("");
    dragPackItem_Bottom->Show(false);
    Object& mark = dragPackItem_FinishTip->GetObject();
    dragPackItem_FinishTip->Show(true);
    // The tip is active at once, which holds back OnPackChanged, but has no size until the icon
    // has arrived. Choose follows after 0.5 + 0.4 + 0.6 = 1.5 seconds.
    mark.SetScale(0);
    Tweens::New(mark)
        .Unscaled()
        .Wait(DragIcon::InSeconds)
        .Append(mark, grow, ScaleTo({1, 1}), OutBack)
        .Wait(seen)
        .OnEnd([this, family] { Choose(family); });
}

void UISubPanel_ZooPackContainer::OnBtnAddPackCountClicked() {
    // The price is read once and kept by the action, so what the button says is also what is
    // charged.
    const PrefabItem price("Crystals", ZooSystem::GetZooPackPrice());
    UIPanel_EasyPopup::Open(
        {.title = Say("OtherSystem/GoldPass/BuyTips_Title"),
         .content = Say("windows.zoo.warehouse.pay", ZooSystem::SlotsForSale),
         .funcAction =
             [price] {
                 // If the charge fails, no slots are added and nothing is saved.
                 if (!price.Charge(EnumEconSpendType::ZOO_GRID)) return;
                 ZooSystem::AddZooPackCapacity(ZooSystem::SlotsForSale);
                 Commit();
             },
         .btnText = Say("common.button.buy", "<sprite name=icon_Crystals>" + std::to_string(price.num))});
}

// ---- Animals on their way in

namespace {
bool IsFingerOverPack() {
    const PixelPoint finger = InputManager::MouseFingerPosition();
    // The same question serves the open and the closed drawer; only the widget that is looked up
    // differs. If it isn't there, nothing is over it.
    const Ref<Widget> place = FlyTargets::Find(*open ? Strip : UISubPanel_ZooPackContainer::ButtonName);
    if (!place || !Contains(*place, Screen::ToUI(finger))) return false;
    const auto* button = dynamic_cast<const TouchArea*>(place.Get());
    return !button || button->Feels(finger); // above and below its number lies the land
}
// It stays on the land, and the player hears why.
void TellWhenFull(DrawnObject& animal) {
    if (Game::InAnZooArea() && animal.InTappableState() && animal.Definition()->HasCategory(CategoryID::zoopack) &&
        ZooSystem::IsPackFull() && IsFingerOverPack())
        Toast::ShowScreenFlyTip(Say("zoo.pack.full"));
}
} // namespace

// This decides about the drop, so it asks both the pack and the finger. IsSeenOverPack is wider
// and asks only where the finger is.
bool UISubPanel_ZooPackContainer::IsOverPack(const DrawnObject& animal) {
    if (!Game::InAnZooArea() || !animal.Definition() || !ZooSystem::CanMoveAnimalToPack(*animal.Definition()))
        return false;
    return IsFingerOverPack();
}
bool UISubPanel_ZooPackContainer::IsSeenOverPack(const DrawnObject&) {
    if (!Game::InAnZooArea() || !IsFingerOverPack()) return false;
    // The answer has an effect: the first time the finger is over the pack, the icon is made. Its
    // own Update then follows the thing and ends it.
    if (!*dragIcon) *dragIcon = Widget::Make<DragIcon>(UIManager::GetUIParent(UILayer::Tip), "dragIcon", {150, 150});
    return true;
}
void UISubPanel_ZooPackContainer::ChooseFamilyOf(const std::string& name) {
    const Kind* kind = MatchObjectDefinition::GetDefinition(name);
    if (*open && kind) (*open)->Choose(kind->ChainLocID());
}
void UISubPanel_ZooPackContainer::ShowStored(const std::string& name, WorldPoint from) {
    ChooseFamilyOf(name);
    EffectManager::Fly(
        {.icon = name, .to = *open ? Strip : ButtonName, .from = from, .way = EffectManager::Way::Straight});
}

// It is kept from this moment on; the rest is to be seen. One that was only drawn out for a moment lies there again.
void UISubPanel_ZooPackContainer::TakeIn(DrawnObject& animal) {
    const std::string name = animal.GetPrefabName();
    // The cell tells the two cases apart: with one, the animal comes from the land; without one,
    // it was drawn out of the pack and comes back.
    const bool isNew = bool(animal.GetMetaCell());
    // Await has to come before AddAnimalToPack, because the tip it shows keeps the change of the
    // pack from redrawing the drawer.
    if (isNew && *open) (*open)->Await(animal.Definition()->ChainLocID());
    // The icon is taken out of dragIcon, so the next drag gets one of its own while this one is
    // still shrinking.
    const Ref<DragIcon> icon = isNew ? std::exchange(*dragIcon, nullptr) : nullptr;
    if (icon) icon->GoInto(*open ? Strip : ButtonName);
    if (ZooSystem::AddAnimalToPack(name) && !isNew) ChooseFamilyOf(name);
}

void UISubPanel_ZooPackContainer::Install() {
    DevTools::AddCommand("pack", "the drawer with the zoo's animals opens", ShowPackUI);
    // The two answers are separate: one says whether a drop goes in, the other whether the held
    // thing is drawn as an icon.
    MasterObjectMover::IsOverBasket.Answer(IsOverPack);
    MasterObjectMover::IsSeenOverBasket.Answer(IsSeenOverPack);
    // While it is open, only those who can rest there answer the finger.
    MasterObjectMover::MayTouch.Answer([](const DrawnObject* thing) {
        // While the drawer is open, a touch on nothing is refused too, as thing is null then.
        return !*open || (thing && thing->Definition() && thing->Definition()->HasCategory(CategoryID::zoopack));
    });
    LootBundle::AreBubblesSeen.Answer([] { return !*open; });
    MasterObjectMover::OnDragEnded->Connect(TellWhenFull);
    MasterObjectMover::OnDroppedIntoBasket->Connect(TakeIn);
}
