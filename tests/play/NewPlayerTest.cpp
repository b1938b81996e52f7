#include "board/Board.h"
#include "board/DrawnObject.h"
#include "board/Placement.h"
#include "definitions/CategoryID.h"
#include "definitions/Currencies.h"
#include "definitions/MatchObjectDefinition.h"
#include "engine/Screen.h"
#include "fog/Component_FogArea.h"
#include "foundation/Game.h"
#include "objects/Component_ArrowTip.h"
#include "objects/LootBundle.h"
#include "objects/NPCObject.h"
#include "objects/ObstacleObject.h"
#include "objects/TimedJob.h"
#include "objects/Worker.h"
#include "orders/OrderPage.h"
#include "persistence/Player.h"
#include "play/driver/GamePlay.h"
#include "play/driver/RingSolver.h"
#include "quests/MainGoalsManager.h"
#include "rings/UIPanel_RingGame.h"
#include "tutorial/GuideViews.h"
#include "tutorial/UI_TutorManager.h"
#include "ui/UIManager.h"

namespace {
// Somebody who has never played. He does what the hand shows, answers what he is asked, and in between uses what lies
// about: all by taps and drags, and never for money.
struct Newcomer {
    GamePlay play;
    RingSolver rings;
    std::vector<std::string> lessons; // as they came
    double played = 0;                // seconds
    double lastAct = 0;               // when he last could do something
    int gemsSpent = 0;
    bool isKilled = false; // at the start of each step
    std::set<std::string> kills;
    bool isHasty = false; // leaves puzzles, and waits for nobody

    explicit Newcomer(std::uint64_t seed) : play("first", seed) {
        play.stories = true;
        play.Boot();
        Watch();
    }
    void Watch() {
        Currencies::OnSpent->Connect(
            [this](CurrencyID id, int amount, EnumEconSpendType, const MatchObjectDefinition*) {
                if (id == CurrencyID::Premium) gemsSpent += amount;
            });
    }
    static int Level() { return QZUserModel::Player::Instance().curentLevel; }
    void Wait(float seconds) {
        play.Wait(seconds);
        played += seconds;
    }

    // One thing, or a moment of looking.
    void Act() {
        const std::string lesson = UI_TutorManager::Running();
        if (!lesson.empty() && (lessons.empty() || lessons.back() != lesson)) lessons.push_back(lesson);
        const bool did = !lesson.empty() ? DoLesson() : UIManager::HasUI() ? Answer() : Use();
        if (did) lastAct = played;
        for (int moments = did ? 7 : 3; moments > 0; --moments) {
            Wait(0.1f);
            if (isKilled) KillInNewStep();
        }
    }
    void KillInNewStep() {
        const std::string& lesson = UI_TutorManager::Running();
        if (lesson.empty() || !kills.insert(lesson + play.Value("lesson.step")).second) return;
        play.Kill();
        Watch();
    }
    bool DoLesson() {
        if (const auto way = UI_HandControl::Way(); !way.empty()) {
            play.Drag(way);
            return true;
        }
        for (const char* button : {"GuideText/btn_Ok", "GuideText/button"})
            if (WidgetRoot::Find(button)) {
                play.Tap(button);
                return true;
            }
        return false;
    }
    bool Answer() {
        const std::string panel = UIManager::OpenPanels().front()->PrefabName();
        if (panel == "UIPanel_RingGame" && !(isHasty && WidgetRoot::Find("UIPanel_RingGame/btn_Close")))
            return TurnRing();
        const bool isForMoney = panel == "UIPanel_Market" || panel == "UIPanel_Bag" ||
                                panel == "UIPanel_Orders_TipPanel" ||
                                (panel == "UIPanel_Orders" && !OrderPage::AnyReady());
        for (const std::string button : {"btn_Buy", "btn_OK", "btn_Make", "btn"})
            if (!isForMoney && WidgetRoot::Find(panel + "/" + button)) {
                play.Tap(panel + "/" + button);
                return true;
            }
        play.Press(Input::Key::Back);
        return true;
    }

    bool TurnRing() {
        const auto board = WidgetRoot::Find("UIPanel_RingGame/levelTran");
        const RingButtonGame::RingGame& game = UIManager::TryGetUI<UIPanel_RingGame>()->Game();
        if (game.PartsLeft() == 0 || rings.IsFalling(game)) return false;
        std::vector<PixelPoint> way;
        for (const Vec2 at : rings.Next(game)) way.push_back(board->centre + at * board->unit.y);
        if (!way.empty()) play.Drag(way);
        return !way.empty();
    }

    // ---- Without a guide

    using Things = std::vector<Ref<DrawnObject>>;
    // What he touched often he leaves alone for some minutes: something may hide it.
    Things Mine() {
        if (played > forgets) {
            touched.clear();
            forgets = played + 300;
        }
        Things things = DrawnObject::GetCellObjectList();
        std::erase_if(things, [&](const auto& thing) {
            return !thing->OnLivingLand() || !thing->Idle() || touched[thing->Guid()] > (thing->CanDrag() ? 3 : 20);
        });
        return things;
    }
    std::map<std::uint64_t, int> touched;
    double forgets = 0;
    void Tap(const DrawnObject& thing) {
        ++touched[thing.Guid()];
        play.TapCell(thing.GetMetaCell().X(), thing.GetMetaCell().Y());
    }
    bool Ask(const DrawnObject& thing, const std::string& button) {
        Tap(thing);
        Wait(0.4f);
        if (!WidgetRoot::Find(button)) return false;
        play.Tap(button);
        return true;
    }

    bool Use() {
        if (!isHasty && played - lastAct < 1.5) return false; // he looks first whether anything comes
        return Take() || FillOrders() || Merge() || LiftFog() || Work() || TakeMoney();
    }
    bool TakeMoney() {
        for (const Ref<DrawnObject>& thing : Mine())
            if (thing->OriginalDefinition()->HasCategory("currency") || thing->GetPrefabName() == "Worker1") {
                Tap(*thing);
                return true;
            }
        return false;
    }
    // What is ready to be taken up.
    bool Take() {
        for (const Ref<DrawnObject>& thing : Mine()) {
            const MatchObjectDefinition& kind = *thing->OriginalDefinition();
            const std::string name = thing->GetPrefabName();
            const Ref<LootBundle> loot = thing->Part<LootBundle>();
            const bool isDish = name.starts_with("RC_");
            const bool isFull = loot && loot->HasShowLoot();
            const bool isMoney = kind.CanCollect && !kind.Matchable();
            const Ref<Component_ArrowTip> arrow = thing->Part<Component_ArrowTip>();
            const bool isPointedAt = arrow && arrow->HasGuideArrow() && kind.HasCategory("currency");
            if (!isDish && !isFull && !isMoney && !isPointedAt && !kind.IsChest()) continue;
            Tap(*thing);
            Wait(0.4f);
            return true;
        }
        return false;
    }
    // Three that touch: he drags one onto the next, or first brings them together.
    bool Merge() {
        std::map<std::string, Things> kinds;
        for (const Ref<DrawnObject>& thing : Mine())
            if (thing->CanDrag() && thing->OriginalDefinition()->Matchable())
                kinds[thing->GetPrefabName()].push_back(thing);
        for (auto& [name, things] : kinds) {
            if (things.size() < 3) continue;
            const auto beside = [](const DrawnObject& a, const DrawnObject& b) {
                return std::abs(a.GetMetaCell().X() - b.GetMetaCell().X()) +
                           std::abs(a.GetMetaCell().Y() - b.GetMetaCell().Y()) ==
                       1;
            };
            for (const Ref<DrawnObject>& one : things)
                for (const Ref<DrawnObject>& two : things)
                    if (beside(*one, *two))
                        for (const Ref<DrawnObject>& third : things)
                            if (!(third == one) && !(third == two)) return Drag(*third, one->GetMetaCell());
            for (const Ref<DrawnObject>& one : things)
                for (const auto& [x, y] : {std::pair(1, 0), {0, 1}, {-1, 0}, {0, -1}}) {
                    const MetaCell free(one->GetMetaCell().X() + x, one->GetMetaCell().Y() + y, 1, 1);
                    if (free && free.MeetsRequirements(false, false, true))
                        return Drag(things.front() == one ? *things.back() : *things.front(), free);
                }
        }
        return false;
    }
    bool Drag(const DrawnObject& thing, const MetaCell& to) {
        ++touched[thing.Guid()];
        const MetaCell from = thing.GetMetaCell();
        if (std::abs(from.X() - to.X()) + std::abs(from.Y() - to.Y()) > 12) return false; // out of sight
        play.DragCell(from.X(), from.Y(), to.X(), to.Y());
        Wait(1);
        return true;
    }
    bool FillOrders() {
        for (const Ref<OrderPage>& page : OrderPage::OrderPages()) {
            const Ref<NPCObject> npc = page->GetProducter();
            if (!npc || !page->IsReady()) continue;
            Tap(npc->Thing());
            return true;
        }
        return false;
    }
    bool Work() {
        if (Worker::IdleCount() == 0) return false;
        for (const Ref<DrawnObject>& thing : Mine()) {
            const Ref<TimedJob> job = TimedJob::Of(*thing);
            if (job && job->Running()) continue;
            if (thing->GetPrefabName().ends_with("Fake") && Ask(*thing, "WorldUI_BuildDelayModal/sendButton"))
                return true;
            if (const auto tree = thing->Part<ObstacleObject>(); tree && !tree->ProgressEmpty())
                if (Ask(*thing, "WorldUI_ObstacleClear/FreeButton")) return true;
        }
        return false;
    }
    bool LiftFog() {
        for (const Ref<Component_FogArea>& area : Component_FogArea::All()) {
            if (!area->IsVisible() || area->IsGoing() || area->PremiumLand() > 0) continue;
            play.TapCell(area->Covered().front().first, area->Covered().front().second);
            Wait(0.5f);
            if (!WidgetRoot::Find("WorldUI_ClearFog/clearButton")) continue;
            play.Tap("WorldUI_ClearFog/clearButton");
            Wait(4);
            return true;
        }
        return false;
    }
};

void ExpectLedTo(Newcomer& player, int level) {
    while (Newcomer::Level() < level && player.played < 3600 && player.played - player.lastAct < 90) player.Act();
    EXPECT_EQ(Newcomer::Level(), level) << "after " << player.played << " s, in " << player.play.State().ToText();
    EXPECT_EQ(player.gemsSpent, 0);
}

TEST(NewPlayer, IsLedFromTheFirstStartToLevelSix) {
    Newcomer player(1);
    ExpectLedTo(player, 6);
    EXPECT_THAT(player.lessons,
                testing::IsSupersetOf({"RingLevel", "NewStart", "RingLevel2", "Dialog1End", "CollectOrder",
                                       "UnlockOrder", "MakeOrder", "ClickOrder2", "FirstChest"}));
}

// The game ends in each step of each lesson, and he begins it again.
TEST(NewPlayer, GoesOnWhereTheGameEnded) {
    Newcomer player(2);
    player.isKilled = true;
    ExpectLedTo(player, 3);
    EXPECT_GT(player.kills.size(), 15u);
    EXPECT_THAT(player.lessons, testing::IsSupersetOf({"Dialog1End", "FiveToTwo", "CollectOrder", "MakeOrder"}));
}

// He leaves all puzzles, and touches whatever he likes between the lessons.
TEST(NewPlayer, MayLeaveWhatHeDoesntLike) {
    Newcomer player(3);
    player.isHasty = true;
    ExpectLedTo(player, 3);
}
} // namespace
