/*
 * Turns taps into command lines and hands them to DevTools, just as if they had been typed. One
 * group of buttons sends complete lines from a table. The other group only chooses a command,
 * which a separate button then runs with the text of the field behind it. InitCommand enters
 * several of these commands, and their handlers report bad input by throwing; for commands started
 * from this panel, Run turns that into a red tip.
 */
#include "devtools/UIPanel_DEBUG_GM.h"
#include "bridge/UPushNotification.h"
#include "cloud/RestoreUtils.h"
#include "cloud/ServerManager.h"
#include "definitions/Currencies.h"
#include "definitions/EconTypes.h"
#include "definitions/Rewards.h"
#include "events/QZEventManager.h"
#include "foundation/DevTools.h"
#include "persistence/Player.h"
#include "ui/DevPages.h"
#include "ui/Toast.h"
#include "ui/UIManager.h"

// One command that wants a word more. The command also serves as part of the button's name, so it
// has to differ between entries.
struct UIPanel_DEBUG_GM::Input {
    const char *caption, *hint, *command;
};

namespace {
struct Fixed {
    const char *caption, *command;
};
// Placed two to a line in this order, so the first two entries share the first line. The first
// word of each command must match the name it is entered under.
constexpr Fixed buttons[] = {
    {"+10000 gems", "credit Gems 10000"},
    {"+10000 coins", "credit Coins 10000"},
    {"+100 wands", "credit MagicWand 100"},
    {"+100 energy", "credit Energy 100"},
    {"Next level", "nextlevel"},
    {"Online garden", "restore"},
    {"Reminder", "remind"},
    {"Faster building", "buff build"},
    {"Faster harvest", "buff harvest"},
    {"More energy", "buff energy"},
    {"Skip for coins", "buff price"},
    {"No buffs", "buff none"},
    {"Piggy bank", "piggybank 100"},
    {"Hunt: building", "hunt event_build_v2"},
    {"Hunt: chests", "hunt event_chest_v2"},
    {"Hunt: merging", "hunt event_match_v2"},
};

// Passes true where the console's add commands pass false; the help text of this command promises
// amounts above what the player can hold.
void Credit(const std::string& what, int amount) {
    const CurrencyID id = UIHelper::GetCurrencyIDByString(what);
    if (id == CurrencyID::NONE) throw std::invalid_argument("there is no currency " + what);
    Currencies::Credit(id, amount, true, EnumEconEarnType::DEBUG);
}
void GainLevel() {
    QZUserModel::Player& player = QZUserModel::Player::Instance();
    // Asks for 200 more than the next level requires: if 350 are required, 550 are passed on.
    player.UpdateExprience(player.RequireNextExprience() + 200);
}
void AskForOnlineGarden() {
    // Without an ID this only starts the sign-in and loads nothing, so the command has to be given
    // again afterwards.
    if (RestoreUtils::FirestoreID().empty()) return RestoreUtils::SignIn();
    UIManager::CloseAllUI();
    ServerManager::LoadNow();
}
void AddEventPoints(int points) {
    // The event the player is in comes before the current one; with neither, the command fails.
    const QZEventDefinition* event =
        QZEventManager::Here() ? QZEventManager::Here() : QZEventManager::GetCurrentEvent();
    if (!event) throw std::invalid_argument("there is no event");
    QZEventManager::RecieveEventCurrency(*event, points);
}
// "CH1_A,3", to where he is.
void SendByBalloon(const std::string& text) {
    const auto parts = Text::Split(text, ',');
    // The count may be left out: "CH1_A" brings 1 and "CH1_A,3" brings 3. A second part that is no
    // whole number gives no count, and the line is dropped below.
    const auto count = parts.size() == 2 ? Text::ToWhole<int>(parts[1]) : std::optional(1);
    const std::pair<bool, RewardTargetType> areas[] = {{Game::InHomeCampArea(), RewardTargetType::Garden},
                                                       {Game::InAnEventArea(), RewardTargetType::Level},
                                                       {Game::InAnZooArea(), RewardTargetType::Zoo},
                                                       {Game::InAnNpcEventArea(), RewardTargetType::NpcEvent}};
    // A malformed text or a count below 1 ends quietly, while an unknown name throws and so gets a
    // message.
    if (parts.size() > 2 || !count || *count < 1) return;
    const std::string name(Text::Trim(parts[0]));
    if (!Rewards::IsKnown(name)) throw std::invalid_argument("there is no " + name);
    // The first area that applies wins, and nothing is owed if none does.
    for (const auto& [isHere, area] : areas)
        if (isHere) return void(Rewards::Owe({name, *count, area}));
}
} // namespace

void UIPanel_DEBUG_GM::InitCommand() {
    DevTools::AddCommand("send", "brings it to this area: CH1_A,3", SendByBalloon);
    DevTools::AddCommand("backup", "the second copy of the garden goes online", ServerManager::Debug_sendData);
    DevTools::AddCommand("readbackup", "lets the player choose between it and this garden",
                         ServerManager::Debug_requestRestore);
    DevTools::AddCommand("credit", "so much more, also above what he can hold: Energy 100", Credit);
    DevTools::AddCommand("nextlevel", "the player gains a level", GainLevel);
    DevTools::AddCommand("restore", "signs in, or lets the player choose between two gardens", AskForOnlineGarden);
    DevTools::AddCommand("eventpoints", "so many more in the event of the week", AddEventPoints);
    // Reminders are asked for when the player leaves.
    DevTools::AddCommand("remind", "the device does, half a minute after the game is left", [] {
        UPushNotification::OnLeave->Connect(
            [] { UPushNotification::AddMessage(PushMessageID::RemoveObstacle, "123456", TimeStamp(30)); });
    });
}

void UIPanel_DEBUG_GM::InitPanel() {
    // The label and field are built anew and empty, so an earlier choice must not stay behind
    // them.
    popupListAction.clear(); // of another language
    Rect room = AddWindow({1700, 900}, Look::Grape, "GM");
    // The right 46 percent go to the commands that want a word more: of a width of 1000, that is
    // 460. This must happen before the loop, since the loop leaves the whole method once the
    // buttons run out.
    UIPopupInit(room.CutRight(room.Width() * 0.46f, Skin::Padding));
    std::size_t next = 0;
    // Rounded up to whole lines: 16 buttons take 8 lines, and 17 would take 9 with the last place
    // empty.
    for (const Rect& line : room.Rows(int(std::size(buttons) + 1) / 2, Skin::Tabs))
        for (const Rect& place : line.Columns(2, Skin::Cards)) {
            if (next == std::size(buttons)) return;
            // Read before the button's name moves next on, so that name, caption and command
            // belong to the same entry.
            const Fixed& button = buttons[next];
            Container()
                .Add<PushButton>("btn_debugs" + std::to_string(next++), place.Middle(place.Width(), 80), Look::Sky,
                                 button.caption, Skin::Body)
                .onClick = [command = button.command] { Run(command); };
        }
}
void UIPanel_DEBUG_GM::UIPopupInit(Rect room) {
    // Static because the handlers below keep a reference to their entry, which has to stay valid
    // after this method returns.
    static constexpr Input inputs[] = {
        {"获得物品", "输入要获得的物品的key，要带数量请用英文','隔开", "send"},
        {"添加动物园经验", "输入经验数字", "zooexperience"},
        {"添加周末活动经验", "输入经验数字", "eventpoints"},
        {"调整BattlePass的等级", "输入等级数字", "pass"},
        {"增加积分活动的积分", "输入要增加积分的数字", "score"},
    };
    Rect foot = room.CutBottom(3 * Field::Height, Skin::Cards);
    std::size_t next = 0;
    for (const Rect& place : room.Rows(int(std::size(inputs)), Skin::Tabs)) {
        const Input& input = inputs[next++];
        Container()
            .Add<PushButton>(std::string("btn_") + input.command, place.Middle(place.Width(), 80), Look::Sun,
                             input.caption, Skin::Body)
            .onClick = [this, &input] { Choose(input); };
    }
    label_PopupList = Container().Add<Label>("label_PopupList", foot.CutTop(60), "", Skin::Dark(Skin::Body));
    input_PopupList = Container().Add<Field>("input_PopupList", foot.CutTop(Field::Height, Skin::Tabs), "");
    Container().Add<PushButton>("btn_PopupList", foot.Middle(300, 84), Look::Leaf, "Run").onClick = [this] {
        // Does nothing until a command is chosen. With "eventpoints" chosen and 50 in the field,
        // it runs "eventpoints 50".
        if (!popupListAction.empty()) Run(popupListAction + " " + input_PopupList->Text());
    };
}
void UIPanel_DEBUG_GM::Choose(const Input& input) {
    popupListAction = input.command;
    label_PopupList->SetText(input.caption);
    // The hint becomes the field's own text and replaces what was typed for an earlier choice.
    input_PopupList->SetText(input.hint);
}
// Catches all standard exceptions, where the console catches only invalid arguments. It is static,
// so the handlers of the fixed buttons need not hold the panel.
void UIPanel_DEBUG_GM::Run(const std::string& command) {
    try {
        DevTools::Run(command);
    } catch (const std::exception&) {
        Toast::ShowScreenFlyTip("执行异常", InfoTextColorID::Red);
    }
}
