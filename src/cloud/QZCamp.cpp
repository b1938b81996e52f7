/*
 * Fetches another player's documents and shows his garden to look at. Visit starts Fetch, whose
 * callback leaves the result in toVisit and travels to Scene; LoadCamp takes it from there, puts
 * the owner in the player's place and builds the level. Awake then lays his name, his level and
 * the way home over it. As the player's own data in memory is gone by then, QuitCamp can't just
 * travel back and starts the game again.
 */
#include "cloud/QZCamp.h"
#include "board/CameraManager.h"
#include "bridge/CloudDocument.h"
#include "cloud/PlayerDocuments.h"
#include "cloud/RestoreUtils.h"
#include "definitions/Currencies.h"
#include "engine/Moments.h"
#include "engine/Screen.h"
#include "foundation/DevTools.h"
#include "foundation/Game.h"
#include "foundation/SceneAttachment.h"
#include "foundation/Terms.h"
#include "hud/UIPanel_PellimarMainPanel.h"
#include "levels/Level.h"
#include "persistence/LevelRecord.h"
#include "persistence/Player.h"
#include "ui/ApplyScreenSize.h"
#include "ui/GardenName.h"
#include "ui/Toast.h"
#include "ui/UIManager.h"

using Align = TextStyle::Align;
using Documents = PlayerDocuments;

namespace {
struct Friend {
    QZUserModel user;
    SaveData_Level garden;
    // Comes from "magic" in his document; LoadCamp sets it as the amount of MagicWand.
    int light = 0;
};
// Carries the fetched garden over the change of area, from Visit to LoadCamp.
const PerRun<std::optional<Friend>> toVisit;

// Gives nothing if the home garden can't be read. The base info may have gaps: without a level he
// counts as level 1.
std::optional<Friend> Read(const std::string& account, const Json& baseInfo, const Json& garden) {
    Friend found;
    if (!InitFromStream(found.garden, garden[Game::LevelHomeID].ToText())) return {};
    found.light = garden.GetInt("magic");
    found.user.Id = account;
    found.user.Name = baseInfo.GetString("camp_name");
    found.user.ProfilePicUrl = baseInfo.GetString("profile");
    found.user.curentLevel = std::max(1, baseInfo.GetInt("lv"));
    return found;
}
// The parameters are taken by value, because the routine runs on after Visit has returned.
Routine Fetch(std::string account, std::function<void(const Json& baseInfo, const Json& garden)> take) {
    try {
        const Json baseInfo = co_await CloudDocument::Read(Documents::BaseInfo, account);
        const Json garden = co_await CloudDocument::Read(Documents::Garden, account);
        // Called inside the try, so that what take throws, such as Visit's "it can't be read", is
        // logged and told to the player like a failed download.
        take(baseInfo, garden);
    } catch (const std::exception& error) {
        Log::Warning("The garden of " + account + " can't be seen: " + error.what());
        Toast::ShowScreenTipFlyTip(Say("window.account.unboundfailed"));
    }
}
} // namespace

void QZCamp::Install() {
    DevTools::AddCommand("visit", "another player's garden, by his account", Visit);
    DevTools::AddState("account", RestoreUtils::FirestoreID);
}

void QZCamp::Visit(const std::string& account) {
    SceneAttachment::AttachRoutine(Fetch(account, [account](const Json& baseInfo, const Json& garden) {
        if (Game::State() != GameStateID::InLevel) return; // he has asked twice, or gone elsewhere
        *toVisit = Read(account, baseInfo, garden);
        if (!*toVisit) throw std::runtime_error("it can't be read");
        Game::LoadLevel(std::string(Scene));
    }));
}

void QZCamp::LoadCamp() {
    if (!*toVisit) return QuitCamp(); // what was left could not be saved, and a new run has begun
    // Emptied as it is taken: without a new Visit, another LoadCamp finds nothing and quits.
    Friend owner = *std::exchange(*toVisit, std::nullopt);
    Game& game = Game::Instance();
    // This has to come before the player's own objects are filled with another's values, or those
    // could be saved as his.
    game.loaded = false; // the features rest, and nothing is saved
    // Signs and fogs show what is his.
    static_cast<QZUserModel&>(QZUserModel::Player::Instance()) = owner.user;
    Currencies::SetCurrencyAmount(CurrencyID::MagicWand, owner.light);
    Level& level = Level::Visit(std::move(owner.garden));
    // The player has been replaced by now, so even a garden that fails to build leads to a new
    // start.
    if (!level.Problem().empty()) return QuitCamp();
    Game::Pause(PauseCause::Player, level);
    // Only these four steps of the usual beginning are run, in the order in which the steps are
    // registered, not that of the names here. The rest is left out, as nobody plays in this
    // garden.
    for (const Moments::Step& step : Moments::StepsOf("level ready"))
        for (const char* look : {"fog", "scenery", "name board", "music"})
            if (step.name == look)
                for (const auto& work : step.work) Guarded(look, work);
    CameraManager::Instance().zoomMin = 1;
    CameraManager::Instance().zoomMax = 12;
    UIPanel_PellimarMainPanel::Current()->SetAlpha(false);
    Object& screen = UIManager::GetUIParent(UILayer::Normal);
    Make<QZCamp>(screen, "UIPanel_Camp", Rect(Screen::UIWidth(), Screen::UIHeight));
    // As this isn't InLevel, the letter box neither loads nor gives anything during the visit, and
    // a further Visit is ignored.
    game.state = GameStateID::InFriendCamp;
}
void QZCamp::QuitCamp() {
    Game::StartAgain();
}

void QZCamp::Awake() {
    Panel::Awake();
    // The finger moves the view, and touches nothing of his.
    Add<TouchArea>("glass", size * 3).sharesFinger = true;
    // LoadCamp has put the owner here already, so this is his name, picture and level.
    const QZUserModel& user = QZUserModel::Player::Instance();
    Box& plate = Add<Box>("plate", Rect(620, 140), Skin::Style(Look::Bubble));
    Rect inside = plate.Area().Moved(0, 3).Inside(18, 14);
    // Each cut takes its piece out of inside, so the order counts: the picture at the left, the
    // star at the right, and the name gets what remains.
    plate.Add<Sprite>("sprite_Profile", inside.CutLeft(inside.Height(), 18), user.ProfilePicUrl);
    Sprite& star = plate.Add<Sprite>("star", inside.CutRight(inside.Height(), 10), "icon_Level");
    star.Add<Label>("label_Level", star.Area().Moved(0, -2), std::to_string(user.curentLevel),
                    Skin::Light(40, Look::Sun));
    plate.Add<GardenName>("label_Name", inside, user.Name, Skin::Dark(Skin::Speech, Align::Left));
    PushButton& home = Add<PushButton>("btn_Home", Rect(330, 120), Look::Leaf,
                                       "<sprite name=icon_Home>" + Say("Script/Button_Exit"), 42);
    home.onClick = QuitCamp;
    // Called once now and again whenever the screen changes its size. The two references stay good
    // as plate and home are parts of this panel.
    const auto lay = [this, &plate, &home] {
        const Rect edge = Area().Inside(Skin::Edge);
        plate.Put(edge.AtTop(140).AtLeft(620));
        home.Put(edge.AtBottom(120).AtRight(330));
    };
    lay();
    GetObject().Add<ApplyScreenSize>().onResize = lay;
}
