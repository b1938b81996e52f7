/*
 * Audits what the player owns by double entry: Look takes a snapshot (Books), compares it with the
 * previous one plus what the game's signals reported in between, and then makes it the new
 * baseline. Hear connects those signals, which fill flow, used, learnt and came and mark the frame
 * of the last cause. FrameEnds looks every 30 frames during play, and a save made while a level
 * loads looks as well. Each save also refreshes the saved books, from which the next run starts.
 * Lacks and open orders outlive a look, since goods may still be on their way.
 */
#include "play/driver/Ledger.h"
#include "board/Board.h"
#include "board/DrawnObject.h"
#include "bridge/local/ServiceMemory.h"
#include "bridge/local/ServiceSettings.h"
#include "definitions/BringSceneRewards.h"
#include "definitions/Currencies.h"
#include "definitions/GameActionHandler.h"
#include "definitions/LiveEvent.h"
#include "definitions/LvDefinition.h"
#include "definitions/MainGoalDefinition.h"
#include "definitions/MatchObjectDefinition.h"
#include "definitions/RewardTrack.h"
#include "foundation/Game.h"
#include "objects/LootBundle.h"
#include "persistence/Commit.h"
#include "persistence/ObjectRecord.h"
#include "persistence/Player.h"
#include "play/driver/Chronicle.h"
#include "purchases/InnerMetrics.h"
#include "purchases/OrderBook.h"
#include "quests/MainGoalsManager.h"
#include "quests/UIPanel_DialogAbout.h"

namespace {
constexpr int LookEvery = 30;      // frames
// With a look every 30 frames, a thing may be missing from both board and owed goods for about 300
// frames of play in its area.
constexpr int Patience = 10;       // looks until what is on its way must have come
constexpr int OrderPatience = 120; // until the store's goods must have come
constexpr int CauseLasts = 600;    // frames, as nobody does anything while the device sleeps

constexpr std::pair<CurrencyID, const char*> Money[] = {{CurrencyID::Emblems, "coins"},
                                                        {CurrencyID::Premium, "gems"},
                                                        {CurrencyID::Energy, "energy"},
                                                        {CurrencyID::MagicWand, "light"}};

// Offers and golden finds that stand on the land, and go when their time is over.
bool GoesByItself(const std::string& name) {
    // CompareThings forgets a lack of these at once, so their going is never told as a loss.
    return name.starts_with("CH_EnergyPlot") || name.starts_with("BalloonCase") || name.starts_with("SSS_");
}
// Also neighbours, of whom there is one each.
bool ComesByStory(const std::string& name) {
    // These are exempt from the check for things that came out of nothing, but not from the one
    // for losses.
    if (name == "Air_Balloon" || name.starts_with("SSS_")) return true;           // brings what is owed; a golden find
    const bool isNeighbour = name.starts_with("NPC_") || name.starts_with("EN_"); // at home, or on an island
    return DrawnObject::GetDefObject(name).size() == 1 && (isNeighbour || DrawnObject::IsUnique(name));
}
bool IsThing(const std::string& name) {
    // Keeps currencies out of the owed things, as a balance of things has no use for them.
    return MatchObjectDefinition::ContainsKey(name) && !Rewards::IsForReceiver(name) &&
           UIHelper::GetCurrencyIDByString(name) == CurrencyID::NONE;
}
// When an event is over: jokers and helpers go home from its island as they are, and money as a tap would bring it.
std::pair<std::string, int> AtHome(const std::string& name) {
    // The money names must match the prefab names of arriving rewards, because EndTurns looks them
    // up in came. A booster counts as 1, a coin thing of strength 5 as 5 coins.
    const auto* kind = MatchObjectDefinition::GetDefinition(name);
    if (kind && kind->HasCategory("booster")) return {name, 1};
    if (kind && kind->HasCategory("currency"))
        for (const auto& [category, money] : {std::pair("coins", "coins"), {"gems", "gems"}, {"mana", "magicwand"}})
            if (kind->HasCategory(category)) return {money, int(kind->Strength)};
    // A count of 0 tells WriteArea that the thing has no worth to take home.
    return {};
}
int Experience(const RewardItem& reward) {
    return Text::SameLetters(reward.PrefabName, "experience") ? reward.Num : 0;
}
} // namespace

void Ledger::Books::Write() {
    WriteMoney();
    // Without a board the area's entry stays as it was copied from the earlier books.
    if (Board::Current()) WriteArea();
    WriteOwed();
    quests.clear();
    for (const MainGoalDefinition* quest : Table<MainGoalDefinition>::All())
        if (MainGoalsManager::IsHistory(quest->GoalID)) quests.insert(quest->GoalID);
    WritePrizes();
    orders.clear();
    for (const auto& [token, order] : OrderBook::Instance().Orders())
        if (OrderBook::Instance().IsGiven(token)) orders.insert(token);
    purchases = InnerMetrics::Instance().NumPurchasesMade;
}
void Ledger::Books::WriteMoney() {
    for (const auto& [id, name] : Money) money[id] = Currencies::GetCurrencyAmount(id);
    const QZUserModel::Player& player = QZUserModel::Player::Instance();
    experience = player.curentExperience;
    // Adds the cost of all finished levels, so that a level-up is no drop. At level 3 with 50
    // points, and rows of 100 and 200, the sum is 350.
    for (int level = 1; level < player.curentLevel; ++level)
        if (const LvDefinition* row = LvDefinition::GetDefinition(level)) experience += row->RequireExperience;
}
void Ledger::Books::WriteArea() {
    Things& here = areas[Game::CurrentLevelID()];
    const LiveEvent* event = LiveEvent::In(Game::CurrentLevelID());
    // Starts empty at each look. An empty key means that no event runs here, and EndTurns passes
    // over such a turn.
    Turn& turn = turns[Game::CurrentLevelID()] = {};
    if (event) turn = {event->Key(), event->when.end, {}};
    here.clear();
    inside.clear();
    for (const SaveData_DrawnObject& thing : DrawnObject::GetSaveDataForAllDrawnObjects()) {
        ++here[thing.prefabName];
        if (const auto [name, count] = AtHome(thing.prefabName); event && count > 0) turn.worth[name] += count;
        // Loot is counted as if it lay on the land, so opening a bundle moves its content without
        // changing the count. The separate count in inside lets CompareThings excuse loot that
        // arrives within a new thing.
        if (thing.customLoot)
            for (const std::string& name : thing.customLoot->lootPrefabNames) {
                if (!MatchObjectDefinition::ContainsKey(name)) continue; // a balloon's dew is a number
                ++here[name];
                ++inside[name];
            }
    }
    // What found no room on an island waits for that island.
    if (event)
        for (const BundleItem& item : BringSceneRewards::Instance().GetRewardsByTarget(Rewards::CurrentArea()))
            here[item.PrefabName] += item.Num;
}
// A thing that waits for room is neither lost nor on the board. Counted here, it cancels out when
// it moves from one to the other.
void Ledger::Books::WriteOwed() {
    owed.clear();
    for (const RewardTargetType area : {RewardTargetType::Garden, RewardTargetType::Zoo})
        for (const BundleItem& item : BringSceneRewards::Instance().GetRewardsByTarget(area))
            owed[item.PrefabName] += item.Num;
    for (const auto& [id, rewards] : BringSceneRewards::Instance().UIRewardInfo)
        for (const auto& reward : rewards.list)
            if (IsThing(reward.name)) owed[reward.name] += reward.count;
}
void Ledger::Books::WritePrizes() {
    prizes.clear();
    for (const Chronicle::Track& one : Chronicle::Tracks()) {
        Prizes& here = prizes[one.name];
        // The points show Compare whether the track began anew, in which case fewer taken prizes
        // are no fault.
        here.points = one.points;
        for (const RewardTrack::Row row : {RewardTrack::Free, RewardTrack::Pass})
            for (std::size_t step = 0; step < one.track->taken[row].size(); ++step)
                if (one.track->taken[row][step])
                    here.taken.insert(std::to_string(step + 1) + (row == RewardTrack::Free ? "" : " of the pass"));
    }
}

void Ledger::RunBegins() {
    // What happened after the last save is dropped, as the new run must continue from the saved
    // state.
    before = saved;
    flow.clear();
    used.clear();
    missing.clear();
    came.clear();
    learnt = 0;
    // Puts the last cause just out of reach, so a cause from the run before excuses nothing in
    // this one.
    lastCause = frames - CauseLasts;
    Hear();
}
void Ledger::Hear() {
    AutoCommit::OnSaved->Connect([this] {
        if (play.isChangingDevice) return;
        if (Game::State() == GameStateID::LoadLevelRealy) Look(); // what happened until he leaves belongs to this area
        // Write renews only the current area, so the copy must come first to bring along the
        // others.
        saved = before; // with areas that he left while nothing could be saved
        saved.Write();
    });
    Currencies::OnEarned->Connect([this](CurrencyID id, int amount, EnumEconEarnType) { flow[id] += amount; });
    const auto because = [this] { lastCause = frames; };
    Currencies::OnSpent->Connect([=, this](CurrencyID id, int amount, EnumEconSpendType, const MatchObjectDefinition*) {
        flow[id] -= amount;
        because();
    });
    Rewards::OnArrived->Connect([=, this](const RewardItem& reward, const Rewards::From&) {
        // Only what arrived adds experience; a reward that is merely owed hasn't changed the
        // player's total yet.
        learnt += Experience(reward);
        came[reward.PrefabName] += reward.Num;
        isGiven = true;
        because();
    });
    Rewards::OnOwed->Connect([=, this](const RewardItem& reward, const Rewards::From&) {
        came[reward.PrefabName] += reward.Num;
        isGiven = true;
        because();
    });
    GameActionHandler::OnAction->Connect([=](const GameAction& action) {
        // Creating a thing is an effect. If it counted as a cause, every thing made by an action
        // would excuse itself.
        const bool isEffect = action.type == GameActionTypeID::Create || action.type == GameActionTypeID::CreatePiece;
        if (!isEffect) because();
    });
    UIPanel_DialogAbout::onDialogFinish->Connect([=](const std::string&) { because(); });
    LiveEvent::OnChanged->Connect([this](EventTypeID type) {
        if (!LiveEvent::Of(type)) EndTurns();
    });
    DrawnObject::OnTapped->Connect([=](DrawnObject&) { because(); });
    DrawnObject::OnObjectDestroy->Connect([=, this](DrawnObject& thing) {
        const DeathReasonID reason = thing.DeathReason();
        // Not counted as used, so the thing must turn up elsewhere in the books or it becomes a
        // lack.
        if (reason == DeathReasonID::None || reason == DeathReasonID::Error) return; // it must be somewhere
        ++used[thing.GetPrefabName()];
        if (const auto cargo = thing.Part<LootBundle>(); cargo && reason == DeathReasonID::LifeTimedOut)
            for (const std::string& name : cargo->PrefabLoot) ++used[name]; // nobody took it
        because();
    });
    DrawnObject::OnMerged->Connect([=, this](const DrawnObject::Merge& merge) {
        // Five give two, three give one, and the others stay.
        int due = merge.inputs / 5 * 2 + merge.inputs % 5 / 3;
        // What is made enters used with a minus, which cancels its appearance on the board. Nine
        // inputs are due 9 / 5 * 2 + 4 / 3 = 3 results.
        for (const Ref<DrawnObject>& made : merge.outputs)
            if (made && due-- > 0) --used[made->GetPrefabName()];
        // If only two of three due results found a place, one remains here and is expected among
        // the owed goods.
        used[merge.outputName] -= due; // owed
        // Inputs that stay are taken back out of used: of nine, 9 % 5 % 3 = 1.
        used[merge.kind->PrefabName] -= merge.inputs % 5 % 3;
    });
}

// What is of worth on an island goes home when its event ends. That one may go on, as the clock was wrong.
void Ledger::EndTurns() {
    const auto isGone = [](const auto& one) { return !one.second.key.empty() && !LiveEvent::In(one.first); };
    for (const auto& one : before.turns) {
        const auto& [island, turn] = one;
        // Only a turn whose end has passed by the clock must have sent its worth home. The check
        // relies on came, which holds a single frame, so the goods have to arrive in the frame in
        // which the event ends.
        if (!isGone(one) || play.isChangingDevice || TimerService::UtcNow() < turn.end) continue;
        for (const auto& [name, count] : turn.worth)
            if (came[name] < count) Tell("left on " + island + ": " + std::to_string(count - came[name]) + " " + name);
    }
    // Also forgets the turns passed over above, and in both books, so that none is judged a second
    // time.
    for (Books* books : {&before, &saved}) std::erase_if(books->turns, isGone);
}

void Ledger::FrameEnds() {
    came.clear();
    // Stays set until the next look, even if the change of device is finished long before it.
    wasElsewhere |= play.isChangingDevice;
    if (++frames % LookEvery == 0 && Game::State() == GameStateID::InLevel && !play.isChangingDevice) Look();
}
void Ledger::Look() {
    // Starts from a copy, since Write leaves the areas where he isn't untouched.
    Books now = before;
    now.Write();
    // Signals of this device can't explain what was done on another, so exact sums are no use
    // here. With no money in the books there is no baseline yet, and the first look only records.
    if (std::exchange(wasElsewhere, false))
        CompareDevices(now);
    else if (!before.money.empty())
        Compare(now);
    before = std::move(now);
    flow.clear();
    used.clear();
    learnt = 0;
    isGiven = false;
}

// On the way more may have come, and what was built be finished; nothing is gone.
void Ledger::CompareDevices(const Books& now) {
    for (const auto& [id, name] : Money)
        if (const auto was = before.money[id]; now.money.at(id) < was)
            Tell("lost on the way to another device: " + std::to_string(was - now.money.at(id)) + " " + name);
    if (now.experience < before.experience) Tell("lost on the way to another device: experience");
    for (const std::string& quest : before.quests)
        if (!now.quests.contains(quest)) Tell("lost on the way to another device: quest " + quest + " was done");
    ComparePurchases(now);
}

void Ledger::Compare(const Books& now) {
    const auto change = [](std::string_view what, std::int64_t was, std::int64_t is) {
        return std::string(what) + " " + std::to_string(was) + " -> " + std::to_string(is);
    };
    // With 100 coins before, 20 earned and 50 spent, exactly 70 are due; more is told as well as
    // less.
    for (const auto& [id, name] : Money)
        if (const auto due = before.money[id] + flow[id]; due != now.money.at(id))
            Tell("changed without cause: " + change(name, due, now.money.at(id)));
    if (before.experience + learnt != now.experience)
        Tell("changed without cause: " + change("experience", before.experience + learnt, now.experience));
    for (const std::string& quest : before.quests)
        if (!now.quests.contains(quest)) Tell("lost: quest " + quest + " was done");
    // A finished quest may bring things, so this must be set before CompareThings asks for the
    // last cause.
    if (before.quests != now.quests) lastCause = frames;
    for (const auto& [track, is] : now.prizes) {
        const auto was = before.prizes.find(track);
        if (was == before.prizes.end() || is.points < was->second.points) continue; // a new turn
        for (const std::string& prize : was->second.taken)
            if (!is.taken.contains(prize)) Tell("can be had again: prize " + prize + " of " + track);
        // A newly taken prize must have caused at least one reward, arrived or owed, since the
        // last look.
        if (is.taken.size() > was->second.taken.size() && !isGiven) Tell("lost: a prize of " + track);
    }
    ComparePurchases(now);
    CompareThings(now);
}
// What was paid comes, and once.
void Ledger::ComparePurchases(const Books& now) {
    for (const std::string& token : before.orders)
        if (!now.orders.contains(token)) Tell("lost: something that was paid for");
    // Both counts must grow alike: one more order handed out without a purchase gives "paid 1
    // times, given 0 times".
    const int due = int(now.orders.size()) - int(before.orders.size()), came = now.purchases - before.purchases;
    if (due != came) Tell("paid " + std::to_string(due) + " times, given " + std::to_string(came) + " times");
    // Only looks at home and online use up the patience for an order, as canCome adds 1 or 0.
    const bool canCome = Game::InAHomeArea() && !ServiceSettings::IsOffline();
    std::map<std::string, int> waiting;
    for (const Json& order : ServiceMemory::Get("orders").Items())
        if (const std::string token = order["token"].ToText(); !order.GetBool("consumed"))
            if (const int looks = waiting[token] = open[token] + canCome; looks == OrderPatience)
                Tell("paid and never given: product " + order["id"].ToText());
    // Built anew at each look, so orders that were consumed drop out together with their counts.
    open = std::move(waiting);
}
void Ledger::CompareThings(const Books& now) {
    const std::string& area = Game::CurrentLevelID();
    const auto last = before.areas.find(area);
    std::map<std::string, Lack>& lacks = missing[area];
    // On a first visit, or in a new turn of an event, there is nothing to compare with, and old
    // lacks no longer apply.
    if (last == before.areas.end() || before.turns[area].key != now.turns.at(area).key) return lacks.clear();
    // Used plus present minus former, owed goods included, is 0 if all is explained: of five, two
    // used and three left give 2 + 3 - 5. One that vanished unexplained gives -1.
    Things balance = used;
    for (const auto& [name, lack] : lacks) balance[name] += 0; // they may still come
    for (const auto& [name, count] : now.areas.at(area)) balance[name] += count;
    for (const auto& [name, count] : now.owed) balance[name] += count;
    for (const auto& [name, count] : last->second) balance[name] -= count;
    for (const auto& [name, count] : before.owed) balance[name] -= count;
    for (const auto& [name, count] : balance) {
        Lack& lack = lacks[name];
        lack.count += count;
        // A new bundle with three things inside raises their count by three, which is allowed even
        // without a cause.
        const int grown = now.inside.contains(name) ? now.inside.at(name) - before.inside[name] : 0;
        if (lack.count > std::max(0, grown) && !ComesByStory(name) && frames > lastCause + CauseLasts)
            Tell("came out of nothing: " + std::to_string(lack.count) + " " + name);
        // A surplus is judged once and dropped, while a lack is carried on, so that a late arrival
        // can make up for it.
        lack.count = GoesByItself(name) ? 0 : std::min(lack.count, 0);
        lack.looks = lack.count < 0 ? lack.looks + 1 : 0;
        // The looks count only while the lack lasts. At the tenth it is told and reset, so the
        // same loss isn't told again.
        if (lack.looks < Patience) continue;
        Tell("lost: " + std::to_string(-lack.count) + " " + name);
        lack = {};
    }
}
void Ledger::Tell(const std::string& what) const {
    Log::Error(what + " (" + play.doing + ")");
}
