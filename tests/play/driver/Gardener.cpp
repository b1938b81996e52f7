#include "play/driver/Gardener.h"
#include "board/Board.h"
#include "board/DrawnObject.h"
#include "definitions/Currencies.h"
#include "definitions/FogDefinition.h"
#include "definitions/MatchObjectDefinition.h"
#include "definitions/ObstacleDefinition.h"
#include "definitions/OrderDefinition.h"
#include "engine/Text.h"
#include "engine/widgets/Controls.h"
#include "fog/Component_FogArea.h"
#include "foundation/Game.h"
#include "objects/BuildSite.h"
#include "objects/LootBundle.h"
#include "objects/MineObject.h"
#include "objects/NPCObject.h"
#include "objects/ObstacleObject.h"
#include "objects/OnTapBehavior.h"
#include "objects/Plant.h"
#include "objects/Worker.h"
#include "orders/OrderPage.h"
#include "orders/OrderWarehourse.h"
#include "persistence/Player.h"
#include "quests/MainGoalsManager.h"
#include "ui/Skin.h"
#include "ui/UIManager.h"
#include "zoo/ZooAnimalObject.h"

namespace {
constexpr float BetweenActs = 0.6f, Looking = 1;
constexpr double Patience = 20; // seconds until something that gave nothing is tried again
constexpr int Reach = 9;        // cells that he carries something at once
constexpr int MostLooks = 12;   // at one panel, until it counts as stuck

using Things = std::vector<Ref<DrawnObject>>;

bool IsAt(const Ref<DrawnObject>& thing) {
    return thing && thing->IsRightMetaCell() && thing->OnLivingLand() && thing->InTappableState();
}
Things Standing() {
    Things things = DrawnObject::GetCellObjectList();
    std::erase_if(things, [](const auto& thing) { return !IsAt(thing); });
    return things;
}
// Where he lays something down that he can't carry all the way at once.
Ref<Cell> Halfway(const DrawnObject& thing, const DrawnObject& target) {
    const Cell &from = *thing.GetMetaCell().Cells().front(), &to = *target.GetMetaCell().Cells().front();
    if (from.Distance(to) <= Reach) return {};
    Ref<Cell> best;
    for (const Ref<Cell>& cell : Board::Current()->EmptyLivingCells())
        if (cell->Distance(from) <= Reach && (!best || cell->Distance(to) < best->Distance(to))) best = cell;
    return best && best->Distance(to) < from.Distance(to) ? best : Ref<Cell>();
}
float Share() { // of the land that is free
    const auto things = Standing();
    const auto free = Board::Current()->EmptyLivingCells().size();
    return float(free) / float(free + things.size() + 1);
}
} // namespace

// ---- Buttons

struct Gardener::Sight {
    std::string name, text;
    PixelPoint at;
    bool isGo; // green: go on, take it
};

// Those inside something that stands on the screen, from back to front; none that costs gems, money or a film.
std::vector<Gardener::Sight> Gardener::Buttons(const std::string& within) const {
    std::vector<Sight> found;
    for (const WidgetRoot::Seen& seen : WidgetRoot::AllSeen()) {
        const auto* button = dynamic_cast<const Button*>(seen.widget);
        if (!button || seen.deaf || seen.ghost || !button->onClick) continue;
        const Object* holder = &button->GetObject();
        while (holder && !holder->Name().starts_with(within)) holder = holder->Parent();
        if (!holder || Touches::Under(seen.centre) != button) continue;
        const std::string& text = button->caption.text;
        const auto shows = [&](const char* picture) { return text.find(picture) != std::string::npos; };
        if (shows("icon_Crystals") || shows("icon_AD") || shows("icon_Gems")) continue;
        found.push_back({button->GetObject().Name(), text, seen.centre, button->style == &Skin::Style(Look::Leaf)});
    }
    return found;
}

// ---- What is open

// He takes what it gives, and leaves.
Gardener::Act Gardener::UsePanel() {
    const std::string front = play.Value("panels[0]");
    if (front.empty() || front == "null") {
        panel.clear();
        return {};
    }
    if (front != panel) {
        panel = front;
        tapped.clear();
        looks = 0;
    }
    if (++looks > MostLooks) {
        ++diary.stuckIn[front];
        play.ClosePanels();
        return "forced " + front;
    }
    for (const Sight& button : Buttons(front))
        if (button.isGo && tapped.insert(button.name + button.text).second) {
            play.Drag({button.at});
            return front + "/" + button.name;
        }
    play.Press(Input::Key::Back);
    return "closed " + front;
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

// ---- The board

bool Gardener::WasTried(const DrawnObject& thing) const {
    const auto tried = triedAt.find(thing.Guid());
    return tried != triedAt.end() && Clock::Elapsed() < tried->second + Patience;
}
bool Gardener::TapThing(const DrawnObject& thing) {
    if (WasTried(thing)) return false;
    triedAt[thing.Guid()] = Clock::Elapsed();
    const Cell& cell = *thing.GetMetaCell().Cells().front();
    play.TapCell(cell.XIndex(), cell.YIndex());
    return true;
}

// Bubbles with something in them, and dishes that nobody has taken yet.
Gardener::Act Gardener::TakeReady() {
    for (const Ref<DrawnObject>& thing : Standing())
        if ((OrderDefinition::GetDefinition(thing->GetPrefabName()) || thing->GetPrefabName() == "Worker1") &&
            TapThing(*thing))
            return "took what was made";
    for (const Ref<DrawnObject>& thing : Standing())
        if (const auto loot = thing->Part<LootBundle>(); loot && loot->HasShowLoot() && TapThing(*thing))
            return "took loot";
    return {};
}

// A neighbour whose wish is ready, or could be made; or a bed with goods that one lacks.
Gardener::Act Gardener::FillOrder() {
    std::set<std::string> lacking;
    for (const Ref<OrderPage>& page : OrderPage::OrderPages()) {
        const Ref<NPCObject> npc = page->GetProducter();
        if (!npc || !IsAt(Ref<DrawnObject>(npc->Thing()))) continue;
        const bool isNew = page->State() == OrderStateID::Init;
        if (page->IsReady() && TapThing(npc->Thing())) return isNew ? "made an order" : "took an order";
        if (!isNew) continue;
        for (const PrefabItem& price : page->GetOrderDefinition()->PricesList)
            if (OrderWarehourse::GetMaterialCount(price.name) < price.num) lacking.insert(price.name);
    }
    for (const Ref<DrawnObject>& thing : Standing()) {
        if (thing->Part<Plant>() || !thing->OriginalDefinition()->HasCategory("product")) continue;
        if (lacking.contains(thing->GetPrefabName()) && TapThing(*thing)) return "harvested";
    }
    return {};
}

Gardener::Act Gardener::LiftFog() {
    if (!Game::InAHomeArea()) return {};
    for (const Ref<Component_FogArea>& area : Component_FogArea::All()) {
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

// At least so many equal things: the largest group of them that touch, and one more onto it. Without a group one is
// laid beside another.
Gardener::Act Gardener::Merge(std::size_t least) {
    std::map<std::string, Things> kinds;
    for (const Ref<DrawnObject>& thing : Standing())
        if (thing->Definition()->Matchable() && thing->CanDrag() && thing->IsInADraggableState() &&
            !thing->Part<ObstacleObject>() && !WasTried(*thing))
            kinds[thing->GetPrefabName()].push_back(thing);
    for (const auto& [name, things] : kinds) {
        if (things.size() < least) continue;
        const MatchObjectDefinition* kind = things.front()->Definition();
        const auto groupOf = [&, kind](const Ref<DrawnObject>& start, const Ref<DrawnObject>& without) {
            Things group{start};
            for (std::size_t i = 0; i < group.size(); ++i)
                for (const Ref<Cell>& cell : group[i]->GetMetaCell().Cells())
                    for (const Ref<Cell>& next : cell->Neighbours()) {
                        const Ref<DrawnObject> other = next ? next->Occupant() : nullptr;
                        if (other && other != without && IsAt(other) && other->Definition() == kind &&
                            std::ranges::find(group, other) == group.end())
                            group.push_back(other);
                    }
            return group;
        };
        // Who goes where, so that most of them touch.
        Ref<DrawnObject> mover, target;
        std::size_t best = 0;
        for (const Ref<DrawnObject>& one : things)
            for (const Ref<DrawnObject>& other : things)
                if (one != other)
                    if (const std::size_t size = groupOf(other, one).size(); size > best) {
                        best = size;
                        mover = one;
                        target = other;
                    }
        if (!mover) continue;
        const auto place = [](const DrawnObject& thing) {
            const Cell& cell = *thing.GetMetaCell().Cells().front();
            return std::pair(cell.XIndex(), cell.YIndex());
        };
        const auto [x, y] = place(*mover);
        const auto [toX, toY] = place(*target);
        if (const Ref<Cell> halfway = Halfway(*mover, *target)) {
            play.DragCell(x, y, halfway->XIndex(), halfway->YIndex());
            play.Wait(1);
            if (mover && place(*mover) == std::pair(x, y)) {
                triedAt[mover->Guid()] = Clock::Elapsed();
                return "failed to carry " + kind->PrefabName;
            }
            return "carried a way";
        }
        if (best + 1 >= least) {
            const std::uint64_t before = mover->Guid(), onto = target->Guid();
            play.DragCell(x, y, toX, toY);
            play.Wait(1.2f);
            if (!DrawnObject::TryGetFromGuidMap(before)) return least > 3 ? "merged five" : "merged three";
            triedAt[before] = triedAt[onto] = Clock::Elapsed(); // perhaps something hides one of them
            return "failed to merge " + kind->PrefabName;
        }
        if (kind->WidthInTiles > 1 || kind->HeightInTiles > 1) continue;
        for (const Ref<DrawnObject>& member : groupOf(target, mover))
            for (const Ref<Cell>& cell : member->GetMetaCell().Cells())
                for (const Ref<Cell>& next : cell->Neighbours())
                    if (next && next->EmptyAndAlive() &&
                        next->Distance(*mover->GetMetaCell().Cells().front()) <= Reach) {
                        play.DragCell(x, y, next->XIndex(), next->YIndex());
                        return "laid together";
                    }
    }
    return {};
}

// To what is to be built, then to the cheapest obstacle.
Gardener::Act Gardener::SendWorker() {
    if (Worker::IdleCount() == 0) return {};
    for (const Ref<DrawnObject>& thing : Standing())
        if (const auto site = thing->Part<BuildSite>(); site && site->IsWaiting() && TapThing(*thing)) {
            play.Wait(0.4f);
            return AnswerBubble().empty() ? "looked at a site" : "built";
        }
    const int energy = Currencies::GetCurrencyAmount(CurrencyID::Energy);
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
        play.Wait(0.4f);
        return AnswerBubble().empty() ? "looked at an obstacle" : "cleared";
    }
    for (const Ref<DrawnObject>& thing : Standing())
        if (const auto mine = thing->Part<MineObject>();
            mine && !mine->work.Running() && !mine->CanLoop() && TapThing(*thing)) {
            play.Wait(0.4f);
            return AnswerBubble().empty() ? "looked at a mine" : "dug";
        }
    return {};
}

Gardener::Act Gardener::OpenChest() {
    for (const Ref<DrawnObject>& thing : Standing())
        for (const char* box : {"chest", "box"})
            if (thing->OriginalDefinition()->HasCategory(box) && TapThing(*thing)) return "opened chest";
    return {};
}
// The zoo's guests eat nuts, and those grow on trees.
Gardener::Act Gardener::FeedAnimals() {
    if (!Game::InAnZooArea()) return {};
    for (const Ref<DrawnObject>& thing : Standing()) {
        const auto animal = thing->Part<ZooAnimalObject>();
        if (animal && animal->AnimalState() == ZooAnimalStateID::RequireFood && TapThing(*thing))
            return "fed an animal";
        if (thing->GetPrefabName() == "Z_PR_A5" && TapThing(*thing)) return "took nuts";
        if (thing->GetPrefabName() == "Z_PR_A4" && TapThing(*thing)) return "shook a tree";
    }
    return {};
}

// Last, as larger pieces are worth more; sooner when the land is full.
Gardener::Act Gardener::CollectMoney() {
    for (const Ref<DrawnObject>& thing : Standing())
        for (const char* money : {"coins", "gems", "mana", "energy"})
            if (thing->OriginalDefinition()->HasCategory(money) && TapThing(*thing))
                return "took " + std::string(money);
    return {};
}

// ---- His time

Gardener::Act Gardener::Turn() {
    const bool isFull = Share() < 0.15f;
    for (const auto& act :
         {&Gardener::UsePanel, &Gardener::AnswerBubble, &Gardener::TakeReady, &Gardener::LiftFog, &Gardener::FillOrder})
        if (Act done = (this->*act)(); !done.empty()) return done;
    if (Act done = Merge(5); !done.empty()) return done;
    if (Act done = Merge(3); !done.empty()) return done;
    for (const auto& act : {&Gardener::SendWorker, &Gardener::FeedAnimals, &Gardener::CollectMoney})
        if (Act done = (this->*act)(); !done.empty()) return done;
    if (!isFull) return OpenChest();
    return {};
}
void Gardener::Play(float minutes) {
    const double end = Clock::Elapsed() + minutes * 60;
    double last = Clock::Elapsed();
    while (Clock::Elapsed() < end) {
        const Act act = Turn();
        if (!act.empty()) {
            ++diary.acts[act];
            play.Wait(BetweenActs);
            last = Clock::Elapsed();
            continue;
        }
        play.Wait(Looking);
        diary.useless += Looking;
        diary.longestUseless = std::max(diary.longestUseless, float(Clock::Elapsed() - last));
    }
    diary.minutes += minutes;
}
std::string Gardener::Sum() const {
    std::string text = std::to_string(int(diary.minutes)) + " min: level " +
                       std::to_string(QZUserModel::Player::Instance().curentLevel) + ", useless " +
                       std::to_string(int(diary.useless)) + " s (longest " + std::to_string(int(diary.longestUseless)) +
                       ")";
    for (const auto& [act, count] : diary.acts) text += "\n  " + act + " " + std::to_string(count);
    for (const auto& [panel, count] : diary.stuckIn) text += "\n  stuck in " + panel + " " + std::to_string(count);
    return text;
}
