/*
 * Runs a reward track whose points are the player's level, with a free prize and a ticket prize at
 * each step. Install ties it to the game: the steps are read from the remote config at load, the
 * panel may open by itself on the main screen, and an icon and a shop shelf lead to it. Taken
 * prizes are held in two forms, by place in the track and by level in levels. NoteLevels goes from
 * the first to the second before a save, and FindSteps goes back after a load or a new config.
 */
#include "events/passes/ScorePassManager.h"
#include "bridge/QZAnalyticsHelper.h"
#include "definitions/EconTypes.h"
#include "definitions/Remote.h"
#include "engine/Moments.h"
#include "foundation/Game.h"
#include "foundation/Terms.h"
#include "hud/MainScreen.h"
#include "persistence/DayCounter.h"
#include "persistence/Player.h"
#include "purchases/LiveIcon.h"
#include "purchases/shop/UIPanel_NewShop.h"
#include "ui/Popups.h"

namespace {
constexpr int OpenLevel = 6;
constexpr const char *SaveID = "scorepass_reward", *Picture = "icon_ScorePass";
constexpr const char* LastSeen = "ScorePass_LastOpenPanelTime";

// It is for the garden, wherever the player takes it.
RewardItem ReadGift(const Json& row, const char* name) {
    const std::string text = row.GetString(name);
    // The throw leaves ReadConfig before it has changed a member, so a bad row can't bring in half
    // a track.
    if (!RewardItem::CanRead(text)) throw std::invalid_argument("no reward: " + text);
    RewardItem gift(std::string_view{text});
    gift.Target = RewardTargetType::Garden;
    return gift;
}
} // namespace

// Closed below level 6, and also while there are no steps, which is so until ReadConfig has gone
// through.
bool ScorePassManager::IsOpen() const {
    return Points() >= OpenLevel && !track.steps.empty();
}
int ScorePassManager::Points() const {
    return PlayerLevel();
}
// Both rows count, so without the ticket's prizes it isn't whole. With no steps the loop refuses
// nothing and the answer is true, so the icon and the shelf ask IsOpen first.
bool ScorePassManager::IsWhole() const {
    for (int i = 0; i < int(track.steps.size()); ++i)
        if (!track.IsTaken(i, Row::Free) || !track.IsTaken(i, Row::Pass)) return false;
    return true;
}

// One that can't be read leaves the pass away until the next start. What he has taken of it stays saved.
void ScorePassManager::ReadConfig() {
    const Json& config = RemoteConfig::Document("scorepass_reward");
    for (const char* key : {"payid", "text_1", "text_2", "rewards"})
        if (!config.Find(key)) throw std::invalid_argument(std::string("scorepass_reward has no ") + key);
    // Built aside and moved in after the last row, so that a throw halfway leaves the track and
    // the texts as they were.
    std::vector<RewardTrack::Step> steps;
    for (const Json& row : config["rewards"].Items()) {
        if (row.GetInt("lv") < 1) throw std::invalid_argument("a reward for no level");
        steps.push_back({row.GetInt("lv"), {ReadGift(row, "free"), ReadGift(row, "gold")}});
    }
    Text_1 = config.GetString("text_1");
    Text_2 = config.GetString("text_2");
    track.steps = std::move(steps);
    // The save and the config may come in either order, so both call this, and the later one finds
    // what it needs. If levels holds 3 and 7 and the steps are 3, 5 and 7, the marks become true,
    // false, true.
    FindSteps();
}

// Adds to what is known and drops nothing: a level whose step has left the config stays noted, and
// counts as taken if the step comes back. With no steps levels isn't touched, so a save that is
// still by place is written by place again.
void ScorePassManager::NoteLevels() {
    if (track.steps.empty()) return;
    auto known = std::exchange(levels, {}).value_or(decltype(levels)::value_type());
    for (const Row row : {Row::Free, Row::Pass})
        for (int i = 0; i < int(track.steps.size()); ++i)
            if (const int level = track.NameOf(i); track.IsTaken(i, row) && !Contains(known[row], level))
                known[row].push_back(level);
    levels = std::move(known);
}
void ScorePassManager::FindSteps() {
    // Without levels the marks came from a save by place, and clearing them would lose what was
    // taken.
    if (!levels) return;
    for (const Row row : {Row::Free, Row::Pass}) {
        track.taken[row].clear();
        for (int i = 0; i < int(track.steps.size()); ++i)
            track.taken[row].push_back(Contains((*levels)[row], track.NameOf(i)));
    }
}

TrackPanel::Data ScorePassManager::Tell() const {
    const auto& player = QZUserModel::Player::Instance();
    const auto* product = PremiumCurrencyPackDefinition::GetPackBySaveID(SaveID);
    // Whoever is past the last prize needn't wait for another level.
    const int last = track.steps.empty() ? 0 : track.steps.back().need;
    const bool isPast = player.curentLevel >= last;
    const int needed = player.RequireNextExprience();
    // With the last step at 30, a player at level 28 with 40 of 100 experience gets step 29,
    // partly 0.4 and the text 40/100. At 29 the text is empty, and from 30 on it reads 30 of 30
    // with partly 0. The max keeps a needed of 0 from dividing.
    return {.title = Say("window.growthfunds.title"),
            .head = {.picture = Picture,
                     .points = isPast ? last : player.curentExperience,
                     .needed = isPast ? last : needed,
                     .step = isPast ? last : player.curentLevel + 1,
                     .praise = {{Text_1, Say("window.growthfunds.tip1")},
                                {"<sprite name=icon_Crystals>" + Text_2, Say("window.growthfunds.tip2")}}},
            .manner = {.sparks = TrackView::Manner::Sparks::AllOfPass,
                       .saysReady = true,
                       .showsInside = true,
                       .pointsAtPrice = true,
                       .partly = isPast ? 0 : float(player.curentExperience) / float(std::max(1, needed)),
                       // Beside the last step, which stands apart, there is no room for it.
                       .parts = player.curentLevel + 1 < last
                                    ? std::to_string(player.curentExperience) + "/" + std::to_string(needed)
                                    : ""},
            .ticket = {.product = product ? *product : PremiumCurrencyPackDefinition()}};
}
// Without the ticket each prize is touched by itself.
void ScorePassManager::Take(int step, Row row) {
    // With the ticket, step and row don't matter: one touch goes to TakeAll.
    if (track.hasPass) return TakeAll();
    track.Take(step, row, Points(), EnumEconEarnType::REWARDED, TrackPanel::PlaceOf(names.panel, step, row));
    MainScreen::Refresh();
}

// As long as its prizes aren't known, the order waits.
bool ScorePassManager::TakeTicket(const PremiumCurrencyPackDefinition&) {
    if (track.steps.empty()) return false;
    QZAnalyticsHelper::AdjustEventTrack("scorepass");
    return true;
}

// Once a day, if something waited when the game began, and the server lets it.
void ScorePassManager::RefreshAutoOpen() {
    // Empty means not asked yet. The answer of the first call stands for this run, so prizes that
    // begin to wait later don't open the panel by themselves.
    if (!isAllowAutoOpen) isAllowAutoOpen = RemoteConfig::Flag("switch_scorepass") && Waiting() > 0;
    // Away from home the answer is kept, so a later call at home can still use it.
    if (!*isAllowAutoOpen || !Game::InAHomeArea()) return;
    isAllowAutoOpen = false;
    // Asked inside the callback, as prizes may be taken or the panel opened before it runs. Open
    // stands last because it marks the day as used.
    Popups::Ask("passes", [this] { return Waiting() > 0 && !isSeen && DayCounter(LastSeen).Count() == 0 && Open(); });
}
Ref<PopupUIBase> ScorePassManager::Open() {
    // The icon and the shelf come through here too, so opening it by hand also uses up the day's
    // opening.
    isSeen = true;
    DayCounter(LastSeen).Once();
    return UIManager::OpenUIPanel(names.panel);
}

void ScorePassManager::Install() {
    ScorePassManager& pass = Instance();
    pass.Enter("score pass", PackSeller::Is(SaveID));
    SavedModules::Add<ScorePassManager>("mk_scorepass");
    Moments::Enter("load", "ScorePass",
                   [&pass] { Guarded("ScorePassManager.ReadConfig", [&pass] { pass.ReadConfig(); }); });
    Moments::Enter("main screen", "score pass", [&pass] { pass.RefreshAutoOpen(); });
    MainScreen::AddIcon({.name = "btn_Score",
                         .title = "window.growthfunds.title",
                         .word = "Script/ObjectLevelLabel",
                         .rank = MainScreen::Always + 10,
                         .open = [&pass] { return pass.IsOpen() && !pass.IsWhole(); },
                         .dot = [&pass] { return pass.Waiting(); },
                         .tap = [&pass] { pass.Open(); },
                         .make = LiveIcon::Maker(Picture, Scenery::Meadow)});
    UIPanel_NewShop::AddShelf(
        "score pass",
        {.rank = 5, .packs = [&pass] {
             std::vector<Pack> packs;
             if (pass.IsOpen() && !pass.IsWhole())
                 packs.push_back({.name = Say("window.growthfunds.title"),
                                  .rewards = pass.track.OfPass(3),
                                  .button = Say(pass.track.hasPass ? "common.button.unlock" : "common.button.join"),
                                  .take = [&pass] {
                                      UIManager::CloseUIPanel("UIPanel_NewShop");
                                      pass.Open();
                                  }});
             return packs;
         }});
}
