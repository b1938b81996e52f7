/*
 * Plays the main goals one after another, as a player would, and checks that each is completed
 * once and pays what it promises. Quester turns a goal into things put on the board, drags, taps
 * and buttons; the test takes the first active goal, has it done, and demands progress before it
 * goes on. Listeners on the goals and the currencies keep the tally that is compared at the end. A
 * goal that Quester can't do is completed by a setting instead, and its type is noted.
 */
#include "board/Board.h"
#include "board/DrawnObject.h"
#include "definitions/Currencies.h"
#include "definitions/EconTypes.h"
#include "definitions/FogDefinition.h"
#include "definitions/MainGoalDefinition.h"
#include "definitions/MatchObjectDefinition.h"
#include "definitions/MatchRecipe.h"
#include "definitions/Price.h"
#include "definitions/Rewards.h"
#include "fog/Component_FogArea.h"
#include "objects/BuildObject.h"
#include "objects/LootBundle.h"
#include "objects/NPCObject.h"
#include "objects/ObstacleObject.h"
#include "objects/TimedJob.h"
#include "objects/WindCarried.h"
#include "objects/Worker.h"
#include "OnBoard.h"
#include "orders/OrderPage.h"
#include "persistence/Player.h"
#include "play/driver/GamePlay.h"
#include "quests/MainGoalsManager.h"

namespace {
using enum GameActionTypeID;

// Does what quests ask for, each by the way that the game has for it. Only what it is done with is put into its hands.
struct Quester {
    GamePlay play;
    struct Place {
        int x, y;
    };

    // Finds the corner of a free rectangle, trying the lowest cells first. If there is none, it
    // tidies the board and looks again; this ends because Tidy returns false once nothing is left
    // to remove, and then it throws.
    Place Room(int width, int height = 1) {
        const auto isHidden = [](const Cell& cell) { // by a house, or by what is asked for in it
            return std::ranges::any_of(DrawnObject::GetAllParts<NPCObject>(), [&](const Ref<NPCObject>& house) {
                const Vec2 off = cell.Center() - house->Thing().Position2D();
                // For a house at (10, 5) a cell centre at (11, 8) is hidden, being 1 aside and 3
                // above; one at (12, 8) is not.
                return std::abs(off.x) < 2 && off.y > 0 && off.y < 4;
            });
        };
        const auto isFree = [&](const Ref<Cell>& corner) {
            // Goes through the rectangle row by row: with a width of 2, i = 3 is the second cell
            // of the second row.
            for (int i = 0; i < width * height; ++i) {
                const Ref<Cell> cell =
                    Board::Current()->GetCell(corner->XIndex() + i % width, corner->YIndex() + i / width);
                if (!cell || !cell->EmptyAndAlive() || isHidden(*cell)) return false;
            }
            return true;
        };
        auto cells = Board::Current()->EmptyLivingCells();
        std::ranges::sort(cells, {}, [](const Ref<Cell>& cell) { return cell->Center().y; }); // nothing hides the first
        for (const Ref<Cell>& cell : cells)
            if (isFree(cell)) return {cell->XIndex(), cell->YIndex()};
        if (!Tidy()) throw std::logic_error("no room");
        return Room(width, height);
    }
    // What nobody needs any more hides what stands behind it. False: there was nothing.
    bool Tidy() {
        bool any = false;
        for (const Ref<DrawnObject>& thing : DrawnObject::GetCellObjectList())
            if (thing->OnLivingLand() && !thing->Part<NPCObject>()) {
                thing->DestroyDrawnObject(DeathReasonID::CheatUsed);
                any = true;
            }
        play.Wait(0.5f);
        return any;
    }
    void Put(const std::string& name, Place at) { play.Set(name, std::to_string(at.x) + "," + std::to_string(at.y)); }
    void TapAt(Place at) {
        // Walks a copy of the list, since destroying things at once could change the list under
        // the loop.
        for (const Ref<DrawnObject>& thing : std::vector(DrawnObject::GetAllDrawnObjects()))
            if (thing->Part<Component_WindCarried>()) thing->DestroyDrawnObject_Immediate(); // it may hang before it
        play.ClosePanels();
        play.TapCell(at.x, at.y);
    }
    DrawnObject& Thing(Place at) { return ThingOn(at.x, at.y); }

    // Lays the pieces in a row and drags the last onto its left neighbour. Three from x = 4 lie on
    // 4, 5 and 6, and 6 is dragged to 5.
    void Merge(const std::string& name, int count = 3) {
        Tidy();
        const Place at = Room(count);
        for (int i = 0; i < count; ++i) Put(name, {at.x + i, at.y});
        play.Wait(0.2f);
        play.ClosePanels();
        play.DragCell(at.x + count - 1, at.y, at.x + count - 2, at.y);
        play.Hurry(2.5f);
    }
    // Tries three ways in order: a building site if the name has a "Fake", then the first recipe
    // with this output, and last a tap on the thing whose name ends in 4 instead, so "A1" comes
    // from "A4".
    void Make(const std::string& name) {
        if (MatchObjectDefinition::ContainsKey(name + "Fake"))
            return Work(name + "Fake", "WorldUI_BuildDelayModal/sendButton");
        for (const MatchRecipe* recipe : Table<MatchRecipe>::All())
            if (recipe->GetOutputName() == name) return Merge(recipe->Key());
        Tidy();
        const Place bed = Room(1);
        Put(name.substr(0, name.size() - 1) + "4", bed);
        play.Wait(0.5f);
        TapAt(bed);
        play.Wait(1);
    }
    // Sends a worker to it.
    void Work(const std::string& name, const std::string& button) {
        const MatchObjectDefinition& kind = *MatchObjectDefinition::GetDefinition(name);
        Tidy();
        // The room must fit the whole thing, which may cover several cells; its corner is also the
        // cell that is tapped and fed.
        Place at = Room(kind.WidthInTiles, kind.HeightInTiles);
        Put(name, at);
        play.Wait(0.5f);
        const Ref<DrawnObject> thing = Thing(at);
        if (const Ref<BuildObject> site = thing->Part<BuildObject>())
            while (!site->IsCanBuild()) { // it lacks what it is built of
                // The food is the seventh of the same letter: a site whose name starts with B is
                // given "B7", one piece a round, until it can be built.
                const std::string food = name.substr(0, 1) + "7";
                const Place beside = Room(1);
                Put(food, beside);
                play.Wait(0.3f);
                play.ClosePanels();
                play.DragCell(beside.x, beside.y, at.x, at.y);
                play.Wait(1);
            }
        // An obstacle may take several rounds, so it is worked on until it is gone. Anything else
        // is left after one round. The energy is filled up each time, so that no round fails for
        // want of it.
        while (thing) {
            play.Set("Energy", "80");
            TapAt(at);
            play.Wait(0.5f);
            if (!thing) return; // it was just going
            play.Tap(button);
            play.Wait(0.5f);
            // Shortens the job so that the test needn't wait for it. There may be none, or the
            // thing may have gone with the button.
            if (const Ref<TimedJob> job = thing ? TimedJob::Of(*thing) : nullptr) job->Shorten(100000);
            play.Hurry(3.5f);
            // Loot that lies ready needs a tap of its own.
            if (thing && thing->Part<LootBundle>() && thing->Part<LootBundle>()->HasLoot()) play.TapCell(at.x, at.y);
            play.Wait(1);
            if (thing && !thing->Part<ObstacleObject>()) return;
        }
    }
    void ClearFog(const std::string& name) {
        const Ref<Component_FogArea> area = Component_FogArea::Of(ToFogGroupID(name));
        const MainFogDefinition& row = *MainFogDefinition::GetDefinition(ToFogGroupID(name));
        // Only raises the level; a player who is already higher keeps his.
        if (QZUserModel::Player::Instance().curentLevel < row.Level) play.Set("level", std::to_string(row.Level));
        play.Set("MagicWand", std::to_string(row.Count));
        play.Wait(1);
        play.ClosePanels();
        play.TapCell(area->Covered().front().first, area->Covered().front().second);
        play.Wait(0.5f);
        play.Tap("WorldUI_ClearFog/clearButton");
        play.Hurry(5);
    }
    void FillOrder() {
        // Orders come from neighbours, so there must be at least one house.
        if (DrawnObject::GetAllParts<NPCObject>().empty()) Make("NPC_A");
        play.Set("goods", "50");
        for (int seconds = 0; seconds < 100; ++seconds) {
            for (const Ref<OrderPage>& page : OrderPage::OrderPages()) {
                // These are separate questions, not alternatives: the state is read anew each
                // time, so one order can be started, shortened and received in the same pass. If
                // receiving fails, the next round tries again, up to a hundred times.
                if (page->State() == OrderStateID::Init) page->ToProduct(false);
                if (page->make.Running()) page->make.Shorten(100000);
                if (page->State() == OrderStateID::Finished && page->Receive(false)) return;
            }
            play.Hurry(1);
        }
        throw std::logic_error("nobody asks for anything");
    }
    void TapThing(const std::string& name) {
        Tidy();
        const Place at = Room(1);
        Put(name, at);
        play.Wait(0.3f);
        TapAt(at);
        play.Wait(0.5f);
    }

    // One step towards it. False: the game has no way yet.
    bool Do(const MainGoals& goal) {
        const std::string target = goal.GoalDefinition->ObjectTargetPrefabName;
        switch (goal.GoalType()) {
        case Create:
            Make(target);
            return true;
        case Match:
            Merge(target.empty() ? "A1" : target);
            return true;
        case Match5Plus:
            Merge("A1", 5);
            return true;
        // Needs its full name, because the method ClearFog hides the enumerator here.
        case GameActionTypeID::ClearFog:
            ClearFog(target);
            return true;
        case CompleteOrder:
            FillOrder();
            return true;
        case OpenChest:
            TapThing(target.empty() ? "CH1_A" : target);
            play.Tap("UIPanel_OpenChest/btn_Buy");
            play.Hurry(3);
            return true;
        // One tree serves all three, since Work sends the worker again until the tree is gone.
        case KillTree:
        case HitTree:
        case UseWorker:
            Work("OB1_TT", "WorldUI_ObstacleClear/FreeButton");
            return true;
        case UseMine:
            Work(target + "1", "WorldUI_MineCollect/FreeButton");
            return true;
        case UseMonument:
            Work(target, "WorldUI_CastleCollect/FreeButton");
            return true;
        case CoinCollect:
            TapThing("Soft3");
            return true;
        case CoinSpend:
            play.Set("Coins", "30");
            // A charge that fails counts as no way, and the test then finds CoinSpend among the
            // skipped types.
            return PrefabItem("Coins", 30).Charge(EnumEconSpendType::BUY_ITEM);
        case CollectIngredient:
            TapThing(target.empty() ? "PR_A5" : target);
            return true;
        default:
            return false;
        }
    }
};

TEST(QuestLine, IsPlayedFromTheFirstToTheLast) {
    Quester player;
    GamePlay& play = player.play;
    play.Boot();
    Worker::AddWorkers();
    std::map<std::string, int> done;
    std::map<CurrencyID, int> promised, paid;
    // Connected before the first goal is done, so that no completion is missed. Rewards that are
    // no currency are left out, as the other listener sees only currencies.
    MainGoalsManager::OnComplete->Connect([&](MainGoals& goal) {
        ++done[goal.GoalID];
        for (const RewardItem& reward : MainGoalsManager::RewardsOf(goal))
            if (const CurrencyID id = UIHelper::GetCurrencyIDByString(reward.PrefabName); id != CurrencyID::NONE)
                promised[id] += reward.Num;
    });
    Currencies::OnEarned->Connect([&](CurrencyID id, int amount, EnumEconEarnType from) {
        // Other income, such as coins picked up on the board, must not be mixed with the rewards.
        if (from == EnumEconEarnType::UI_COLLECT) paid[id] += amount;
    });
    std::set<GameActionTypeID> skipped;
    const auto count = std::ranges::count_if(Table<MainGoalDefinition>::All(), [](const MainGoalDefinition* row) {
        return !row->IsEventNpcGoal() && row->GoalID != "515_OpenChest_CH_NPC"; // a lesson brings it
    });
    // Counts different goals, so one completed twice doesn't end the loop early; that is checked
    // afterwards. Long goals are moved on to three before their end: one of 50 that stands at 1
    // jumps to 47, while one of 3 stays at 1.
    while (int(done.size()) < count) {
        const MainGoalsManager::Goals goals = MainGoalsManager::GetActiveGoals();
        if (goals.empty()) { // the next ones wait for the player's level
            play.Set("level", std::to_string(QZUserModel::Player::Instance().curentLevel + 1));
            play.Wait(1);
            continue;
        }
        const Ref<MainGoals> goal = goals.front();
        const std::string id = goal->GoalID;
        SCOPED_TRACE(id);
        const int before = goal->TimesDoneSoFar;
        play.Hurry(2); // a new level is celebrated
        play.ClosePanels();
        if (!player.Do(*goal)) {
            skipped.insert(goal->GoalType());
            play.Set("quest", id);
        }
        play.Wait(0.1f);
        // Without progress the same goal would come up again for ever, so the test stops here.
        ASSERT_TRUE(MainGoalsManager::IsHistory(id) || goal->TimesDoneSoFar > before);
        // The middle of a long one is like its beginning.
        if (!MainGoalsManager::IsHistory(id))
            goal->TimesDoneSoFar = std::max(goal->TimesDoneSoFar, goal->TimesToComplete - 3);
    }
    // Exactly these two have no way in Do. A new type without one fails here, and so does one of
    // these once it gets its own way.
    EXPECT_THAT(skipped, testing::UnorderedElementsAre(PurchaseInMarket, UserName));
    for (const auto& [id, times] : done) EXPECT_EQ(times, 1) << id;
    EXPECT_EQ(paid, promised);
}
} // namespace
