/*
 * Turns a kind of goal into a chain of searches, tried from the most direct help to the most
 * roundabout. Each search that succeeds has already acted: it has sent the camera off, put an
 * arrow at a button or opened a panel, and says true. So the order within each || chain is the
 * order of preference, and the first true has to end it. Most searches for things end in GoTo,
 * which glides there and sets the arrow on arrival. The arrows are remembered per level or per
 * run, so that a new search can take down the old ones first.
 */
#include "quests/QuestFinder.h"
#include "board/CameraManager.h"
#include "board/DrawnObject.h"
#include "definitions/CategoryID.h"
#include "definitions/ChestDefinition.h"
#include "definitions/ComplexDefinition.h"
#include "definitions/DiscoveryChain.h"
#include "definitions/FogDefinition.h"
#include "definitions/MatchObjectDefinition.h"
#include "definitions/ObstacleDefinition.h"
#include "definitions/PieceDefinitions.h"
#include "engine/Sequence.h"
#include "fog/balloons/AirBalloon.h"
#include "fog/balloons/AirBalloonManager.h"
#include "fog/Component_FogArea.h"
#include "foundation/EnumNames.h"
#include "foundation/Terms.h"
#include "hud/UIHelper.h"
#include "motion/FlyTargets.h"
#include "motion/Tween.h"
#include "objects/BuildSite.h"
#include "objects/Component_ArrowTip.h"
#include "objects/LootBundle.h"
#include "objects/MineObject.h"
#include "objects/NPCObject.h"
#include "objects/ObstacleObject.h"
#include "objects/Plant.h"
#include "objects/ThingMark.h"
#include "purchases/market/MarketManager.h"
#include "ui/Messages.h"
#include "ui/PointerArrows.h"
#include "ui/Popups.h"
#include "ui/Toast.h"
#include "ui/UIManager.h"

namespace {
using Kind = const MatchObjectDefinition&;
constexpr float GlideSpeed = 0.045f, ArrowSeconds = 8, ButtonArrowSeconds = 5;

PerLevel<Ref<DrawnObject>> shown;  // has the arrow
PerLevel<Ref<ArrowMark>> overLand; // or this stands over land that isn't the player's yet
PerRun<Ref<UI_ArrowAlways>> atButton;

void Hop(Object& what) {
    Tween::PunchScale(what, "here", ButtonArrowSeconds, {0.2f, 0.2f});
}
// Only what was asked for last has an arrow.
void TakeArrows() {
    if (*shown) Component_ArrowTip::Point(**shown, 0);
    *shown = nullptr;
    ThingMark::TakeDown(*overLand);
}
// The timer hangs on this arrow, but what it takes down is whatever overLand holds when it fires.
void HangOverLand(ArrowMark& arrow) {
    *overLand = arrow;
    Tweens::After(arrow, ArrowSeconds, [] { ThingMark::TakeDown(*overLand); });
}
void GoTo(WorldPoint at, std::function<void()> onArrival) {
    constexpr float lookTime = 5;
    TakeArrows();
    Popups::LeaveSeen(lookTime);
    CameraManager::Instance().SwoopTo(
        at,
        [onArrival = std::move(onArrival)] {
            constexpr float near = 6.2f, seconds = 0.75f;
            onArrival();
            CameraManager& camera = CameraManager::Instance();
            Tweens::New(camera).Append(camera, seconds, [from = CameraManager::Zoom()](CameraManager&, float t) {
                CameraManager::SetZoom(std::lerp(from, near, t));
            });
        },
        GlideSpeed);
}
// True means that the view is on its way, not that the arrow is there. With a group the arrow is
// added under that name and isn't kept in shown, so TakeArrows leaves it standing when the next
// search begins.
bool GoTo(const Ref<DrawnObject>& thing, ArrowState state = ArrowState::Normal, const std::string& group = "") {
    if (!thing) return false;
    GoTo(thing->DrawnObjectPosition2D(), [thing, state, group] {
        // The glide takes time, and the thing may be merged or gone when it ends.
        if (!thing) return;
        if (!group.empty()) return void(Component_ArrowTip::Add(*thing, group, state));
        Component_ArrowTip::Point(*thing, ArrowSeconds, state);
        if (state == ArrowState::Normal) Hop(thing->GetObject()); // a bubble may hide the arrow
        *shown = thing;
    });
    return true;
}
// The nearest to the middle of the screen where nothing goes on: others are in work, or rest, and he could only wait or
// pay. With all of them busy, the nearest of those.
Ref<DrawnObject> Nearest(const std::function<bool(const DrawnObject&)>& test) {
    // Two passes over the board: the first takes only things without a timed job, the second only
    // those with one. The test is the same in both, so it may be asked about a thing twice.
    const auto find = [&](bool isBusy) {
        return UIHelper::FindDrawnObjectByCondition([&](const DrawnObject& thing) {
            return thing.OnLivingLand() && test(thing) && bool(TimedJob::Of(thing)) == isBusy;
        });
    };
    const Ref<DrawnObject> idle = find(false);
    return idle ? idle : find(true);
}

bool IsHarvest(Kind kind) {
    return kind.HasCategory(CategoryID::product) && kind.CanCollect;
}
// One that opens by a tap: others are sold.
bool IsChest(Kind kind) {
    return kind.IsChest() && ChestDefinition::GetDefinition(kind);
}
bool IsMine(Kind kind) {
    return kind.HasCategory("mine");
}
bool IsCastle(Kind kind) {
    return kind.Template == "MK_A";
}
// One that can be cleared: some open to gifts instead, and some lie there for ever.
bool IsObstacle(const DrawnObject& thing) {
    const Ref<ObstacleObject> obstacle = thing.Part<ObstacleObject>();
    return obstacle && !obstacle->IsSpecial() && !thing.Definition()->IsCantRemove();
}
bool IsWaitingObstacle(const DrawnObject& thing) {
    return IsObstacle(thing) && !thing.Part<ObstacleObject>()->job.Running();
}
bool IsWaitingSite(const DrawnObject& thing) {
    const Ref<BuildSite> site = thing.Part<BuildSite>();
    return site && site->IsWaiting();
}
bool FindMarket() {
    return QuestFinder::PointAtButton("btn_Market");
}
// What becomes the thing, the nearest step first: its site, or what is merged for it.
bool FindMakings(const std::string& target) {
    const MatchObjectDefinition* wanted = MatchObjectDefinition::GetDefinition(target);
    if (!wanted) return false;
    // The site goes by the name of the finished thing with "Fake" behind it.
    if (QuestFinder::FindPrefab(target + "Fake")) return true;
    const auto chain = DiscoveryChain::GetChainListByKeyChain(wanted->ChainLocID());
    // From the end of the chain backwards, and only steps below the wanted one: for position 5 it
    // tries 4, then 3, and so on. It stops at the first that lies on the board, since FindPrefab
    // has sent the camera there already.
    return std::ranges::any_of(chain.rbegin(), chain.rend(), [&](const MatchObjectDefinition* step) {
        return step->ChainPosition < wanted->ChainPosition && QuestFinder::FindPrefab(step->PrefabName);
    });
}

// It, or what it is merged from.
QuestFinder::Test Towards(const std::string& target) {
    // For position 4 it accepts the thing itself and positions 1 to 3 of the same chain. A thing
    // without a chain is matched only by itself, and a name without a definition by nothing.
    return [wanted = MatchObjectDefinition::GetDefinition(target)](Kind kind) {
        return &kind == wanted || (wanted && wanted->HasChain && kind.ChainLocID() == wanted->ChainLocID() &&
                                   kind.ChainPosition < wanted->ChainPosition);
    };
}
bool HasAny(const Lots::Names& names, const QuestFinder::Test& wanted) {
    // Names without a definition are passed over, so lists may hold some that stand for no thing.
    return std::ranges::any_of(names, [&](const std::string& name) {
        const MatchObjectDefinition* kind = MatchObjectDefinition::GetDefinition(name);
        return kind && wanted(*kind);
    });
}
// All that a thing may let fall when it is opened, cleared or worked.
Lots::Names DropsOf(const DrawnObject& thing) {
    const MatchObjectDefinition& kind = *thing.Definition();
    if (kind.IsChest()) return ChestDefinition::GetChestObjectChancePrefabs(kind);
    // An obstacle is cleared in steps, and each has its own row: with ItemLevel 3 the drops and
    // chests of steps 1, 2 and 3 are all gathered, as far as there are rows.
    Lots::Names drops;
    if (thing.Part<ObstacleObject>())
        for (int step = 1; step <= kind.ItemLevel; ++step)
            if (const ObstacleDefinition* row = ObstacleDefinition::GetDefinition(kind.Template, step)) {
                std::ranges::move(row->PossibleDrops(kind), std::back_inserter(drops));
                drops.push_back(ComplexDefinition::TryGetParsePrefabName(row->ChestId, &kind));
            }
    if (const Ref<MineObject> mine = thing.Part<MineObject>(); mine && mine->GetPieceMineDefinition())
        for (const auto& piece : mine->GetPieceMineDefinition()->StepPiecesRewards.Elements())
            drops.push_back(ComplexDefinition::TryGetParsePrefabName(piece.Element, &kind));
    return drops;
}
// Where it comes from: something that lets it fall, or the market, which may sell it in a box.
bool FindGiver(const QuestFinder::Test& wanted) {
    // Answers are kept by kind, as a board holds many things alike and Nearest may go over it
    // twice. The first thing of a kind speaks for the others, so what DropsOf gathers must not
    // differ between two of the same kind.
    std::map<const MatchObjectDefinition*, bool> asked;
    const auto gives = [&](const DrawnObject& thing) {
        const auto [known, isNew] = asked.try_emplace(thing.Definition());
        if (isNew) known->second = HasAny(DropsOf(thing), wanted);
        return known->second;
    };
    if (QuestFinder::FindPrefabByDrawnObjectCondition(gives)) {
        Toast::ShowTip(Say("quest.giver.message")); // nobody looks for a chest in a tree
        return true;
    }
    // What is sold helps if it is wanted itself, or is a chest that may hold something wanted.
    const auto helps = [&](Kind sold) {
        return wanted(sold) || (sold.IsChest() && HasAny(ChestDefinition::GetChestObjectChancePrefabs(sold), wanted));
    };
    // HasAny with a single name only turns that name into its definition. The button is pointed at
    // after the market is known to sell something that helps, since pointing already counts as an
    // answer.
    return MarketManager::Instance().Sells([&](const std::string& name) { return HasAny({name}, helps); }) &&
           FindMarket();
}
// The bed where it grows, one that is ripe rather than one that grows.
bool FindBed(const std::string& goods) {
    // Without goods any plant will do. With goods, it is the one whose tap creates just that.
    const auto bears = [&](const DrawnObject& thing) {
        const MatchObjectDefinition& kind = *thing.Definition();
        return thing.Part<Plant>() && (goods.empty() || kind.TapBehavior->CreateOnTap == goods);
    };
    // Ripe beds are looked for first, busy or not. Only when there is none does the second search
    // take any bed that bears the goods.
    return GoTo(Nearest([&](const DrawnObject& thing) { return bears(thing) && thing.Part<Plant>()->HasLoot(); }),
                ArrowState::CanTilt) ||
           QuestFinder::FindPrefabByDrawnObjectCondition(bears);
}
// Without a neighbour nobody orders anything: then the next one is to be brought home.
bool FindOrders() {
    // There may be no next neighbour, and then only the button can help.
    const MatchObjectDefinition* next = NPCObject::GetRecentCollectNpcDefinition();
    return QuestFinder::PointAtButton("btn_Order") || (next && FindMakings(next->PrefabName));
}
// A balloon carries it, or will in a moment.
bool FindCarried(const QuestFinder::Test& wanted) {
    const auto isWanted = [&](const BundleItem& item) {
        return wanted(*MatchObjectDefinition::GetDefinition(item.PrefabName));
    };
    // The cargo is asked before the balloon, as it is known even while no balloon is there. In
    // that case the view stays where it is and the arrow is left to the manager, yet it counts as
    // found.
    if (std::ranges::none_of(AirBalloon::Cargo(), isWanted)) return false;
    if (const Ref<AirBalloon> balloon = AirBalloon::Current()) return GoTo(balloon->Thing());
    AirBalloonManager::PointWhenDown(ArrowSeconds);
    return true;
}
// It lies in sight on grey land: a finger there shows what is in the way.
bool FindBehindRocks(const std::string& name) {
    // Nearest would pass this one over, since it takes only things on living land. So the board is
    // searched directly, for the exact name.
    const Ref<DrawnObject> thing = UIHelper::FindDrawnObjectByCondition(
        [&](const DrawnObject& one) { return one.Isolated() && !one.Dead() && one.GetPrefabName() == name; });
    if (!thing) return false;
    GoTo(thing->DrawnObjectPosition2D(), [thing] {
        if (thing) HangOverLand(ThingMark::Hang<ArrowMark>(*thing));
    });
    return true;
}
// It lies on the board, a balloon carries it, or it waits among his prizes.
bool FindChest(const std::string& target) {
    const auto isWanted = [&](Kind kind) { return target.empty() ? IsChest(kind) : kind.PrefabName == target; };
    // Without a target this takes any chest that opens by a tap, and with one only that very name.
    return QuestFinder::FindPrefab(isWanted) || FindCarried(isWanted) || QuestFinder::FindPrize(isWanted) ||
           FindBehindRocks(target);
}
// The first to open of those that are wanted; as long as none of them can be seen yet, of all. Where somebody has to
// live first, it may take weeks.
bool FindFog(const std::set<FogGroupID>& wanted = {}) {
    Ref<Component_FogArea> next;
    // The smaller pair wins, and false comes before true: a wanted area of level 12 is (false, 12)
    // and beats an unwanted one of level 3, which is (true, 3). Premium land and land without a
    // row come last, land whose row names no neighbour just before them.
    const auto rank = [&](const Component_FogArea& area) {
        const MainFogDefinition* row = MainFogDefinition::GetDefinition(area.Group());
        const int level = !row || area.PremiumLand() ? INT_MAX : row->HasNeighbour() ? row->Level : INT_MAX - 1;
        return std::pair(!wanted.contains(area.Group()), level);
    };
    // The start value (true, INT_MAX) is a bar to get under: premium land that isn't wanted stays
    // out even if nothing else is left, while wanted premium land still passes. Of equals the
    // first one found stays.
    for (const Ref<Component_FogArea>& area : Component_FogArea::All())
        if (area->IsVisible() && rank(*area) < (next ? rank(*next) : std::pair(true, INT_MAX))) next = area;
    if (!next) return false;
    GoTo(next->Position2D(), [next] {
        if (!next) return;
        Ref<ArrowMark> arrow;
        // The arrow becomes a child of the fog area, a little above its origin, and then follows
        // the same rules as the one over grey land: eight seconds, or until the next search.
        Scene::Instance().Instantiate([&]() -> Object& {
            Object& object = next->GetObject().AddChild("Mark");
            object.SetPosition(Vec3(0, 0.6f));
            arrow = object.Add<ArrowMark>();
            return object;
        });
        HangOverLand(*arrow);
    });
    return true;
}
// It lies on land that still sleeps.
bool FindAsleep(const QuestFinder::Test& wanted) {
    std::set<FogGroupID> land;
    // Several things may lie in the same fog, and the set keeps each group once. A thing without
    // an anchor cell has no place to ask about.
    for (const Ref<DrawnObject>& thing : DrawnObject::GetAllDrawnObjects())
        if (const Ref<Cell> cell = thing->GetMetaCell().Anchor();
            cell && cell->Fogged() && wanted(*thing->Definition()))
            land.insert(Board::Current()->Fog().GetFogGroupId(cell->XIndex(), cell->YIndex()));
    // The check for empty land matters: FindFog takes an empty set as "whichever opens first" and
    // would lead to fog that hides nothing wanted.
    return !land.empty() && FindFog(land);
}
// Why there is none, and then where one will come from.
bool Tell(const char* about, std::function<bool()> lead) {
    // It says true as soon as the popup is open, so Find gives no further help. The lead runs
    // later, when Search has long returned: whatever it captures has to be copied.
    const std::string term = std::string("quest.") + about;
    UIPanel_EasyPopup::Open({.title = Say(term + ".title"),
                             .content = Say(term + ".message"),
                             .funcAction = std::move(lead),
                             .btnText = Say("common.button.find")});
    return true;
}
} // namespace

bool QuestFinder::FindPrefabByDrawnObjectCondition(const std::function<bool(const DrawnObject&)>& test) {
    return GoTo(Nearest(test));
}
bool QuestFinder::FindPrefab(const std::function<bool(const MatchObjectDefinition&)>& test) {
    return GoTo(Nearest([&](const DrawnObject& thing) { return test(*thing.Definition()); }), ArrowState::CanTilt);
}
bool QuestFinder::FindPrefab(const std::string& name) {
    return FindPrefab([&](Kind kind) { return kind.PrefabName == name; });
}
bool QuestFinder::FindPrefab(const std::string& name, const std::string& group) {
    // With two of a name, the first call leads to the nearest, the second to the other, as the
    // first has its arrow of this group by then. Once both have one, find(true) fails and
    // find(false) goes back to the nearest. An arrow of another group doesn't count.
    const auto find = [&](bool isNew) {
        return GoTo(Nearest([&](const DrawnObject& thing) {
                        const Ref<Component_ArrowTip> arrow = thing.Part<Component_ArrowTip>();
                        const bool hasArrow = arrow && arrow->KeepsAwake() && arrow->Group() == group;
                        return thing.GetPrefabName() == name && !(isNew && hasArrow);
                    }),
                    ArrowState::CanTilt, group);
    };
    return find(true) || find(false);
}
bool QuestFinder::FindCanMatchDrawnObject(int count, const std::string& category) {
    // The first kind in the order of the definitions that has enough is taken, not the one nearest
    // to the middle. Chests are left out even where they can be merged.
    for (const MatchObjectDefinition* kind : MatchObjectDefinition::GetMap()) {
        if (!kind->Matchable() || kind->IsChest() || (!category.empty() && !kind->HasCategory(category))) continue;
        std::vector<Ref<DrawnObject>> usable = DrawnObject::GetDefObject(kind);
        // Things on land that isn't living can't be counted, or three might be found of which one
        // can't be moved.
        std::erase_if(usable, [](const Ref<DrawnObject>& thing) { return !thing->OnLivingLand(); });
        // Count has to be at least 1. For 3 the arrow goes to index 2, which exists because the
        // size was just compared.
        if (int(usable.size()) >= count) return GoTo(usable[std::size_t(count - 1)], ArrowState::CanTilt);
    }
    return false;
}
bool QuestFinder::PointAtButton(const std::string& name) {
    const Ref<Widget> button = FlyTargets::Find(name);
    // Callers rely on this false to go on to something else when the button isn't there, as
    // FindOrders does.
    if (!button) return false;
    TakeArrows();
    Popups::LeaveSeen(ButtonArrowSeconds);
    // Last among its siblings, so it is drawn over them: of four children it gets order 3.
    if (const Object* parent = button->GetObject().Parent())
        button->GetObject().SetOrder(parent->Children().size() - 1); // no neighbour hides the arrow
    if (*atButton) UI_ArrowAlways::Hide(**atButton);
    UI_ArrowAlways& arrow = UI_ArrowAlways::Show(*button);
    *atButton = arrow;
    Tweens::After(arrow, ButtonArrowSeconds, [&arrow] { UI_ArrowAlways::Hide(arrow); });
    Hop(button->GetObject());
    return true;
}

bool QuestFinder::Find(GameActionTypeID what, const std::string& target, const std::string& category,
                       std::string help) {
    if (Search(what, target, category)) return true;
    // Without a term of its own the quest gets the general one for its action, made of
    // "quest.help." and the name of the enum value. If the texts have no such term, nothing is
    // shown, but the answer is false all the same.
    if (help.empty()) help = "quest.help." + std::string(EnumNames<GameActionTypeID>::Of(what));
    if (ScriptLocalization::Has(help)) Toast::ShowTip(Say(help), InfoTextColorID::White);
    return false;
}
bool QuestFinder::Search(GameActionTypeID what, const std::string& target, const std::string& category) {
    using enum GameActionTypeID;
    // The target is a prefix here, so an empty one fits every kind. It is copied, because the
    // leads given to Tell keep this test after Search has returned.
    const auto isKind = [target](Kind kind) { return kind.PrefabName.starts_with(target); };
    // The last resort for a named thing, from what is on its way to what must first be uncovered.
    // It ends with the market, so it fails only where that button can't be found.
    const auto hasSource = [&] {
        const Test wanted = Towards(target);
        return FindCarried(wanted) || FindGiver(wanted) || FindAsleep(wanted) || FindMarket();
    };
    switch (what) {
    case Create:
        if (target.empty()) {
            const auto isPiece = [&](Kind kind) {
                return kind.Matchable() && !kind.IsChest() && kind.HasCategory(category);
            };
            const auto isSite = [&](const DrawnObject& thing) {
                return IsWaitingSite(thing) && thing.Definition()->HasCategory(category);
            };
            // Three alike can be merged at once, so they come before a site that waits, and that
            // before a single piece.
            return FindCanMatchDrawnObject(3, category) || FindPrefabByDrawnObjectCondition(isSite) ||
                   FindPrefab(isPiece) || FindCarried(isPiece) || FindMarket();
        }
        return FindBed(target) || FindMakings(target) || hasSource();
    case Match:
        if (target.empty()) {
            const auto isPiece = [&](Kind kind) { return !kind.IsChest() && kind.HasCategory(category); };
            // Without a category anything merged counts, and a chest brings pieces for that. With
            // one, only what carries or drops pieces of that category helps.
            return FindCanMatchDrawnObject(3, category) ||
                   (category.empty() ? FindPrefab(IsChest) || FindCarried(IsChest)
                                     : FindCarried(isPiece) || FindGiver(isPiece)) ||
                   FindMarket();
        }
        return FindPrefab(target) || FindMakings(target) || hasSource();
    case Match5Plus:
        return FindCanMatchDrawnObject(5) || FindPrefab(IsChest) || FindCarried(IsChest) || FindMarket();
    case CollectIngredient:
        if (target.empty()) return FindPrefab(IsHarvest) || FindBed("") || FindMarket();
        return FindPrefab(target) || FindBed(target) || FindMakings(target) || hasSource();
    case OpenChest:
        // For any chest the market comes before things that may drop one and before sleeping land.
        // A named chest goes through what it is made from first.
        if (target.empty()) return FindChest("") || FindMarket() || FindGiver(IsChest) || FindAsleep(IsChest);
        return FindChest(target) || FindMakings(target) || hasSource();
    case CompleteOrder:
        return FindOrders();
    case PurchaseInMarket:
    case CoinSpend:
    case CurrencySpend:
        return FindMarket();
    case ClearFog:
        // If that fog can't be seen yet, the ranking in FindFog leads to the one that opens next
        // instead.
        return FindFog({ToFogGroupID(target)});
    case CoinCollect:
        return FindPrefab([](Kind kind) { return kind.HasCategory("coins"); }) ||
               Tell("currency.collect.soft", FindOrders);
    case HitTree:
    case KillTree:
        // A named obstacle is tried first, but any other that can be cleared is shown when there
        // is none. An empty target skips the search by name.
        return (!target.empty() && FindPrefab(target)) || FindPrefabByDrawnObjectCondition(IsObstacle) ||
               Tell("hit.tree", [] { return FindFog(); });
    case UseWorker:
        // Work that can start right now comes first: sites and obstacles whose job isn't running
        // yet.
        return FindPrefabByDrawnObjectCondition(IsWaitingSite) || FindPrefabByDrawnObjectCondition(IsWaitingObstacle) ||
               FindPrefab(IsMine) ||
               Tell("use.worker", [] { return FindCanMatchDrawnObject(3, "building") || FindFog(); });
    case UseMine: {
        // Copied by value, as the lead below outlives this call.
        const auto isWanted = [=](Kind kind) { return IsMine(kind) && isKind(kind); };
        return FindPrefab(isWanted) || Tell("use.mine", [=] { return FindAsleep(isWanted) || FindFog(); });
    }
    case UseMonument: {
        const auto isWanted = [=](Kind kind) { return IsCastle(kind) && isKind(kind); };
        // None stands yet, so the lead goes through all the definitions for a fitting one whose
        // site or lower steps are on the board, and only then to the fog.
        return FindPrefab(isWanted) || Tell("use.monument", [=] {
                   const auto isBegun = [&](Kind kind) { return isWanted(kind) && FindMakings(kind.PrefabName); };
                   return std::ranges::any_of(MatchObjectDefinition::GetMap(),
                                              [&](auto* kind) { return isBegun(*kind); }) ||
                          FindFog();
               });
    }
    case ZooMatch:
    case ZooFeed:
        // The travel button serves only as a sign that travelling is possible now. The panel is
        // opened directly, without an arrow.
        return FlyTargets::Find("btn_travel") && UIManager::OpenUIPanel("UIPanel_Travel");
    case Login:
        UIManager::OpenUIPanel("UIPanel_Settings");
        UIManager::OpenUIPanel({"UIPanel_AccountLogin"}, UILayer::Popup, ShowUIType::AddFirst, false);
        return true;
    case UserName:
        return PointAtButton("btn_Profile");
    // Actions without a search of their own end here, and Find answers them with its help text.
    default:
        return false;
    }
}
