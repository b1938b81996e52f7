/*
 * Builds the settings window from a strip for the player, a column of switches and a block of
 * buttons, and keeps it in step with values that live elsewhere. InitPanel must run first: it
 * stores the references that OnRefresh fills again later. Most switches apply at once; turning the
 * second tap off, or touching the purchase lock, only opens another panel, and OnRefresh sets the
 * switch back to what is true. OnRemove commits, and leads the view to the name board if the
 * garden has just got its first name.
 */
#include "hud/UIPanel_Settings.h"
#include "board/CameraManager.h"
#include "board/DrawnObject.h"
#include "bridge/BuildSettings.h"
#include "bridge/GameUtil.h"
#include "bridge/QZAnalyticsHelper.h"
#include "bridge/Region.h"
#include "bridge/TarvoSdkBase.h"
#include "bridge/UPushNotification.h"
#include "bubbles/NameBoard.h"
#include "definitions/GameActionHandler.h"
#include "definitions/ProfileDefinition.h"
#include "engine/Random.h"
#include "foundation/DebugSwitches.h"
#include "foundation/DevTools.h"
#include "foundation/Game.h"
#include "foundation/Terms.h"
#include "hud/GiftCodes.h"
#include "hud/Opinions.h"
#include "hud/PipManager.h"
#include "persistence/Commit.h"
#include "persistence/Player.h"
#include "persistence/Prefs.h"
#include "ui/AudioManager.h"
#include "ui/GardenName.h"
#include "ui/Messages.h"
#include "ui/MusicManager.h"
#include "ui/PointerArrows.h"
#include "ui/Popups.h"
#include "ui/Toast.h"
#include "ui/UIManager.h"
#include "ui/VibrateSystem.h"

namespace {
using Align = TextStyle::Align;
constexpr const char *Account = "UIPanel_AccountLogin", *Profiles = "UIPanel_ChooseProfile",
                     *Lock = "Modal_NoPurchaseModeToggle";
QZUserModel::Player& Player() {
    return QZUserModel::Player::Instance();
}
// By which support finds him.
std::string UserId() {
    // Falls back on the player's own Id while the SDK has none. The label and the copy button both
    // come here, so they follow the same choice.
    const std::string id = TarvoSdk::Instance().GetFirebaseUserId();
    return id.empty() ? Player().Id : id;
}
// In China whoever has no name is a gardener with a number, the same at each look.
std::string NameWithout() {
    constexpr const char* number = "gardener_number";
    PlayerDataPrefs& saved = PlayerDataPrefs::Instance();
    // Empty outside China; callers test for that and put another text in its place.
    if (!ServerlessConnect::IsCN()) return "";
    // Drawn once and kept in the prefs; drawn at each call, the name would change whenever the
    // panel is built.
    if (!saved.HasKey(number)) saved.SetInt(number, Random::Looks().Range(1000, 9999));
    return Say("window.hollowby.palyer.cn.name") + " #" + std::to_string(saved.GetInt(number));
}
std::string WithIcon(const char* icon, const std::string& text) {
    return std::string("<sprite name=") + icon + ">" + text;
}
auto Opens(const char* panel) {
    // Keeps the pointer, not a copy of the text, so the name must outlive the button. Literals and
    // the constants above do.
    return [panel] { UIManager::OpenUIPanel(panel, UILayer::Popup); };
}
} // namespace

void UIPanel_Settings::ContactUsAction() {
    if (!ServerlessConnect::IsCN()) return TarvoSdk::Instance().AppFeedback();
    UIPanel_EasyPopup::Open(
        {.title = "联系我们", .content = "客服QQ: " + BuildSettings::Get("customer_service") + " "});
}
void UIPanel_Settings::InitPanel() {
    BouncingArrow::Disable(HelpArrowTypeID::ExitLevel); // the way out is here
    Rect room = AddWindow({1500, 880}, Look::Sun, Say("screen.settings.title"));
    // Each cut takes its strip off room and leaves the rest, so the order of these calls is the
    // layout: the top strip, then 42 percent of the width for the switches, then what remains for
    // the buttons.
    AddPlayer(room.CutTop(150, Skin::Cards));
    AddSwitches(room.CutLeft(room.Width() * 0.42f, Skin::Padding));
    AddButtons(room);
}

void UIPanel_Settings::AddPlayer(Rect room) {
    Button& picture = Container().Add<Button>("btn_SetProfile", room.CutLeft(130, Skin::Cards).Middle(130, 130));
    picture.style = &Skin::Style(Look::Card);
    // This picture stands until OnRefresh finds a definition for the one the player has chosen.
    sprite_profile = picture.Add<Sprite>("sprite_profile", picture.Face().Inside(8), "AlbumMan1");
    if (Templates::Has(Profiles)) picture.onClick = Opens(Profiles);
    constexpr float dot = Dot::Side;
    pip = picture.Add<Dot>("pip", Rect(picture.size * 0.5f - Vec2{dot, dot} * 0.3f, {dot, dot}));

    Rect below = room.CutBottom(54);
    const Rect above = room.CutTop(Field::Height);
    const std::string without = NameWithout();
    // Only here can the name be typed. In the other branch it is plain text and input_Name is not
    // set, which is why OnRefresh tests it.
    if (Game::InAHomeArea() && !ServerlessConnect::HasOwnStore()) { // it is the garden's
        input_Name =
            Container().Add<Field>("input_Name", above, without.empty() ? Say("screen.settings.name") : without);
        input_Name->longest = GardenName::Longest;
        input_Name->onChange = [this](const std::string& name) { Rename(name); };
        // While a quest waits for the name, the board by the shore has an arrow too.
        Widget& place = input_Name->Add<Widget>("Arrow", input_Name->Area().AtLeft(250));
        // The arrow shows while the name board wants one, and goes as soon as the player is typing
        // in this field. The board is looked up at each check, since there may be none.
        UI_ArrowAlways::Show(place).SetShowByCondition([field = input_Name] {
            const auto board = Component_WorldUITextForNameBoard::Current();
            return board && board->GetArrowState() && TextInput::Focused() != field;
        });
    } else
        Container().Add<GardenName>("label_Name", above, Player().Name.empty() ? without : Player().Name,
                                    Skin::Dark(Skin::Heading, Align::Left));

    Container().Add<PushButton>("btn_CopyUID", below.CutLeft(64, Skin::Tabs).Middle(54, 48), Look::Sky, "ID").onClick =
        [] {
            // Asks for the id at the tap instead of reading the label, so it doesn't depend on the
            // last refresh.
            TarvoSdk::Instance().CopyText(UserId());
            Toast::ShowScreenTipFlyTip(Say("Script/Copy_Success"));
        };
    Container().Add<Label>("label_Version", below.CutRight(110), GameUtil::GetAppVersionLabel(),
                           Skin::Dark(Skin::Note, Align::Right, Skin::Quiet));
    // The version has the right edge, this gets 48 percent of what is left, and the id the
    // remainder. Both this and label_UID are built empty; OnRefresh writes them.
    lbl_Cloud = Container().Add<Label>("lbl_Cloud", below.CutRight(below.Width() * 0.48f, Skin::Tabs), "",
                                       Skin::Dark(Skin::Note, Align::Right, Skin::Quiet));
    label_UID = Container().Add<Label>("label_UID", below, "", Skin::Dark(Skin::Note, Align::Left, Skin::Quiet));
}
// An empty field leaves him the name that he has.
void UIPanel_Settings::Rename(const std::string& name) {
    if (name.empty()) return;
    // The name is in place before the action is registered, so whatever the action sets off
    // already finds the new one.
    Player().Name = name;
    GameActionHandler::RegisterAction({.type = GameActionTypeID::UserName});
    AutoCommit::Soon();
}

void UIPanel_Settings::AddSwitches(Rect room) {
    // The two pointers steer the loop below. Without a term the row is the purchase lock; without
    // turn the switch gets its handler after the loop, because it needs the panel. A row with turn
    // needs nothing more than its entry here.
    struct Row {
        const char *name, *icon, *term;
        bool isOn;
        void (*turn)(bool on);
    };
    const Row rows[] = {
        {"btn_Audio", "icon_Sound", "screen.settings.sound", !AudioManager::IsSoundOff(), AudioManager::SoundToggled},
        {"btn_Effect", "icon_Music", "screen.settings.music", !MusicManager::IsMusicOff(), MusicManager::MusicToggled},
        {"btn_TapConfirm", "icon_SecondTap", "screen.settings.secondTap", *DrawnObject::IsTapConfirm, nullptr},
        {"btn_Haptic", "icon_Vibration", "screen.settings.vibration", *VibrateSystem::IsHapticsActive,
         VibrateSystem::SetHapticsActive},
        {"btn_Push", "icon_Reminder", "screen.settings.reminders", UPushNotification::IsOn(), UPushNotification::SetOn},
        {"btn_Lock", "icon_Lock", nullptr, !Game::CanMakePurchase(), nullptr},
    };
    std::size_t next = 0;
    for (Rect place : room.Rows(int(std::size(rows)), Skin::Tabs)) {
        // Counts on before a row can be skipped, so rows and places stay in step. Without the
        // lock's panel the sixth place simply stays empty.
        const Row& row = rows[next++];
        if (!row.term && !Templates::Has(Lock)) continue;
        Container().Add<Pane>("row", place, Skin::Style(Look::Card));
        place = place.Inside(20, 4).Moved(0, 3);
        Container().Add<Sprite>("icon", place.CutLeft(52, Skin::Tabs).Middle(52, 52), row.icon);
        Switch& toggle =
            Container().Add<Switch>(row.name, place.CutRight(Switch::Width, 16).Middle(Switch::Width, Switch::Height));
        toggle.Set(row.isOn);
        Container().Add<Label>("label", place, Say(row.term ? row.term : "Script/NoPurchaseMode_Enable"),
                               Skin::Dark(Skin::Body, Align::Left));
        if (row.turn)
            toggle.onChange = [turn = row.turn](bool on) {
                // The handler holds its own copy of the function pointer, since rows is gone by
                // the time the switch is touched.
                turn(on);
                AutoCommit::Soon();
            };
        else if (row.term)
            btn_TapConfirm = toggle;
        else
            btn_Lock = toggle;
    }
    // Switching off asks first, and so it stays as it is until then.
    btn_TapConfirm->onChange = [this](bool on) {
        // Turning it off, step by step: IsTapConfirm is still true, OnRefresh puts the switch back
        // to on, and the question opens. Only its btn_OK stores false, and then it refreshes this
        // panel again.
        if (on) DrawnObject::SetTapConfirm(true);
        AutoCommit::Soon();
        OnRefresh();
        if (!on) UIManager::OpenUIPanel<UIPanel_TapConfirm>({}, UILayer::Popup, ShowUIType::AddFirst, false);
    };
    // Not set when the lock's panel has no template and its row was skipped.
    if (btn_Lock)
        btn_Lock->onChange = [this](bool) {
            // The value the switch was moved to is ignored: it goes back to what CanMakePurchase
            // says, and the change is left to the panel that opens.
            OnRefresh();
            Opens(Lock)();
        };
}

namespace {
// What is his own, what he has with others, and what nobody comes here for, though whoever looks for it finds it.
enum class Group { Own, Others, Papers };
// One button before it is built. The group decides its look and how many share a line; isShown is
// settled when the list is made, so a later change needs the panel built anew.
struct Choice {
    const char *name, *icon;
    std::string text;
    Group group;
    bool isShown;
    std::function<void()> tap;
};
std::vector<Choice> Choices() {
    using enum Group;
    const bool isCN = ServerlessConnect::IsCN(), hasOwnStore = ServerlessConnect::HasOwnStore();
    TarvoSdk& sdk = TarvoSdk::Instance();
    // The order here is the order on the panel. Keep each group together, since AddButtons starts
    // a new line whenever the group changes. The taps run long after this function has returned:
    // [&] works for sdk because that is itself a reference, but a local such as isCN must not be
    // used in them.
    std::vector<Choice> choices{
        {"btn_Language", "icon_Language", Say("screen.settings.language"), Own, true, Opens("UIPanel_ChooseLanguage")},
        {"btn_Cloud", "icon_Cloud", Say("screen.settings.account"), Own, Templates::Has(Account), Opens(Account)},
        {"btn_CDKey", "icon_gift", Say(isCN ? "window.cdkey.title2" : "window.cdkey.title"), Own, true,
         GiftCodes::Open},
        {"btn_Contact", "icon_Mail", Say("screen.settings.contact"), Own, !isCN, UIPanel_Settings::ContactUsAction},
        {"btn_ResetPurchase", "icon_Again", Say("screen.settings.restore"), Own, isCN && !hasOwnStore,
         [&] { sdk.HasPaid(-1); }},
        {"btn_Debug", "icon_Settings", "GM", Own, DebugSwitches::Instance().DebugSettingForm,
         Opens("UIPanel_DEBUG_GM")},
        {"btn_Archievement", "icon_Trophy", Say("window.settings.achievement.recipes"), Others, !isCN,
         [&] { sdk.DisplayArchievements(); }},
        {"btn_Ranking", "icon_Medal", Say("window.settings.leaderboard.recipes"), Others, !isCN,
         [&] { sdk.DisplayLeaderboards(); }},
        {"btn_LikeUs", "icon_Rate", Say("screen.settings.rate"), Others, !isCN, Opinions::Rate},
        {"btn_Share", "icon_Share", Say("window.button.fbshare"), Others, !isCN,
         [&] { sdk.ShareOnFacebook("settings"); }},
        {"btn_MoreGame", "icon_Games", Say("screen.settings.moreGames"), Others,
         !isCN && Templates::Has("UIPanel_MoreGame"), Opens("UIPanel_MoreGame")},
        {"btn_TermsOfuse", "", Say("screen.settings.terms"), Papers, !hasOwnStore,
         [&] { sdk.ShowUserAgreementDialog(); }},
        {"btn_Privacy", "", Say("screen.settings.privacy"), Papers, !hasOwnStore, [&] { sdk.ShowPrivacyDialog(); }},
        {"btn_deleteUser", "", Say("screen.settings.deleteAccount"), Papers, !hasOwnStore,
         [&sdk] {
             // The address is read from the remote config at the tap, not when the list is made.
             sdk.DisplayUrl(Say("screen.settings.deleteAccount"), sdk.GetRemoteConfigString("delete_user_url"));
             QZAnalyticsHelper::AdjustTrack("delete_user");
         }},
    };
    // Hidden choices are taken out before the lines are formed, so they leave no gaps between the
    // others.
    std::erase_if(choices, std::not_fn(&Choice::isShown));
    return choices;
}
void AddChoice(Widget& panel, const Choice& choice, const Rect& place) {
    if (choice.group == Group::Own) {
        panel.Add<PushButton>(choice.name, place, Look::Sky, WithIcon(choice.icon, choice.text), Skin::Body).onClick =
            choice.tap;
        return;
    }
    Button& button = panel.Add<Button>(choice.name, place);
    button.onClick = choice.tap;
    // Papers are quiet text without card or sprite, so that they stand back behind the other two
    // groups.
    if (choice.group == Group::Papers) {
        button.caption = {choice.text, Skin::Dark(Skin::Note, Align::Centre, Skin::Quiet)};
    } else {
        button.caption = {WithIcon(choice.icon, choice.text), Skin::Dark(Skin::Body)};
        button.style = &Skin::Style(Look::Card);
    }
}
} // namespace

void UIPanel_Settings::AddButtons(Rect room) {
    std::vector<std::vector<Choice>> lines;
    for (const Choice& choice : Choices()) {
        const std::size_t across = choice.group == Group::Papers ? 3 : 2;
        // A line ends when it is full or the group changes. Five choices of Own give lines of 2, 2
        // and 1, and the first of Others opens a fourth line although the third has room.
        if (lines.empty() || lines.back()[0].group != choice.group || lines.back().size() == across)
            lines.emplace_back();
        // Follows every new line at once, so no line is empty and its first entry can stand for
        // the group of all.
        lines.back().push_back(choice);
    }
    constexpr int switches = 6; // they stand beside these
    // At least six rows, so that the buttons keep level with the switches even when there are
    // fewer lines. Three lines of Own, three of Others and one of Papers make seven, and then the
    // rows become lower than those of the switches. Raise the number when a switch is added.
    const std::vector<Rect> rows = room.Rows(std::max(switches, int(lines.size())), Skin::Tabs);
    for (std::size_t i = 0; i < lines.size(); ++i) {
        const std::vector<Choice>& line = lines[i];
        // Papers share the whole width among as many as there are. The others keep two columns, so
        // a single button in its line is still half as wide as the block.
        const int across = line[0].group == Group::Papers ? int(line.size()) : 2;
        const std::vector<Rect> places = rows[i].Columns(across, Skin::Cards);
        // The height is capped at 84 and the button centred in its row, so tall rows don't stretch
        // it.
        for (std::size_t k = 0; k < line.size(); ++k)
            AddChoice(Container(), line[k], places[k].Middle(places[k].Width(), std::min(rows[i].Height(), 84.f)));
    }
}

void UIPanel_Settings::OnRefresh() {
    // While the player is typing the field is left alone, or a refresh would replace his
    // half-written name with the stored one.
    if (input_Name && TextInput::Focused() != input_Name) input_Name->SetText(Player().Name);
    btn_TapConfirm->Set(*DrawnObject::IsTapConfirm);
    if (btn_Lock) btn_Lock->Set(!Game::CanMakePurchase());
    label_UID->SetText(UserId());
    // Comes from a hook that yields an empty text by default, which is shown as not active.
    const std::string saved = LastSave();
    lbl_Cloud->SetText(saved.empty() ? Say("Dialogs/Cloud_Settings_StateLabel_NotActive")
                                     : Say("window.settings.Cloud_SaveFound.recipes") + " [D8321F](" + saved + ")[-]");
    pip->Show(PipManager::IsOn("btn_Profile"));
    // An id without a definition leaves the sprite as it was.
    if (ProfileDefinition::GetDefinition(Player().ProfilePicUrl)) sprite_profile->name = Player().ProfilePicUrl;
}
void UIPanel_Settings::OnOpened() {
    // Kept for OnRemove, which can't tell a first name from a changed one by the stored name
    // alone, as Rename has overwritten it by then.
    nameBefore = Player().Name;
}
// A garden that has just got its name shows it.
void UIPanel_Settings::OnRemove() {
    // Stands before the early return, so the changes are committed whether or not there is a board
    // to show.
    Commit();
    const auto board = Component_WorldUITextForNameBoard::Current();
    // Goes on only from no name to some name: from empty to "Rose" the view moves, from "Rose" to
    // "Lily" it doesn't.
    if (!board || !nameBefore.empty() || Player().Name.empty()) return;
    constexpr float wait = 0.5f, lookTime = 2.5f;
    // The delay hangs on the board and not on this panel, which is just being removed. The place
    // is worked out now and carried along.
    Tweens::After(*board, wait, [at = WorldPoint(board->GetObject().World().position.XY())] {
        CameraManager::Instance().SwoopTo(at, {}, 0.045f);
    });
    // Counted from now, so the half second of waiting is added to the 2.5 seconds of looking: 3 in
    // all.
    Popups::LeaveSeen(wait + lookTime);
}

void UIPanel_TapConfirm::InitPanel() {
    // The sentence has one sign for all three of them: "picks up {0}, {0} or {0} at once".
    const std::string term = Say("window.settings.CollectionConfirmation.description");
    constexpr const char* icons[] = {"icon_Coins", "icon_Crystals", "icon_Mana"};
    std::string text;
    std::size_t next = 0, from = 0;
    // Each sign found takes the next icon, and the search goes on three characters later, behind
    // the sign. With "{0} or {0}" the result is coins, " or ", crystals, and mana is left over; a
    // fourth sign would be dropped without an icon.
    for (std::size_t at; (at = term.find("{0}", from)) != term.npos; from = at + 3) {
        text += term.substr(from, at - from);
        if (next < std::size(icons)) text += "<sprite name=" + std::string(icons[next++]) + ">";
    }
    // What follows the last sign is added here; a sentence without signs comes through whole.
    AddMessage({.title = Say("screen.settings.secondTap.title"), .text = text + term.substr(from)});
    // Has no action: the setting was never changed, so keeping it needs nothing.
    AddAnswer("btn_Cancel", Look::Sky, Say("screen.settings.secondTap.keep"));
    AddAnswer("btn_OK", Look::Coral, Say("screen.settings.secondTap.off"), [] {
        DrawnObject::SetTapConfirm(false);
        AutoCommit::Soon();
        // The settings may have been closed while the question stood open.
        if (const auto settings = UIManager::TryGetUI<UIPanel_Settings>()) settings->OnRefresh();
    });
}

void InstallSettings() {
    VibrateSystem::Install();
    GiftCodes::Install();
    Templates::Add<UIPanel_Settings>();
    Templates::Add<UIPanel_TapConfirm>();
    // Given as a function, so the values are read when the state is asked for and not at
    // installation.
    DevTools::AddState("settings", [] {
        return Json::Object{{"sound", !AudioManager::IsSoundOff()},    {"music", !MusicManager::IsMusicOff()},
                            {"secondTap", *DrawnObject::IsTapConfirm}, {"vibration", *VibrateSystem::IsHapticsActive},
                            {"reminders", UPushNotification::IsOn()},  {"name", Player().Name}};
    });
}
