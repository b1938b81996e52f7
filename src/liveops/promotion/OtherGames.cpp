/*
 * Shows other games in three places: a postcard panel with a reward, a list, and a banner in the
 * quit question. Activity_CrossPromotion supplies the current offer; All gathers the games for the
 * list and the quit question. Pictures come late, so their answers are checked against the address
 * that is wanted by then. Install registers the panels and the main screen icon. IsReady is meant
 * to be asked repeatedly: it starts the postcard's download and later reports that the wait is
 * over.
 */
#include "liveops/promotion/OtherGames.h"
#include "definitions/EconTypes.h"
#include "definitions/Remote.h"
#include "definitions/Rewards.h"
#include "engine/Sequence.h"
#include "foundation/Terms.h"
#include "foundation/TimerSystem.h"
#include "hud/MainScreen.h"
#include "liveops/activities/Activity_CrossPromotion.h"
#include "liveops/promotion/CrossPromotionSystem.h"
#include "motion/BaseAnimTween.h"
#include "persistence/CommitTogether.h"
#include "persistence/Player.h"
#include "persistence/Prefs.h"
#include "purchases/LiveIcon.h"
#include "ui/RemoteTextureSystem.h"
#include "ui/UIManager.h"
#include <filesystem>

namespace {
Activity_CrossPromotion& Promotion() {
    return Activity_CrossPromotion::Instance();
}
bool IsOldEnough() {
    // A missing or negative limit becomes level 6; a limit of 10 asks for level 10.
    const int level = RemoteConfig::Member("cross_promotion_limit", "limit", -1);
    return PlayerLevel() >= (level < 0 ? 6 : level);
}

// A picture that the panel will need is fetched before, once in a run: the server may have another by now. Without it
// the panel comes all the same, a minute later, or at once with the one of last time.
struct Fetched {
    std::string url;
    bool isOver = false;
};
const PerRun<Fetched> fetched;
void Fetch(const std::string& url, bool isLast) {
    constexpr float Pause = 60;
    const auto end = [url] { fetched->isOver |= fetched->url == url; }; // it may be another game's turn by now
    RemoteTextureSystem::DownloadTextureAsync(Promotion(), url, end, [=] {
        std::error_code none;
        // A failure ends the wait if it is the second one or if an older file lies on disk.
        // Otherwise one more try follows after 60 seconds with isLast set, so the wait ends
        // whether or not that one succeeds.
        if (isLast || std::filesystem::is_regular_file(RemoteTextureSystem::FileOf(url), none))
            end();
        else
            Tweens::After(Promotion(), Pause, [url] { Fetch(url, true); });
    });
}

UIPanel_CrossPromotion::Data Now() {
    Activity_CrossPromotion& promotion = Promotion();
    return {.name = promotion.GetPackageName(),
            .picture = promotion.GetCrossPromoteBgUrl(promotion.PackageID()),
            .rewards = promotion.ActivityConfig().InstalledRewards,
            .time = {.end = promotion.EndDate()},
            .isInstalled = promotion.CheckInstalled(),
            .isClaimed = promotion.Claimed(),
            .claim =
                [&promotion](const Rewards::From& from) {
                    // TryClaimRewards comes before the grant: when it refuses, nothing is granted
                    // and the main screen is left alone. What is granted is the list in the config
                    // at that moment, not the copy in the panel.
                    const bool isHis = CommitTogether([&] {
                        if (!promotion.TryClaimRewards()) return false;
                        Rewards::Grant(promotion.ActivityConfig().InstalledRewards, EnumEconEarnType::CrossPromotion,
                                       from, RewardTargetType::Garden);
                        return true;
                    });
                    if (isHis) MainScreen::Refresh();
                },
            .openStore = [&promotion] { promotion.OpenCrossPromoteUrl(); }};
}
// Those that the server tells of, else those that the game knows by itself. The store is told where they stood.
std::vector<UIPanel_MoreGame::Game> All(const char* where) {
    // The stored callbacks keep where as a bare pointer, so callers have to pass a literal or
    // other text that outlives them.
    const auto getApp = [where](const std::string& package) {
        return [package, where] { CrossPromotionSystem::GetMoreGameApp(package, where); };
    };
    std::vector<UIPanel_MoreGame::Game> all;
    for (const auto& app : Promotion().ActivityConfig().CrossPromotionInfos)
        all.push_back({.name = app.name,
                       .banner = Promotion().GetCrossPromoteBannerUrl(app.Android_ID),
                       .openStore = getApp(app.Android_ID)});
    // The two sources aren't mixed: one game from the server is enough to leave out the built-in
    // list.
    if (!all.empty()) return all;
    const auto& known = CrossPromotionSystem::Instance();
    for (const auto& app : known.GetShowMoreGameAppInfo())
        all.push_back({.name = app.Name(), .banner = known.Url(app.banner), .openStore = getApp(app.android)});
    return all;
}

// The game's own icon, as soon as it is there.
std::string Icon() {
    struct Shown {
        std::string url, picture = "icon_gift";
    };
    static const PerRun<Shown> shown;
    const std::string url = Promotion().GetCrossPromoteIconUrl(Promotion().PackageID());
    // The exchange starts one load for each change of address, however often the icon is asked
    // for. Until the new picture arrives the former one stays, at first icon_gift.
    if (std::exchange(shown->url, url) != url)
        RemoteTextureSystem::LoadTextureAsync(Promotion(), url, [url](const std::string& picture) {
            if (shown->url == url) shown->picture = picture;
        });
    return shown->picture;
}

// A banner, with the game's name on its free end.
class UI_MoreGame_Banner : public Button {
public:
    void Set(const UIPanel_MoreGame::Game& game) {
        constexpr float high = 88;
        GetOrAdd<RemotePicture>("banner", {size.x, size.x}).Load(game.banner, ""); // its name will do
        Rect words = Area().Inside(30, (size.y - high) * 0.2f).AtRight(size.x * 0.44f);
        onClick = game.openStore;
        // The button is cut from the words' area first, so that the name gets its place in what is
        // left. A banner 800 wide gets a button of 288, one of 1000 the full 320.
        GetOrAdd<PushButton>("btn", words.CutBottom(high).Middle(std::min(320.f, size.x * 0.36f), high), Look::Leaf,
                             Say("Obj/Recommend/Games"))
            .onClick = game.openStore;
        GetOrAdd<Label>("txt_Name", words.AtTop(76)).caption = {game.name, Skin::OverMap(Skin::Heading)};
    }
};
} // namespace

void RemotePicture::Load(const std::string& url, const std::string& missing) {
    // Asking again for the same address neither restarts the load nor brings back the turning
    // icon.
    if (std::exchange(wanted, url) == url) return;
    // The old picture goes at once, or a reused one would show the former game until the new
    // picture is there.
    name.clear();
    Sprite& loading = GetOrAdd<Sprite>("loadingIcon", {130, 130}, "icon_Again");
    if (!loading.GetObject().Get<Component_GameObjBaseAnimTween>())
        loading.GetObject().Add<Component_GameObjBaseAnimTween>(
            IdleMotion{.sway = -360, .swaySeconds = 3, .turns = true});
    loading.Show(true);
    // Success and failure both end here, so the turning icon goes away in either case. An answer
    // for an address that has been replaced since is dropped, and the icon goes on turning for the
    // one still awaited.
    const auto show = [this, url, &loading](const std::string& picture) {
        if (wanted != url) return;
        name = picture;
        loading.Show(false);
    };
    RemoteTextureSystem::LoadTextureAsync(*this, url, show, [show, missing] { show(missing); });
}

bool UIPanel_CrossPromotion::IsReady(const std::string& package) {
    const std::string url = Promotion().GetCrossPromoteBgUrl(package);
    // Comes before the download, so nothing is fetched for a player who can't get the panel.
    if (!Promotion().IsOn() || !IsOldEnough()) return false;
    if (std::exchange(fetched->url, url) != url) {
        // Reset before Fetch, which may set it: the other way round an answer given at once would
        // be lost.
        fetched->isOver = false;
        Fetch(url, false);
    }
    return fetched->isOver;
}

void UIPanel_CrossPromotion::InitPanel() {
    AddItems(AddOffer({.title = Say("Obj/Dungeon/ButtonText2") + " " + data.name,
                       .text = Say("Obj/Dungeon/ButtonText1"),
                       .look = Look::Sun,
                       .time = data.time}),
             data.rewards, "PremiumPack_Handful");
    // As large as the screen has room for, and beside the words.
    const float right = stage.Right() + 50, side = std::min(620.f, right + size.x / 2 - Skin::Edge);
    RemotePicture& postcard =
        Container().Add<RemotePicture>("bgGO", {{right - side / 2, stage.centre.y}, {side, side}});
    postcard.GetObject().SetAngle(4);
    postcard.Load(data.picture);
}
void UIPanel_CrossPromotion::OnOpened() {
    TimerSystem::Instance().OnUpdatePerSecond.Connect(*this, [this] {
        if (!Promotion().IsOn()) return CloseBtnClickedEvent(); // the server has ended it
        if (Promotion().CheckInstalled() != data.isInstalled) Refresh();
    });
}
void UIPanel_CrossPromotion::OnRefresh() {
    // Installed but unclaimed pays out. The other states lead to the store, also once the reward
    // has been received; just the look and the text differ.
    const bool isWaiting = data.isInstalled && !data.isClaimed;
    PushButton& button = AddButton<PushButton>("btn_ok", Look::Leaf, "");
    button.SetLook(data.isClaimed ? Look::Sky : Look::Leaf);
    const char* other = data.isClaimed ? "TaskResult/Received" : "Obj/Recommend/Games";
    button.SetText(Say(isWaiting ? "Dialogs/Messaging_Claim" : other));
    button.onClick = [this, isWaiting, &button] {
        if (isWaiting)
            data.claim(UIPoint(button.GetObject().World().position.XY()));
        else
            data.openStore();
        Refresh();
    };
}

void UIPanel_MoreGame::InitPanel() {
    const Rect room = AddWindow({1180, 940}, Look::Sun, Say("screen.settings.moreGames"));
    Container()
        .Add<LongList<UI_MoreGame_Banner>>(
            "scrollView", room, Vec2{0, 316},
            [this](UI_MoreGame_Banner& banner, int i) { banner.Set(data.games[std::size_t(i)]); })
        .SetCount(data.games.size());
}

void UIPanel_QuitPopup::Open(std::function<void()> quit) {
    constexpr const char* last = "EXITGAME_CR_Index";
    Data data{.quit = std::move(quit)};
    if (const auto games = All("exit"); !games.empty()) {
        // The saved index moves on by one and wraps: with 3 games, 2 leads to 0. The remainder
        // also covers a list that has become shorter, as 5 with 4 games gives 2, and max catches
        // values below -1.
        const std::size_t next = std::size_t(std::max(-1, SaveUtils::GetInt(last, -1)) + 1) % games.size();
        SaveUtils::SetInt(last, int(next));
        data.game = games[next];
    }
    UIManager::OpenUIPanel<UIPanel_QuitPopup>(std::move(data), UILayer::PopupNear, ShowUIType::AddFirst, false);
}
void UIPanel_QuitPopup::InitPanel() {
    constexpr float bannerHeight = 230;
    // A picked game without a banner address is left out of the question as well, and no room is
    // kept for it.
    const bool hasGame = !data.game.banner.empty();
    const Rect room = AddMessage({.title = Say("Script/Android_BackExitConfirm_Header2"),
                                  .text = Say("Script/Android_BackExitConfirm_Body2"),
                                  .more = hasGame ? bannerHeight : 0});
    if (hasGame) Container().Add<UI_MoreGame_Banner>("banner", room).Set(data.game);
    AddAnswer("btn_Cancel", Look::Sky, Say("common.button.cancel"));
    AddAnswer("btn_OK", Look::Leaf, Say("Script/Button_Exit"), data.quit);
}

void UIPanel_CrossPromotion::Install() {
    UIManager::Add<UIPanel_CrossPromotion>(Now);
    UIManager::Add<UIPanel_MoreGame>([] { return UIPanel_MoreGame::Data{All("moregame")}; });
    // No data function here, as Open builds the data with the quit action of its caller.
    Templates::Add<UIPanel_QuitPopup>();
    MainScreen::AddIcon({.name = "CrossPromotionIcon",
                         .called = [] { return Promotion().GetPackageName(); },
                         .rank = MainScreen::Sales + 70,
                         .area = MainScreen::Everywhere,
                         .open = [] { return Promotion().HasPromotion() && IsOldEnough(); },
                         .ends = [] { return std::optional(Promotion().EndDate()); },
                         .dot = [] { return Promotion().CheckInstalled(); },
                         .tap = "UIPanel_CrossPromotion",
                         .make = LiveIcon::Maker(Icon, Scenery::Meadow)});
}
