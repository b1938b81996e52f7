/*
 * Brings balloons that each carry a pack to buy: gems by chance after a wave of wind, energy when
 * it runs low, light for dark fog, and seeds on request. Install connects the signals, the
 * TryCreate methods check IsSatisfied and choose a row that ReadConfig put into gifts, and
 * TryCreate makes the object and lets Carry fill it. A tap opens the panel, and Give handles the
 * paid order. While Current finds a balloon, IsSatisfied refuses another. Daily limits are checked
 * after BeginDay has compared the date.
 */
#include "purchases/offers/FloatingBalloonManager.h"
#include "board/DrawnObject.h"
#include "bridge/QZAnalyticsHelper.h"
#include "definitions/Currencies.h"
#include "definitions/EconTypes.h"
#include "definitions/GoalManager.h"
#include "definitions/MatchObjectDefinition.h"
#include "definitions/Price.h"
#include "definitions/Remote.h"
#include "engine/Moments.h"
#include "engine/Screen.h"
#include "engine/Time.h"
#include "fog/Component_FogArea.h"
#include "foundation/DevTools.h"
#include "foundation/Game.h"
#include "foundation/RandomUtil.h"
#include "foundation/Terms.h"
#include "levels/WindLoot.h"
#include "motion/BaseAnimTween.h"
#include "motion/Effects.h"
#include "motion/ObjectAnim.h"
#include "objects/MineObject.h"
#include "objects/ObstacleObject.h"
#include "objects/ThingMark.h"
#include "objects/TimedJob.h"
#include "objects/WindCarried.h"
#include "persistence/Commit.h"
#include "persistence/Player.h"
#include "persistence/SavedModules.h"
#include "purchases/offers/UIPanel_GiftBag.h"
#include "purchases/PackSeller.h"
#include "purchases/StorePrices.h"
#include "ui/GuideGate.h"
#include "ui/Popups.h"
#include "ui/UIManager.h"

using Manager = FloatingBalloonManager;

namespace {
constexpr const char *Prefix = "FloatingBalloon_", *Mana = "ManaBalloon", *Seeds = "PRBalloon", *Gems = "GemsBalloon",
                     *Energy = "EnergyBalloon";
constexpr int OpenLevel = 7, MostGems = 3; // a day, in each area

// Carry fills this slot. It may still point to a balloon that is gone, so read it through Current.
PerLevel<Ref<FloatingBalloon>> current;

// The NPC event is asked about first, in the same order as in Here, so that the energy and the
// area name agree.
std::string_view EnergyHere() {
    return Game::InAnNpcEventArea() ? "NpcEventEnergy" : Game::InAnEventArea() ? "EventEnergy" : "Energy";
}
} // namespace

// ---- What they offer

Manager::Area Manager::Here() {
    return Game::InAnNpcEventArea() ? Npc : Game::InAnEventArea() ? Event : Game::InAnZooArea() ? Zoo : Garden;
}
// Builds gifts anew from the sheet. Rewards without a positive count are left out. Rows of one
// type keep the order of the sheet, which SendLight relies on when it looks for the next product.
void Manager::ReadConfig() {
    gifts.clear();
    const Json config = Json::Parse(Sheets::Config("Balloon_Pack"));
    for (const Json& row : config["packages"].Items()) {
        Data data{.payid = row.GetInt("pay_id"),
                  .icon = row.GetString("Icon"),
                  .titleStr = row.GetString("title"),
                  .bodyStr = row.GetString("tips")};
        for (const Json& reward : row["rewards"].Items())
            if (const int count = reward.GetInt("num"); count > 0)
                data.rewards.emplace_back(reward.GetString("name"), count);
        // A "GemsBalloon" row is stored under four keys, from "GemsBalloon_Garden" to
        // "GemsBalloon_Npc", and a later row of that type replaces it. Other types gather their
        // rows in a list.
        const std::string type = row.GetString("type");
        // One row for all areas.
        if (type == Gems || type == Energy)
            for (const char* area : AreaNames) gifts[type + area] = {data};
        else
            gifts[type].push_back(std::move(data));
    }
}

// ---- Whether there may be one

void Manager::BeginDay() {
    // The day changes at the player's local midnight, not at that of UTC. Without this reset,
    // yesterday's limits would go on.
    const std::string today = Clock::ToLocal(TimerService::UtcNow()).Date().ToGeneralString();
    if (lastDateStr == today) return;
    lastDateStr = today;
    limitList.clear();
    limitFogIDList.clear();
    gemsTimes = {};
}
// The common gate for all kinds. The day is begun before the list is read, so callers that get
// true may use the other daily records at once.
bool Manager::IsSatisfied(const std::string& type) {
    if (!RemoteConfig::Flag("BalloonPack_Open") || PlayerLevel() < OpenLevel || !Game::CanMakePurchase() ||
        GuideGate::IsTutoring() || FloatingBalloon::Current())
        return false;
    BeginDay();
    return !Contains(limitList, type);
}
// A balloon that came at second 1000 allows the next from 1300 on. The far negative start of
// cameAt lets the first one come without a wait.
bool Manager::IsMissed() const {
    constexpr double pause = 300;
    return Time::Now() >= cameAt + pause;
}
void Manager::Limit(const std::string& type) {
    // A balloon can outlast midnight. Its type must go into the new day's list, or the next reset
    // would wipe it out.
    BeginDay();
    if (!Contains(limitList, type)) limitList.push_back(type);
    AutoCommit::Soon();
}

bool Manager::TryCreateGems() {
    const std::string type = Named(Gems);
    Manager& my = Instance();
    if (!my.IsSatisfied(type)) return false;
    AutoCommit::Soon();
    // The count goes up before the comparison: the third try of the day in this area passes with
    // 3, the fourth stops at 4.
    return ++my.gemsTimes[Here()] <= MostGems && my.TryCreate(type, 0, {});
}
bool Manager::TryCreateEnergy(WorldPoint at) {
    const std::string type = Named(Energy);
    return !Game::InAnZooArea() && Instance().IsSatisfied(type) && Instance().TryCreate(type, 0, at);
}
bool Manager::TryCreateSeeds(WorldPoint at) {
    return Game::InAHomeArea() && Instance().IsSatisfied(Seeds) && Instance().TryCreate(Seeds, 0, at);
}
// The group is remembered until the day changes, so the same dark land doesn't call for light
// again and again. Give goes straight to SendLight, since by then the group is already listed.
bool Manager::TryCreateLight(const Component_FogArea& area) {
    Manager& my = Instance();
    const std::string group = NameOf(area.Group());
    if (!my.IsSatisfied(Mana) || Contains(my.limitFogIDList, group)) return false;
    my.limitFogIDList.push_back(group);
    AutoCommit::Soon();
    return my.SendLight(area);
}
// With as much as is missing there. Where none has that much, they come one after the other, as he buys them.
bool Manager::SendLight(const Component_FogArea& area, int bought) {
    const Goal* goal = GoalManager::OfFog(area.Group());
    // With no goal for this fog nothing is missing, and no balloon is sent.
    const int missing = goal ? goal->TimesToComplete - Currencies::GetCurrencyAmount(CurrencyID::MagicWand) : 0;
    const std::vector<Data>& rows = gifts[Mana];
    // Looks for the first product after the one just bought, so the pay IDs should rise from row
    // to row. With 0 the search begins at the first positive ID.
    const auto next = std::ranges::find_if(rows, [=](const Data& row) { return row.payid > bought; });
    if (missing <= 0 || next == rows.end() || !IsSatisfied(Mana)) return false;
    // If the goal needs 30 and he has 12, then 18 are missing: of rows with 10, 20 and 50 the one
    // with 20 is chosen. If 60 were missing, none would do, and the row at next is taken.
    const auto enough = std::find_if(
        next, rows.end(), [=](const Data& row) { return !row.rewards.empty() && row.rewards.front().Num >= missing; });
    // Give needs this later to find the land again for the following balloon.
    darkLand = area.Group();
    return TryCreate(Mana, std::size_t((enough == rows.end() ? next : enough) - rows.begin()), area.Position2D());
}

bool Manager::TryCreate(const std::string& type, std::size_t row, std::optional<WorldPoint> at) {
    constexpr const char* kind = "FloatingBalloon";
    const std::vector<Data>& rows = gifts[type];
    // Checked before anything is made, so that a missing row or an unknown icon leaves no empty
    // balloon on the board. An unknown type yields an empty list and stops here too.
    if (row >= rows.size() || !MatchObjectDefinition::ContainsKey(rows[row].icon)) return false;
    const Ref<DrawnObject> thing = at ? DrawnObject::Create(kind) : WindLoot::Send(kind);
    if (!thing) return false;
    if (at) {
        constexpr float speed = 0.3f;             // it takes its time
        const WorldPoint over = *at + Vec2{0, 3}; // who stands there, and what he says, can still be seen
        // Tapped counts on this part when its panel closes, so a balloon that appears in place
        // needs it as well.
        thing->Add<Component_WindCarried>().Init(speed);
        thing->SetRootPosition(over);
        ObjectAnim::PlayNewObjectAppear(*thing);
        Effects::Play(ParticleSystemConfig::DupeAppear, over);
    }
    thing->Add<FloatingBalloon>().Carry(type, rows[row]);
    // Set only on success; a failed try doesn't start the pause again.
    cameAt = Time::Now();
    return true;
}

// ---- The balloon

Ref<FloatingBalloon> FloatingBalloon::Current() {
    const Ref<FloatingBalloon>& one = *current;
    return one && !one->Destroyed() && one->Thing().InTappableState() ? one : nullptr;
}
void FloatingBalloon::Carry(std::string of, const Manager::Data& data) {
    *current = this;
    type = std::move(of);
    title = data.titleStr;
    text = data.bodyStr;
    icon = data.icon;
    // The type is kept inside the save ID, as in "FloatingBalloon_GemsBalloon_Zoo". Give cuts the
    // prefix off to get it back, and the seller recognises its orders by that prefix.
    pack = {.SaveID = Prefix + type, .OrvelID = Text::Of(data.payid), .BundleItems = data.rewards};
    // "AutoEnergy" in the sheet stands for the energy of the current area. It is settled now, so
    // the pack stays the same if the player goes elsewhere.
    for (RewardItem& item : pack.BundleItems)
        if (item.PrefabName == "AutoEnergy") item.PrefabName = EnergyHere();
    pack.TakeCost();

    Object& object = Thing().GetObject();
    // The old idle motion goes first, or two motions would move the same object.
    if (const auto idle = object.Get<Component_BaseAnimTween>()) Scene::Instance().Destroy(*idle);
    object.Add<Component_GameObjBaseAnimTween>(
        IdleMotion{.lift = 0.3f, .bob = {0, 0.12f}, .bobSeconds = 1.8f, .sway = 3, .swaySeconds = 2.6f});
    // What it carries hangs on its ropes.
    Picture& balloon = *Thing().GetPicture();
    // Enlarged before the cargo and the price are placed, as both are measured by it. A size of 1
    // becomes 1.2, the cargo 0.624, and the price hangs 0.504 lower.
    balloon.size *= 1.2f;
    Picture& cargo = object.AddChild("cargo").Add<Picture>();
    cargo.name = icon;
    cargo.size = balloon.size * 0.52f;
    cargo.offset = balloon.offset + Vec2{0, -0.35f} * balloon.size;
    cargo.GetObject().SetPosition({0, 0, -0.01f});
    Drawable::SetSortingLayerOnAll(Thing().Root(), SortingLayer::Effects); // above the clouds
    auto& price = ThingMark::Hang<PriceMark>(Thing(), [pack = pack] { return StorePrices::GetBillingIdPrice(pack); });
    price.GetObject().SetPosition(price.GetObject().Local().position - Vec3(0, 0.42f * balloon.size));
}
// Give may destroy the balloon while its panel is open, so the closing callback is tied to the
// balloon's life.
bool FloatingBalloon::Tapped() {
    UIManager::OpenUIPanel<UIPanel_GiftBag>(
        {.offer = {.title = Say(title),
                   .text = Say(text),
                   .hero = "icon_FloatingBalloon",
                   .isAloft = true,
                   .value = ValueStar::Times(1.75),
                   .valueWords = ValueStar::Words()},
         .pack = pack,
         .closed = OwnedBy(*this, [this] { Thing().Part<Component_WindCarried>()->MakeRoom(); })},
        UILayer::Popup);
    return true;
}
void FloatingBalloon::Removed() {
    // Only a balloon whose time ran out blocks its type for the day. One that was bought is
    // destroyed by Give and leaves the type free.
    if (Thing().DeathReason() == DeathReasonID::LifeTimedOut) Manager::Instance().Limit(type);
}

// The order brings its own goods: the balloon may have drifted away meanwhile, and another may be there.
bool Manager::Give(PaidPack& pack) {
    const std::string type = pack.SaveID.substr(std::string_view(Prefix).size());
    const Ref<FloatingBalloon> balloon = FloatingBalloon::Current();
    // The same type isn't enough: a balloon with another product of that type must stay when an
    // older order arrives.
    const bool isThere = balloon && balloon->Type() == type && balloon->Pack().PayID() == pack.PayID();
    const bool isHis = isThere ? pack.Give(balloon->Thing().Position2D()) : pack.Give();
    if (!isHis) return false;
    UIPanel_GiftBag::CloseAfter(pack);
    QZAnalyticsHelper::AdjustEventTrack("FloatingBalloon_Pay", {{"catalog", type}});
    if (!isThere) return true;
    Effects::Play(ParticleSystemConfig::DupeAppear, balloon->Thing().Position2D());
    // This must come before SendLight, because IsSatisfied refuses as long as Current still finds
    // the old balloon.
    balloon->Thing().DestroyDrawnObject_Immediate();
    const Ref<Component_FogArea> land = Component_FogArea::Of(Instance().darkLand);
    // The pay ID moves the search on to the next product. IsMissed isn't asked, so the next light
    // can follow without the pause.
    if (type == Mana && land && !land->IsGoing()) Instance().SendLight(*land, pack.PayID());
    return true;
}

void Manager::Install() {
    ObjectParts::Enter<FloatingBalloon>("FloatingBalloon");
    SavedModules::Add<Manager>("mk_floatingballoon");
    PackSeller::Add("balloon", {.owns = PackSeller::Begins(Prefix),
                                .paid = Give,
                                .isLaidDown = true,
                                .earned = EnumEconEarnType::FloatingBalloon});
    Moments::Enter("load", "OfferPackDefinition",
                   [] { Guarded("FloatingBalloonManager.ReadConfig", [] { Instance().ReadConfig(); }); });
    WindLoot::OnWaveEnds->Connect([] {
        constexpr int perCent = 30;
        // The dice come before TryCreateGems, so a wave that loses the throw uses up none of the
        // day's tries.
        if (Popups::HasPlayed() && Instance().IsMissed() && RandomUtil::RandomInt(1, 100) <= perCent) TryCreateGems();
    });
    Component_FogArea::OnLacksLight->Connect([](Component_FogArea& area) {
        if (Instance().IsMissed()) TryCreateLight(area);
    });
    TimedJob::OnPaying->Connect([](TimedJob& job, const PrefabItem& price) {
        constexpr int little = 9;
        const CurrencyID id = UIHelper::GetCurrencyIDByString(EnergyHere());
        const Ref<DrawnObject> thing = job.Thing();
        // Only work on mines and obstacles counts, and only if it is paid in the energy of this
        // area and that energy isn't free just now.
        if (!Instance().IsMissed() || !thing || (!thing->Part<MineObject>() && !thing->Part<ObstacleObject>()) ||
            UIHelper::GetCurrencyIDByString(price.name) != id || Currencies::IsFree(id))
            return;
        const int before = Currencies::GetCurrencyAmount(id);
        // Fires on the payment that crosses the line: 12 less 5 leaves 7 and calls a balloon,
        // while a start at 9 does not. The amount must be read before the price is taken off.
        if (before > little && before - price.num <= little) TryCreateEnergy(thing->Position2D());
    });
    // Skips the pause and the dice, but IsSatisfied still holds. An unknown word ends in the same
    // error as a refusal.
    DevTools::AddCommand("balloon", "one with an offer comes: gems, energy, seeds", [](const std::string& kind) {
        const WorldPoint here = View::Instance().centre;
        bool came = false;
        if (kind == "gems") came = TryCreateGems();
        if (kind == "energy") came = TryCreateEnergy(here);
        if (kind == "seeds") came = TryCreateSeeds(here);
        if (!came) throw std::runtime_error("there can't be one now");
    });
}
