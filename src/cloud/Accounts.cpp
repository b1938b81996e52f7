/*
 * Gathers the data for three panels and draws them: the account with its sign-ins, the form for an
 * e-mail address, and the choice between the garden on the device and the one on the server.
 * InstallAccounts gives UIManager a function for each that fills in values and callbacks, and
 * through these callbacks the panels save, load, sign in and choose. The account and the choice
 * build their page anew in OnRefresh, inside a window that InitPanel made once. In the choice a
 * first tap only marks a garden, and a later one carries it out.
 */
#include "cloud/Accounts.h"
#include "bridge/Region.h"
#include "bridge/TarvoSdkBase.h"
#include "cloud/RestoreUtils.h"
#include "cloud/ServerManager.h"
#include "definitions/Currencies.h"
#include "engine/Text.h"
#include "foundation/Clock.h"
#include "foundation/Terms.h"
#include "foundation/TimeText.h"
#include "hud/UIPanel_Settings.h"
#include "persistence/Player.h"
#include "persistence/Prefs.h"
#include "ui/Messages.h"
#include "ui/Toast.h"

using Align = TextStyle::Align;

namespace {
void Tell(const char* term) {
    Toast::ShowScreenTipFlyTip(Say(term));
}

// What is typed is nobody else's business.
class PasswordField : public Field {
public:
    using Field::Field;
    // The stars are there only while the base class draws. The real text has to be back
    // afterwards, because the sign-in reads it with Text(). One star for each byte keeps the
    // length the same for the base class.
    void Draw(const Brush& brush) override {
        const std::string password = Text();
        SetText(std::string(password.size(), '*'));
        Field::Draw(brush);
        SetText(password);
    }
};

// ---- What the panels show

constexpr const char* Address = "sk_email_address";

struct ProviderRow {
    const char *name, *picture, *term;
};
// A store of its own is asked about first, so it wins even where IsCN holds too. Account then puts
// in a single row named "store" instead.
std::vector<ProviderRow> ProvidersHere() {
    if (ServerlessConnect::HasOwnStore()) return {}; // whom his store has signed in, nobody else can
    if (ServerlessConnect::IsCN())
        return {{"qq", "icon_Login_QQ", "window.account.qq"}, {"wechat", "icon_Login_WeChat", "window.account.wechat"}};
    return {{TarvoSdk::ProviderID_Google, "icon_Login_Google", "window.account.google"},
            {TarvoSdk::ProviderID_FaceBook, "icon_Login_FaceBook", "window.account.fb"},
            {TarvoSdk::ProviderID_Email, "icon_Login_Email", "window.account.email"}};
}
UIPanel_AccountLogin::Data Account() {
    TarvoSdk& sdk = TarvoSdk::Instance();
    UIPanel_AccountLogin::Data data;
    // The Firestore ID goes first, and a player without one is shown the Id from his Player. The
    // button that copies takes the same value.
    data.playerID =
        RestoreUtils::FirestoreID().empty() ? QZUserModel::Player::Instance().Id : RestoreUtils::FirestoreID();
    data.lastSave = ServerManager::LastSave();
    // Tap knows this row by the name "store" and does nothing for it, so the two names have to
    // stay the same.
    if (ServerlessConnect::HasOwnStore())
        data.providers.push_back(
            {.name = "store", .picture = "icon_Market", .isLinked = true, .linkedName = sdk.IsCNProviderPlatform()});
    for (const auto& [name, picture, term] : ProvidersHere())
        data.providers.push_back({.name = name,
                                  .picture = picture,
                                  .term = term,
                                  .isLinked = RestoreUtils::IsLinked(name),
                                  .canUnlink = sdk.CanUnlink(name),
                                  .linkedName = sdk.GetProviderLinkedDisplayName(name)});
    const bool isKnown = std::ranges::any_of(data.providers, &UIPanel_AccountLogin::Provider::isLinked);
    // Wraps a call so that it runs only for a player who can be found again: one with a linked
    // provider, or one who isn't anonymous while IsFirestoreUpdate holds. Others get a tip
    // instead. isKnown is copied when the data is built, while RestoreUtils is asked at the tap.
    const auto whenKnown = [=](void (*call)()) {
        return [=] {
            if (!isKnown && (RestoreUtils::IsAnonymous() || !RestoreUtils::IsFirestoreUpdate()))
                return Tell("window.account.unbound");
            call();
        };
    };
    data.saveNow = whenKnown(ServerManager::SaveNow);
    data.load = whenKnown(ServerManager::LoadNow);
    // The e-mail provider needs an address and a password first, so it opens its own form, which
    // calls SignInWith later. The others sign in at once.
    data.link = [](const std::string& provider) {
        if (provider != TarvoSdk::ProviderID_Email) return RestoreUtils::SignInWith(provider);
        UIManager::OpenUIPanel("UIPanel_EmailLogin", UILayer::PopupNear, ShowUIType::AddFirst, false);
    };
    data.unlink = RestoreUtils::UnlinkProvider;
    return data;
}
UIPanel_EmailLogin::Data Email() {
    // Only the address is written to the prefs here; the password is just handed on to SignInWith.
    return {.address = SaveUtils::GetString(Address),
            .keep = [](const std::string& address) { SaveUtils::SetString(Address, address); },
            .signIn =
                [](const std::string& address, const std::string& password) {
                    RestoreUtils::SignInWith(TarvoSdk::ProviderID_Email, address, password);
                }};
}
UIPanel_CloudSelect::Data Gardens() {
    UIPanel_CloudSelect::Data data;
    const QZUserModel::Player& player = QZUserModel::Player::Instance();
    data.device = {.name = player.Name,
                   .lv = player.curentLevel,
                   .exp = player.curentExperience,
                   .coin = Currencies::GetCurrencyAmount(CurrencyID::Emblems),
                   .premium = Currencies::GetCurrencyAmount(CurrencyID::Premium)};
    // Without an open question the server's side keeps its defaults: level 1, no name and no
    // coins.
    if (const auto& question = ServerManager::Question()) {
        const Json& garden = question->garden;
        data.server = {.name = garden.GetString("user_name"),
                       .lv = garden.GetInt("lv"),
                       .exp = garden.GetInt("exp"),
                       .coin = garden.GetInt("coin"),
                       .premium = garden.GetInt("premium")};
        const DateTime saved = question->Time();
        const double ago = std::max(60., TimerService::UtcNow() - saved);
        data.server.when = saved == DateTime() ? "???" : std::string(Text::Trim(TimeText::GetFormatTime(ago)));
    }
    data.isDeviceKept = ServerManager::IsKeptElsewhere();
    data.choose = [](UIPanel_CloudSelect::Garden which) {
        ServerManager::Choose(which == UIPanel_CloudSelect::Garden::Server);
    };
    return data;
}
} // namespace

void InstallAccounts() {
    // The functions themselves are handed over, not their results, so the data can be gathered
    // when a panel needs it.
    UIManager::Add<UIPanel_AccountLogin>(Account);
    UIManager::Add<UIPanel_EmailLogin>(Email);
    UIManager::Add<UIPanel_CloudSelect>(Gardens);
    UIPanel_Settings::LastSave.Answer(ServerManager::LastSave);
}

// ---- The account

void UIPanel_AccountLogin::InitPanel() {
    room = AddWindow({1460, 780}, Look::Sky, "Quendra ID"); // the same in all languages
}
void UIPanel_AccountLogin::OnRefresh() {
    if (page) Scene::Instance().Destroy(page->GetObject());
    page = Container().Add<Panel>("page", room);
    Rect rest = page->Area();
    // Each cut takes its piece off the rectangle, so the order makes the layout: 46 percent at the
    // left for the save, then 56 at the foot for the ID, and what is left for the providers.
    AddSave(rest.CutLeft(rest.Width() * 0.46f, Skin::Padding));
    Rect foot = rest.CutBottom(56, Skin::Cards);
    // The ID is copied into the handler, which then needs neither the panel nor its data.
    page->Add<PushButton>("Btn_CopyID", foot.CutLeft(64, Skin::Tabs).Middle(64, 54), Look::Sky, "ID").onClick =
        [id = data.playerID] {
            TarvoSdk::Instance().CopyText(id);
            Tell("Script/Copy_Success");
        };
    page->Add<Label>("_playerID", foot, data.playerID, Skin::Dark(Skin::Note, Align::Left, Skin::Quiet));
    AddProviders(rest);
}
// Safe or not: that is what he came to see.
void UIPanel_AccountLogin::AddSave(Rect room) {
    const bool isSafe = !data.lastSave.empty();
    page->Add<Box>("save", room, Skin::Style(isSafe ? Look::Card : Look::CardGold));
    room = room.Moved(0, 4).Inside(32, 28);
    const std::vector<Rect> halves = room.CutBottom(104, Skin::Cards).Columns(2, Skin::Cards);
    const auto add = [&](const char* name, const Rect& place, Look look, const char* term, std::function<void()> call) {
        // Refresh comes after the call, so that the page can show what the call has changed. The
        // handler holds its own copy of the function and doesn't depend on data staying as it is.
        page->Add<PushButton>(name, place.Middle(place.Width(), 96), look, Say(term), 32).onClick =
            [this, call = std::move(call)] {
                call();
                Refresh();
            };
    };
    add("Btn_Save", halves[0], Look::Leaf, "window.account.save", data.saveNow);
    add("Btn_Recovery", halves[1], Look::Sky, "window.account.recovery", data.load);
    // Cut from the bottom up: the time of the last save lies right above the buttons, the state
    // above it, and the picture gets the height that remains.
    page->Add<Label>("_lastLoginTime", room.CutBottom(48), data.lastSave,
                     Skin::Dark(Skin::Value, Align::Centre, Skin::Quiet));
    page->Add<Label>(
        "_lbl_state", room.CutBottom(64),
        Say(isSafe ? "Dialogs/CloudSave_Upload_SaveSuccess" : "Dialogs/Cloud_Settings_StateLabel_NotActive"),
        Skin::Dark(44));
    const Rect picture = room.Middle(300, room.Height());
    page->Add<Sprite>("picture", picture, isSafe ? "icon_Cloud" : "icon_Device");
    if (isSafe) page->Add<Sprite>("tick", picture.Moved(110, -60).Middle(84, 84), "icon_Tick");
}
void UIPanel_AccountLogin::AddProviders(Rect room) {
    std::size_t next = 0;
    for (const Rect& place : room.Rows(int(data.providers.size()), Skin::Cards)) {
        const Provider& provider = data.providers[next++];
        // A row is at most 150 high, so the single row of a store doesn't stretch over the whole
        // side.
        ListRow& row = page->Add<ListRow>("Btn_Login_" + provider.name,
                                          place.Middle(place.Width(), std::min(place.Height(), 150.f)));
        const char* linked = provider.canUnlink ? "Dialogs/Cloud_Settings_FB_Button_TapToDisconnect"
                                                : "Dialogs/Cloud_Settings_Connectted";
        // An account with a display name appears under that name, otherwise under the provider's
        // term. Once linked, the row loses its button text and gets a note and a tick instead.
        row.Set({.name = provider.linkedName.empty() ? Say(provider.term.c_str()) : provider.linkedName,
                 .picture = provider.picture,
                 .note = provider.isLinked ? Say(linked) : "",
                 .button = provider.isLinked ? "" : Say("window.account.signin"),
                 .buttonLook = Look::Leaf});
        if (provider.isLinked) row.AtRight<Sprite>("tick", 58, "icon_Tick");
        // The provider is copied, since a reference into data.providers would dangle once the list
        // is replaced. The row and its button do the same, so it doesn't matter which of them is
        // hit.
        row.onClick = row.btn->onClick = [this, provider] { Tap(provider); };
    }
}
// canUnlink decides here, not isLinked, so a linked row that can't be unlinked goes to link as
// well. Unlinking waits for an answer, and the popup gets copies of the function and the name, so
// it needs nothing from this panel.
void UIPanel_AccountLogin::Tap(const Provider& provider) {
    if (provider.name == "store") return; // it has signed him in itself
    if (!provider.canUnlink) {            // also where the wrong one is connected: he may have another
        data.link(provider.name);
        Refresh();
    } else
        UIPanel_EasyPopup_TwoButton::Open(
            {.title = Say("Script/Android_BackExitConfirm_Header2"),
             .content = Say("window.account.unbindingdesc"),
             .funcAction = [unlink = data.unlink, name = provider.name] { unlink(name); }});
}

void UIPanel_EmailLogin::InitPanel() {
    // Asks for the height of two fields and 24 between them. One is cut from the top and one from
    // the bottom, which leaves the gap in the middle.
    Rect room = AddMessage({.title = Say("window.account.email"), .look = Look::Sky, .more = 2 * Field::Height + 24});
    Field& address = Container().Add<Field>("_address", room.CutTop(Field::Height), Say("window.accountemail.account"));
    Field& password =
        Container().Add<PasswordField>("_password", room.CutBottom(Field::Height), Say("window.accountemail.password"));
    address.SetText(data.address);
    // Connected after the stored address is filled in, so that only later changes are written
    // back.
    address.onChange = data.keep;
    // Nothing is sent while a field is empty; the tip names the first one missing, the address
    // before the password. A complete form stays open here after signIn.
    AddAnswer("Btn_Submit", Look::Leaf, Say("window.account.signin")).onClick = [this, &address, &password] {
        if (address.Text().empty()) return Tell("window.accountemail.account");
        if (password.Text().empty()) {
            password.Focus();
            return Tell("window.accountemail.password");
        }
        data.signIn(address.Text(), password.Text());
    };
}

// ---- Two gardens

void UIPanel_CloudSelect::InitPanel() {
    SetClosedBeside(false);
    room = AddWindow({1300, 940}, Look::Sky, Say("window.progress.save.title"));
    // The ribbon is found by its name, so the window has to be there first. It is kept because
    // OnRefresh changes its caption once a garden is chosen.
    label_Title = Container().GetObject().Find("label_Title")->Get<Ribbon>();
}
void UIPanel_CloudSelect::OnRefresh() {
    if (page) Scene::Instance().Destroy(page->GetObject());
    page = Container().Add<Panel>("page", room);
    label_Title->caption.text = Say(chosen ? "window.progress.override.title" : "window.progress.save.title");
    Rect rest = page->Area();
    page->Add<Label>("label_Desc", rest.CutTop(96, Skin::Cards).Inside(60, 0), Words(), Skin::Dark(34));
    const std::vector<Rect> halves = rest.Columns(2, 56);
    AddCard(halves[0], Garden::Device);
    AddCard(halves[1], Garden::Server);
}
std::string UIPanel_CloudSelect::Words() const {
    if (!chosen) return Say("window.progress.save.message");
    const auto name = [this](Garden which) { // a new one has none yet
        const std::string level = "<sprite name=icon_Level>" + std::to_string(Of(which).lv);
        return Of(which).name.empty() ? level : Of(which).name + " " + level;
    };
    // The garden that wasn't chosen is the one to be lost, and the texts name it. A warning goes
    // before the other messages, and the "kept" message can come only with the server chosen, as
    // it speaks of the device's garden.
    const std::string lost = name(chosen == Garden::Device ? Garden::Server : Garden::Device);
    if (isWarned) return Say("window.progress.override.ahead", lost);
    return Say(chosen == Garden::Device ? "window.progress.override.message.device"
               : data.isDeviceKept      ? "window.progress.override.message.kept"
                                        : "window.progress.override.message.server",
               name(*chosen), lost);
}
void UIPanel_CloudSelect::AddCard(Rect room, Garden which) {
    const Progress& its = Of(which);
    // Being ahead goes by level first and by experience only at equal levels: level 12 with 0
    // beats level 11 with 900. If both are equal, neither is ahead and both cards look alike.
    const bool isDevice = which == Garden::Device, isLost = chosen && chosen != which, isAhead = IsAhead(which);
    const std::string number = isDevice ? "0" : "1";
    AddAnswer(room.CutBottom(108, 4).Middle(400, 108), which);
    Panel& card = page->Add<Panel>("card" + number, room);
    // Before a choice only the garden ahead is gold. After it the chosen one is, and the other
    // turns to CardOff whatever its progress.
    const Look face = chosen || isAhead ? Look::CardGold : Look::Card;
    card.Add<Box>("face", card.Area(), Skin::Style(isLost ? Look::CardOff : face));
    Rect inside = card.Area().Moved(0, 4).Inside(28, 20);
    Rect head = inside.CutTop(100);
    card.Add<Sprite>("picture", head.CutLeft(100, 18), isDevice ? "icon_Device" : "icon_Cloud");
    head.CutRight(30); // the tick
    card.Add<Label>("label_Card" + number + "_4", head.CutBottom(44),
                    isDevice ? Say("window.progress.save.state.current")
                             : Say("window.progress.save.state.then", its.when),
                    Skin::Dark(Skin::Body, Align::Left, Skin::Quiet));
    card.Add<Label>(
        "label_Where", head,
        Say(isDevice ? "Dialogs/Cloud_Settings_StateLabel_NotActive" : "Dialogs/Cloud_Settings_StateLabel_Active"),
        Skin::Dark(34, Align::Left));
    card.Add<Label>("label_Card" + number + "_2", inside.CutBottom(56),
                    "<sprite name=icon_Coins>" + Text::FormatWithCommas(its.coin) + "    <sprite name=icon_Crystals>" +
                        Text::FormatWithCommas(its.premium),
                    Skin::Dark(Skin::Value));
    card.Add<Label>("label_Card" + number + "_1", inside.CutBottom(44),
                    "<sprite name=icon_Experience>" + Text::FormatWithCommas(its.exp),
                    Skin::Dark(Skin::Body, Align::Centre, Skin::Quiet));
    // The star shows who is ahead by its size: with 200 of height left it is 220 for the garden
    // ahead and 165 for the other.
    const float side = std::min(inside.Height() + 20, 300.f) * (isAhead ? 1 : 0.75f);
    Sprite& star = card.Add<Sprite>("star", inside.Middle(side, side), "icon_Level");
    star.Add<Label>("label_Card" + number + "_0", star.Area().Moved(0, -4), std::to_string(its.lv),
                    Skin::Light(side * 0.36f, Look::Sun));
    if (isLost) card.GetObject().SetAlpha(0.55f);
    if (chosen == which) card.Add<Sprite>("tick", card.Area().AtRight(92).AtTop(92).Moved(14, 14), "icon_Tick");
}
// Chooses that garden, then takes the choice back or makes it good.
void UIPanel_CloudSelect::AddAnswer(const Rect& place, Garden which) {
    const bool isDevice = which == Garden::Device, isLost = chosen && chosen != which;
    const char *name = isDevice ? "btn_Func_0" : "btn_Func_1",
               *term = isDevice ? "window.progress.save.button.device" : "window.progress.save.button.server";
    // Once a garden is chosen, the button under the other one becomes the cancel button, with its
    // own name and text. Look::Leaf marks the garden ahead only until then.
    PushButton& answer =
        page->Add<PushButton>(isLost ? "btn_Cancel" : name, place, IsAhead(which) && !chosen ? Look::Leaf : Look::Sky,
                              Say(isLost ? "common.button.cancel" : term), 38);
    if (!chosen || isLost)
        answer.onClick = [this, which, isLost] {
            // The warning is reset with every change of choice, so a new choice is warned about
            // again. OnRefresh goes last because it destroys the page that this button sits on.
            chosen = isLost ? std::optional<Garden>() : which;
            isWarned = false;
            OnRefresh();
        };
    else { // not with the same tap
        answer.SetLook(Look::Off);
        // The refresh has put a new button under the finger, and it has no onClick until the delay
        // is over, so a double tap can't choose and confirm at once. After a warning the page is
        // rebuilt and the wait starts again.
        Tweens::After(answer, 1, [this, which, &answer] {
            answer.SetLook(Look::Leaf);
            answer.onClick = [this, which] {
                constexpr int far = 8; // levels: weeks of play
                const Garden lost = which == Garden::Device ? Garden::Server : Garden::Device;
                const bool isKept = lost == Garden::Device && data.isDeviceKept;
                // Choosing level 20 over level 28 warns, over level 27 it doesn't. The exchange
                // sets the flag and returns the old value, so the first tap shows the warning and
                // the next one passes. It stands last in the condition, so the flag is set only
                // when a warning is due, and a garden that is kept elsewhere needs none.
                if (!isKept && Of(lost).lv >= Of(which).lv + far && !std::exchange(isWarned, true)) return OnRefresh();
                data.choose(which);
                // Calls the base class directly: the panel's own version would see that chosen is
                // still set and take the choice back instead of closing.
                PopupUIBase::CloseBtnClickedEvent();
            };
        });
    }
}
// The cross first takes a choice back.
void UIPanel_CloudSelect::CloseBtnClickedEvent() {
    // Closes without calling data.choose, so leaving this way picks neither garden.
    if (!chosen) return PopupUIBase::CloseBtnClickedEvent();
    chosen.reset();
    isWarned = false;
    OnRefresh();
}
