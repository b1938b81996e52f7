#include "board/Board.h"
#include "board/DrawnObject.h"
#include "board/InputManager.h"
#include "definitions/Currencies.h"
#include "definitions/FogDefinition.h"
#include "definitions/GoalManager.h"
#include "definitions/LvDefinition.h"
#include "definitions/MatchObjectDefinition.h"
#include "definitions/MistLandDefinition.h"
#include "definitions/ObstacleDefinition.h"
#include "definitions/OrderDefinition.h"
#include "definitions/SeasonProductManager.h"
#include "engine/Log.h"
#include "engine/widgets/Touches.h"
#include "events/passes/BattlePassActivity.h"
#include "fog/Component_FogArea.h"
#include "fog/MistLandManager.h"
#include "foundation/Game.h"
#include "objects/BuildSite.h"
#include "objects/CastleObject.h"
#include "objects/LootBundle.h"
#include "objects/MineObject.h"
#include "objects/NPCObject.h"
#include "objects/ObstacleObject.h"
#include "objects/Plant.h"
#include "objects/ThingMark.h"
#include "objects/Worker.h"
#include "orders/OrderPage.h"
#include "orders/OrderWarehourse.h"
#include "persistence/Player.h"
#include "play/driver/Gardener.h"
#include "quests/MainGoalsManager.h"
#include "ui/GuiManager.h"

namespace {
constexpr double Patience = 20; // seconds until something that gave nothing is tried again
constexpr Vec2 Reach{20, 9.5f}; // how far he carries something at once: across the widest view
constexpr int MostCarries = 5;
constexpr int TopHouse = 7; // the last step of a chain of houses
constexpr int Fine = 4;     // from this step on a thing is worth a joker
constexpr double TidyRest = 120;
constexpr int Tired = 20;     // energy, below which he wants more
constexpr int SavedGems = 40; // that he keeps
using Things = std::vector<Ref<DrawnObject>>;

bool IsAt(const Ref<DrawnObject>& thing) {
    return thing && thing->IsRightMetaCell() && thing->GetMetaCell().Anchor() && thing->OnLivingLand() &&
           thing->InTappableState();
}
Things Standing() {
    Things things = DrawnObject::GetCellObjectList();
    for (const Ref<DrawnObject>& thing : things)
        if (thing && thing->IsRightMetaCell() && !thing->GetMetaCell().Anchor())
            Log::Error(thing->GetPrefabName() + " stands beside the land");
    std::erase_if(things, [](const auto& thing) { return !IsAt(thing); });
    return things;
}
bool IsLandFull() {
    return Board::Current()->EmptyLivingCells().empty();
}
int Money(CurrencyID id) {
    return Currencies::GetCurrencyAmount(id);
}
CurrencyID EnergyHere() {
    if (Game::InAnEventArea()) return CurrencyID::EventEnergy;
    return Game::InAnNpcEventArea() ? CurrencyID::NpcEventEnergy : CurrencyID::Energy;
}
bool IsTired() {
    return Money(EnergyHere()) < Tired;
}
// The chain of a crop: "PR_C".
std::string CropOf(const std::string& name) {
    return name.substr(0, 4);
}
const Cell& CellOf(const DrawnObject& thing) {
    return *thing.GetMetaCell().Cells().front();
}
bool IsInReach(const Cell& from, const Cell& to) {
    const auto middle = [](const Cell& cell) {
        return Board::MapGridToWorld({float(cell.XIndex()), float(cell.YIndex())});
    };
    const Vec2 way = middle(to) - middle(from);
    return std::abs(way.x) <= Reach.x && std::abs(way.y) <= Reach.y;
}
// Where he lays something down that he can't carry all the way at once. On a full land another changes places with it.
Ref<Cell> Halfway(const DrawnObject& thing, const DrawnObject& target) {
    const Cell &from = CellOf(thing), &to = CellOf(target);
    if (IsInReach(from, to)) return {};
    std::vector<Ref<Cell>> places = Board::Current()->EmptyLivingCells();
    if (places.empty())
        for (const Ref<DrawnObject>& other : Standing())
            if (other->CanDrag() && other->IsSwapPosition() && other->Definition() != thing.Definition())
                places.push_back(other->GetMetaCell().Cells().front());
    Ref<Cell> best;
    for (const Ref<Cell>& cell : places)
        if (IsInReach(from, *cell) && (!best || cell->Distance(to) < best->Distance(to))) best = cell;
    return best && best->Distance(to) < from.Distance(to) ? best : Ref<Cell>();
}
// Those that merge with it where they stand: equal ones that touch it or each other, itself first. One may be away.
Things GroupOf(const Ref<DrawnObject>& start, const Ref<DrawnObject>& without = {}) {
    Things group{start};
    for (std::size_t i = 0; i < group.size(); ++i)
        for (const Ref<Cell>& cell : group[i]->GetMetaCell().Cells())
            for (const Ref<Cell>& next : cell->Neighbours()) {
                const Ref<DrawnObject> other = next ? next->Occupant() : nullptr;
                if (other && other != without && IsAt(other) && other->Definition() == start->Definition() &&
                    std::ranges::find(group, other) == group.end())
                    group.push_back(other);
            }
    return group;
}
// Where one can be laid so that it touches the group of another.
Ref<Cell> RoomBeside(const Ref<DrawnObject>& target, const Ref<DrawnObject>& mover) {
    for (const Ref<DrawnObject>& member : GroupOf(target, mover))
        for (const Ref<Cell>& cell : member->GetMetaCell().Cells())
            for (const Ref<Cell>& next : cell->Neighbours())
                if (next && next->EmptyAndAlive() && IsInReach(CellOf(*mover), *next)) return next;
    return {};
}
struct Move {
    Ref<DrawnObject> mover, target;
    std::size_t size = 0; // of the group that the target stands in
};
// Of equal things: which goes to which, so that most of them touch; of several ways the shortest.
Move BestMove(const Things& things, std::size_t least, bool isFar) {
    std::vector<Things> groups; // looked for once: a full land has many
    const auto groupWith = [&](const Ref<DrawnObject>& thing) {
        const auto has = [&](const Things& group) { return std::ranges::find(group, thing) != group.end(); };
        const auto known = std::ranges::find_if(groups, has);
        if (known != groups.end()) return std::size_t(known - groups.begin());
        groups.push_back(GroupOf(thing));
        return groups.size() - 1;
    };
    Move best;
    int way = 0;
    for (const Ref<DrawnObject>& one : things) {
        const std::size_t own = groupWith(one);
        for (const Ref<DrawnObject>& other : things) {
            const Cell &from = CellOf(*one), &to = CellOf(*other);
            if (one == other || (!isFar && !IsInReach(from, to))) continue;
            const std::size_t theirs = groupWith(other);
            // Out of its own group it leaves a gap, which may tear that one apart.
            const bool isTogether = own == theirs;
            if (groups[theirs].size() < (isTogether ? std::max(least, best.size + 1) : best.size)) continue;
            const std::size_t size = isTogether ? GroupOf(other, one).size() : groups[theirs].size();
            if (size < best.size || (size == best.size && from.Distance(to) >= way) || (isTogether && size + 1 < least))
                continue;
            best = {one, other, size};
            way = from.Distance(to);
        }
    }
    return best;
}
} // namespace

float Gardener::Rested() {
    return float(Money(EnergyHere())) / float(LvDefinition::EnergyCapAt(QZUserModel::Player::Instance().curentLevel));
}
float Gardener::Share() {
    const auto things = Standing();
    const auto free = Board::Current()->EmptyLivingCells().size();
    return float(free) / float(free + things.size() + 1);
}

int Gardener::PriceOfLand() {
    int least = INT_MAX;
    for (const Ref<Component_FogArea>& area : Component_FogArea::All())
        if (const MainFogDefinition* row = MainFogDefinition::GetDefinition(area->Group());
            row && area->IsVisible() && !area->PremiumLand() && row->IsMainFogUnlock())
            least = std::min(least, int(row->Count));
    return least == INT_MAX ? 0 : least;
}

// For so many coins.
bool Gardener::Wants(const std::string& goods, int coins) const {
    const MatchObjectDefinition* kind = MatchObjectDefinition::GetDefinition(goods);
    if (!kind) return false;
    if (kind->HasCategory("energy")) return IsTired();
    if (kind->HasCategory("product")) return lacking.contains(CropOf(goods));
    if (kind->HasCategory("seeds")) return !lacking.empty() && DrawnObject::GetCategoryObjects("seeds").empty();
    if (Money(CurrencyID::Emblems) < KeptCoins + coins) return false;
    return kind->HasCategory("mana") ? Money(CurrencyID::MagicWand) < PriceOfLand() : Share() > 0.3f;
}

// The green answer of the question over a thing.
Gardener::Act Gardener::AnswerBubble() {
    for (const Sight& button : Buttons("WorldUI_")) {
        if (!button.isGo) continue;
        play.Drag({button.at});
        return "answered " + button.name;
    }
    return {};
}

bool Gardener::WasTried(const DrawnObject& thing) const {
    const auto tried = triedAt.find(thing.Guid());
    return tried != triedAt.end() && Now() < tried->second + Patience;
}
bool Gardener::TapThing(const DrawnObject& thing) {
    if (WasTried(thing)) return false;
    triedAt[thing.Guid()] = Now();
    const Cell& cell = CellOf(thing);
    // Where another stands before it, he touches what hangs over it.
    constexpr float bubble = 0.6f;
    const PixelPoint above = View::ToPixels(thing.Position2D() + Vec2{0, ThingMark::Above(thing) + bubble});
    const auto isIt = [&](PixelPoint at) {
        return InputManager::GetObjectUnderScreenPoint(at) == &thing && !Touches::Covers(at);
    };
    if (GuiManager::FreeScreen().Contains(above) && isIt(above) && !isIt(View::ToPixels(cell.Center())))
        play.Drag({above});
    else
        play.TapCell(cell.XIndex(), cell.YIndex());
    return true;
}

// Bubbles with something in them, and dishes that nobody has taken yet.
Gardener::Act Gardener::TakeReady() {
    if (IsLandFull()) return {}; // it would stay where it is
    for (const Ref<DrawnObject>& thing : Standing())
        if ((OrderDefinition::GetDefinition(thing->GetPrefabName()) || thing->GetPrefabName() == "Worker1") &&
            TapThing(*thing))
            return "took what was made";
    for (const Ref<DrawnObject>& thing : Standing())
        if (const auto loot = thing->Part<LootBundle>(); loot && loot->HasShowLoot() && TapThing(*thing))
            return "took loot";
    return {};
}

// A neighbour whose wish is ready, or could be made; or a bed with goods that one lacks, or a quest asks for.
Gardener::Act Gardener::FillOrder() {
    std::set<std::string> goods;
    for (const Ref<OrderPage>& page : OrderPage::OrderPages()) {
        const Ref<NPCObject> npc = page->GetProducter();
        if (!npc || !IsAt(Ref<DrawnObject>(npc->Thing()))) continue;
        const bool isNew = page->State() == OrderStateID::Init;
        if (page->IsReady() && (isNew || !IsLandFull()) && TapThing(npc->Thing()))
            return isNew ? "made an order" : "took an order";
        if (!isNew) continue;
        for (const PrefabItem& price : page->GetOrderDefinition()->PricesList)
            if (OrderWarehourse::GetMaterialCount(price.name) < price.num) goods.insert(price.name);
    }
    bool isQuest = std::ranges::any_of(MainGoalsManager::GetActiveGoals(), [](const auto& quest) {
        return quest->GoalType() == GameActionTypeID::CollectIngredient && !quest->Complete();
    });
    // Later his larder is full, and he would never harvest for the pass.
    if (const BattlePassData* task = BattlePassActivity::Instance().NextLevelData();
        task && SeasonProductManager::CanUseSeasonOrder())
        isQuest = isQuest || task->levelTaskType == GameActionTypeID::CollectIngredient;
    const bool isNarrow = Share() < 0.3f;
    for (const Ref<DrawnObject>& thing : Standing()) {
        if (!OrderWarehourse::IsWarehourseItem(*thing->OriginalDefinition())) continue;
        if ((isNarrow || isQuest || goods.contains(thing->GetPrefabName())) && TapThing(*thing)) return "harvested";
    }
    // What grows nowhere has to be bought, or to come out of a sack.
    lacking.clear();
    for (const std::string& name : goods) lacking.insert(CropOf(name));
    for (const Ref<DrawnObject>& thing : Standing())
        if (thing->Part<Plant>()) lacking.erase(CropOf(thing->GetPrefabName()));
    return {};
}

Gardener::Act Gardener::LiftFog() {
    const bool onIsland = Game::InAnEventArea() || Game::InAnNpcEventArea();
    if (!Game::InAHomeArea() && !onIsland) return {};
    if (!onIsland && MistLandManager::CanUnlock()) {
        const MistLandDefinition& islet = *MistLandManager::CurrMistLand();
        play.TapCell(islet.Xindex, islet.Yindex);
        Wait(0.4f);
        if (!AnswerBubble().empty()) return "opened an islet";
    }
    for (const Ref<Component_FogArea>& area : Component_FogArea::All()) {
        if (onIsland) {
            const Goal* goal = GoalManager::OfFog(area->Group());
            if (!goal || !goal->m_completed || area->IsGoing() || area->PremiumLand()) continue;
            const auto [x, y] = area->Covered()[area->Covered().size() / 2];
            play.TapCell(x, y);
            Wait(0.4f);
            return AnswerBubble().empty() ? "looked at fog" : "lifted fog";
        }
        const MainFogDefinition* row = MainFogDefinition::GetDefinition(area->Group());
        if (!row || !area->IsVisible() || area->IsGoing() || area->PremiumLand() || !row->IsMainFogUnlock()) continue;
        if (Currencies::GetCurrencyAmount(CurrencyID::MagicWand) < row->Count) continue;
        for (const auto& [x, y] : area->Covered()) {
            play.TapCell(x, y);
            if (const Act answer = AnswerBubble(); !answer.empty()) return "lifted fog";
        }
    }
    return {};
}

// What stays where it is, or was carried about often, he leaves alone for a while.
bool Gardener::Carry(const DrawnObject& thing, const Cell& to) {
    const std::uint64_t id = thing.Guid();
    const Cell& from = CellOf(thing);
    play.DragCell(from.XIndex(), from.YIndex(), to.XIndex(), to.YIndex());
    Wait(0.5f);
    // At the edge of the screen the view moves along, and it lands elsewhere; or it has merged already.
    const Ref<DrawnObject> carriedOne = DrawnObject::TryGetFromGuidMap(id);
    const bool hasMoved = !carriedOne || !(carriedOne->GetMetaCell().Anchor() == &from);
    if (!hasMoved || ++carried[id] > MostCarries) {
        triedAt[id] = Now();
        carried[id] = 0;
    }
    return hasMoved;
}
// At least so many equal things: the largest group of them that touch, and one more onto it. Without a group one is
// laid beside another.
Gardener::Act Gardener::Merge(std::size_t least, bool isFar) {
    // First what can be spent, then what lies about most.
    std::map<std::string, Things> kinds;
    for (const Ref<DrawnObject>& thing : Standing())
        if (thing->Definition()->Matchable() && thing->CanDrag() && thing->IsInADraggableState() &&
            !thing->Part<ObstacleObject>() && !WasTried(*thing))
            kinds[thing->GetPrefabName()].push_back(thing);
    std::vector<std::pair<std::string, Things>> heaps(kinds.begin(), kinds.end());
    std::ranges::stable_sort(heaps, std::greater(), [](const auto& heap) {
        return std::pair(heap.second.front()->Definition()->HasCategory("currency"), heap.second.size());
    });
    for (const auto& [name, things] : heaps) {
        const MatchObjectDefinition* kind = things.front()->Definition();
        if (int(things.size()) < int(least) + CountWished(*kind)) continue;
        const auto [mover, target, size] = BestMove(things, least, isFar);
        if (!mover) continue;
        if (const Ref<Cell> halfway = Halfway(*mover, *target))
            return Carry(*mover, *halfway) ? "carried a way" : "failed to carry " + name;
        const Cell &from = CellOf(*mover), &to = CellOf(*target);
        if (!IsInReach(from, to)) {
            triedAt[mover->Guid()] = Now();
            continue;
        }
        if (size + 1 >= least) {
            const std::uint64_t before = mover->Guid(), onto = target->Guid();
            play.DragCell(from.XIndex(), from.YIndex(), to.XIndex(), to.YIndex());
            Wait(1.2f);
            if (!DrawnObject::TryGetFromGuidMap(before)) return least > 3 ? "merged five" : "merged three";
            triedAt[before] = triedAt[onto] = Now(); // perhaps something hides one of them
            return "failed to merge " + name;
        }
        if (kind->WidthInTiles > 1 || kind->HeightInTiles > 1) continue;
        if (const Ref<Cell> beside = RoomBeside(target, mover))
            return Carry(*mover, *beside) ? "laid together" : "failed to carry " + name;
    }
    return {};
}

// A joker is the third of two equal things that touch: of the finest that he has.
Gardener::Act Gardener::UseJoker() {
    Ref<DrawnObject> joker;
    std::map<std::string, Things> kinds;
    for (const Ref<DrawnObject>& thing : Standing()) {
        const MatchObjectDefinition& kind = *thing->OriginalDefinition();
        if (WasTried(*thing) || !thing->CanDrag() || !thing->IsInADraggableState()) continue;
        if (kind.IsBoostCR())
            joker = thing;
        else if (kind.Matchable() && kind.ChainPosition >= Fine && kind.WidthInTiles == 1 && !thing->Part<Plant>())
            kinds[kind.PrefabName].push_back(thing);
    }
    if (!joker) return {};
    const Things* finest = nullptr;
    for (const auto& [name, things] : kinds)
        if (things.size() == 2 &&
            (!finest || things.front()->Definition()->ChainPosition > finest->front()->Definition()->ChainPosition))
            finest = &things;
    if (!finest) return {};
    const Ref<DrawnObject>& one = finest->front();
    const bool isPair = GroupOf(one).size() == 2;
    DrawnObject& mover = isPair ? *joker : *finest->back();
    Ref<Cell> to = Halfway(mover, *one);
    if (!to && !isPair) to = RoomBeside(one, finest->back());
    if (to) return Carry(mover, *to) ? "carried for a joker" : "failed to carry " + mover.GetPrefabName();
    triedAt[mover.Guid()] = Now();
    if (!isPair || !IsInReach(CellOf(mover), CellOf(*one))) return {};
    const std::uint64_t id = mover.Guid();
    play.DragCell(CellOf(mover).XIndex(), CellOf(mover).YIndex(), CellOf(*one).XIndex(), CellOf(*one).YIndex());
    Wait(1.2f);
    return DrawnObject::TryGetFromGuidMap(id) ? "failed to use a joker" : "used a joker";
}

// On a crowded land equal things gather by one tap.
Gardener::Act Gardener::TidyUp() {
    if (Share() > 0.6f || Now() < lastTidied + TidyRest || !WidgetRoot::Find("btn_Sort")) return {};
    lastTidied = Now();
    play.Tap("btn_Sort");
    Wait(3);
    return "tidied up";
}

// To what is to be built, then to the cheapest obstacle. When nobody is free, a tin helper can build.
Gardener::Act Gardener::SendWorker() {
    const bool isNobodyFree = Game::InAHomeArea() && Worker::IdleCount() == 0;
    if (isNobodyFree && !BuildSite::FindHelper()) return {};
    for (const Ref<DrawnObject>& thing : Standing())
        if (const auto site = thing->Part<BuildSite>(); site && site->IsWaiting() && TapThing(*thing)) {
            Wait(0.4f);
            if (!isNobodyFree) return AnswerBubble().empty() ? "looked at a site" : "built";
            if (!WidgetRoot::Find("WorldUI_BuildDelayModal/sendRedButton")) return "looked at a site";
            play.Tap("WorldUI_BuildDelayModal/sendRedButton");
            return "sent a tin helper";
        }
    if (isNobodyFree || IsLandFull()) return {}; // what lies in obstacles would find no room
    const int energy = Money(EnergyHere());
    Ref<DrawnObject> cheapest;
    int least = INT_MAX;
    for (const Ref<DrawnObject>& thing : Standing()) {
        const auto obstacle = thing->Part<ObstacleObject>();
        if (!obstacle || obstacle->job.Running() || !obstacle->NextStep() || obstacle->IsSpecial()) continue;
        const int price = obstacle->NextStep()->Price.num;
        if (price > energy || price >= least) continue;
        if (WasTried(*thing)) continue;
        cheapest = thing;
        least = price;
    }
    if (cheapest && TapThing(*cheapest)) {
        Wait(0.4f);
        return AnswerBubble().empty() ? "looked at an obstacle" : "cleared";
    }
    for (const Ref<DrawnObject>& thing : Standing())
        if (const auto mine = thing->Part<MineObject>();
            mine && !mine->work.Running() && !mine->CanLoop() && TapThing(*thing)) {
            Wait(0.4f);
            return AnswerBubble().empty() ? "looked at a mine" : "dug";
        }
    for (const Ref<DrawnObject>& thing : Standing())
        if (const auto castle = thing->Part<CastleObject>();
            castle && castle->IsCollect() && !castle->work.Running() && TapThing(*thing)) {
            Wait(0.4f);
            return AnswerBubble().empty() ? "looked at a castle" : "was a guest at a castle";
        }
    return {};
}

// A castle is made of four fine houses, and grows by more of them. What a full-grown one leaves he trades.
Gardener::Act Gardener::GiveToCastle() {
    const auto hasCastle = [](const MatchObjectDefinition& house) {
        return Game::InAHomeArea() &&
               std::ranges::any_of(DrawnObject::GetAllParts<CastleObject>(), [&](const auto& castle) {
                   return castle->Thing().OriginalDefinition()->EnglishChainName() == house.EnglishChainName();
               });
    };
    for (const Ref<DrawnObject>& thing : Standing()) {
        const MatchObjectDefinition& kind = *thing->OriginalDefinition();
        if (!kind.HasCategory("building") || thing->Part<BuildSite>() || kind.ChainPosition != TopHouse) continue;
        const bool isEaten = bool(thing->FindEater(DrawnObject::GetAllDrawnObjects()));
        if ((!isEaten && !hasCastle(kind)) || !TapThing(*thing)) continue;
        if (isEaten) return "gave to a castle";
        Wait(0.4f);
        return AnswerBubble().empty() ? "looked at a house" : "traded a house";
    }
    return {};
}

// Three equal ones he would rather merge. Sacks he opens when a crop is lacking.
Gardener::Act Gardener::OpenChest() {
    if (Share() < 0.15f) return {};
    std::map<std::string, int> count;
    for (const Ref<DrawnObject>& thing : Standing()) ++count[thing->GetPrefabName()];
    for (const Ref<DrawnObject>& thing : Standing()) {
        const MatchObjectDefinition& kind = *thing->OriginalDefinition();
        const bool isHumming = kind.HasCategory("chest") && kind.HasCategory("energy");
        if (isHumming) { // it costs gems
            if (!IsTired() || Money(CurrencyID::Premium) < SavedGems || !TapThing(*thing)) continue;
            Wait(0.5f);
            if (!WidgetRoot::Find("UIPanel_Chest/btn_Pay")) return "looked at a humming chest";
            play.Tap("UIPanel_Chest/btn_Pay");
            return "paid gems for a humming chest";
        }
        if (kind.Matchable() && count[kind.PrefabName] >= 3) continue;
        if ((kind.HasCategory("seeds") ? !lacking.empty() : kind.HasCategory("chest") || kind.HasCategory("box")) &&
            TapThing(*thing))
            return "opened " + kind.PrefabName;
    }
    return {};
}

// Larger pieces are worth more, so he takes at once only what can't grow any more. Energy he keeps until he needs it.
Gardener::Act Gardener::CollectMoney(bool isGrown) {
    for (const Ref<DrawnObject>& thing : Standing()) {
        const MatchObjectDefinition& kind = *thing->OriginalDefinition();
        if (kind.Strength <= 0 || (isGrown && kind.Matchable())) continue;
        for (const char* money : {"coins", "gems", "mana", "energy"}) {
            const bool isEnergy = kind.HasCategory("energy");
            if (!kind.HasCategory(money) || (isEnergy && !IsTired()) || !TapThing(*thing)) continue;
            if (isEnergy) Wait(2); // until it has arrived: perhaps that is enough
            return "took " + std::string(money);
        }
    }
    return {};
}
