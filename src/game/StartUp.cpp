/*
 * Asks what must be settled while the game loads: consent to the terms, how old the player is, and
 * whether the device shows the right day. InstallStartUp registers the panels and enters a wait
 * for each question, which GameLoader begins when the step of that name comes. Each wait returns a
 * promise that is resolved at once where the question isn't needed, and otherwise through the
 * callback its panel was opened with. Consent and age are kept in the prefs of the device and
 * committed before the loading goes on. The store's answers arrive as signals and reach ComeIn
 * through isKnownToStore.
 */
#include "game/StartUp.h"
#include "bridge/Region.h"
#include "bridge/TarvoSdkListener.h"
#include "definitions/Remote.h"
#include "engine/RunSettings.h"
#include "engine/Web.h"
#include "foundation/LoadScript.h"
#include "foundation/SceneAttachment.h"
#include "foundation/Terms.h"
#include "foundation/TimerSystem.h"
#include "motion/Tween.h"
#include "persistence/DeviceTime.h"
#include "persistence/Prefs.h"
#include "ui/LanguageObjects.h"
#include "ui/LoadingScreen.h"
#include "ui/Toast.h"
#include "ui/UIManager.h"

using Align = TextStyle::Align;

namespace {
constexpr UILayer Front = UILayer::UITutor; // before the picture of the loading screen
constexpr const char *HasRead = "startgame_readsuccess_cn", *Age = "certage";
constexpr int GrownUp = 18;

LocalCachePrefs& Device() {
    return LocalCachePrefs::Instance();
}
// Nothing else of the game is loaded yet that could be saved along with it.
void Keep() {
    // Commits the device's store by itself.
    LocalStore::Instance().Commit();
}
// The picture of the loading screen, without anything that loads.
void AddSea(Panel& panel, Vec2 size) {
    LoadingScreen& sea = panel.Add<LoadingScreen>("sea", size, "");
    for (const char* part : {"m_loadProgressBar", "SplashChange"}) sea.GetObject().Find(part)->SetActive(false);
}
// People may take as long as they like to read and answer. With a finite patience GameLoader::Do
// would throw, and as none of these steps is optional, the whole loading would fail.
LoadScript::Wait Patiently(Promise<> (*ask)()) {
    return {ask, std::numeric_limits<float>::infinity()};
}

// The promise is settled by the start button alone. The consent is committed first, so it is
// already kept if the game ends during the rest of the loading.
Promise<> AskForConsent() {
    auto [promise, resolver] = Promise<>::Make();
    UIManager::OpenUIPanel<UIPanel_Startgame>({[resolver] {
                                                  Device().SetBool(HasRead, true);
                                                  Keep();
                                                  resolver.Resolve();
                                              }},
                                              Front);
    return promise;
}
// Some stores let nobody play whom they don't know. Without that he is back before the start.
const PerRun<std::optional<bool>> isKnownToStore; // once it has answered
Routine ComeIn(Promise<>::Resolver in) {
    // At each start, unless the game only begins again by itself. The second time his tick is there already.
    if (!Device().GetBool(HasRead) || RunSettings::Instance().level.empty()) co_await AskForConsent();
    // Goes round until the store knows the player. Where there is no such store the body is never
    // entered, and consent is enough.
    while (ServerlessConnect::HasOwnStore()) {
        // Has to come before the sign-in: otherwise the refusal of the last round would end the
        // wait at once, and an answer that comes immediately would be wiped out.
        isKnownToStore->reset();
        TarvoSdk::Instance().SignInWith("");
        co_await Until{[] { return isKnownToStore->has_value(); }};
        if (**isKnownToStore) break;
        // The panel is opened first, because the message is shown on it and it can only be found
        // once it is there. The wait comes last, so he reads the message while the panel is open.
        const Promise<> again = AskForConsent();
        if (const Ref<PopupUIBase> start = UIManager::GetUIByPrefabName("UIPanel_Startgame"))
            Toast::ShowScreenFlyTip2(Say("window.account.unconnect"), start->GetObject());
        co_await again;
    }
    in.Resolve();
}
Promise<> LetIn() {
    if (!ServerlessConnect::IsCN()) return Promise<>::Resolved();
    auto [promise, resolver] = Promise<>::Make();
    // The routine belongs to SceneAttachment and not to a panel, because it outlasts each panel it
    // opens.
    SceneAttachment::AttachRoutine(ComeIn(resolver));
    return promise;
}

// The server may know him already. A store of its own has asked him itself.
Promise<> AskWhoPlays() {
    // Nothing is asked outside CN, where the store does it, or when IsOpen finds that this player
    // needs no question.
    if (!ServerlessConnect::IsCN() || ServerlessConnect::HasOwnStore() || !UIPanel_Certification::IsOpen())
        return Promise<>::Resolved();
    auto [promise, resolver] = Promise<>::Make();
    // Used by both ways below, an answer without a pass and a call that failed. So the promise
    // gets settled by the server's pass or by the panel.
    const auto ask = [resolver] {
        UIManager::OpenUIPanel<UIPanel_Certification>({[resolver](int age) {
                                                          Device().SetInt(Age, age);
                                                          Keep();
                                                          resolver.Resolve();
                                                      }},
                                                      Front);
    };
    const Promise<Json> known = ServerlessConnect::Call("vq_require_verify", {});
    Living& owner = SceneAttachment::Instance();
    known.Then(owner, [=](const Json& data) {
        if (data.GetInt("pass") != 1) return ask();
        // The server tells only that he passed, not his age, so 18 is put down. That is enough for
        // IsOpen to say no at the next start, and then the server isn't called either.
        Device().SetInt(Age, GrownUp); // he may start without a network next time
        Keep();
        resolver.Resolve();
    });
    // Without a network the question is put to him directly, or the loading would wait here
    // without end.
    known.Catch(owner, [=](const std::string&) { ask(); });
    return promise;
}

std::string WhatTheClockShows() {
    const DateTime shown = Clock::LocalNow();
    // Five characters from the eleventh on are hours and minutes: "2031-05-17 08:30:00" gives
    // "08:30".
    const std::string months = Say("screen.day.months"), time = shown.ToString().substr(11, 5);
    // All months stand in one term, parted by blanks, so May, the 5th, is found at index 4. A
    // translation needs twelve names in order, with no blank inside a name.
    const std::string_view month = Text::Split(months, ' ')[std::size_t(shown.Month()) - 1];
    return Say("screen.day.text", shown.Day(), month, shown.Year(), time);
}
Promise<> AskForDay() {
    if (!DeviceTime::IsInDoubt()) return Promise<>::Resolved();
    auto [promise, resolver] = Promise<>::Make();
    UIManager::OpenUIPanel<UIPanel_WhatDay>({[resolver] { resolver.Resolve(); }}, Front);
    return promise;
}
} // namespace

// Has to run before the loading reaches these steps: a step without an entered wait is taken as
// having nothing to wait for, and its question would be passed over.
void InstallStartUp() {
    Templates::Add<UIPanel_Startgame>();
    Templates::Add<UIPanel_AgeReminder>();
    Templates::Add<UIPanel_Certification>();
    Templates::Add<UIPanel_WhatDay>();
    LoadScript::waits.Enter("consent", Patiently(LetIn));
    LoadScript::waits.Enter("identity", Patiently(AskWhoPlays));
    LoadScript::waits.Enter("day", Patiently(AskForDay));
    // Connected once for all sign-ins; ComeIn looks at the value each time it waits.
    TarvoSdkListener::OnSignInSuccess->Connect([](auto&) { *isKnownToStore = true; });
    TarvoSdkListener::OnSignInFailed->Connect([](auto&) { *isKnownToStore = false; });
}

// ---- The terms

void UIPanel_Startgame::InitPanel() {
    SetUseBlur(false);
    SetClosedBeside(false);
    AddSea(Container(), size);
    Container().Add<GameLoadingIconLocalize>("logo", Rect(240, 240));

    // Looks switched off but still takes clicks, so that OnClickStartGame can point to the missing
    // tick.
    btn_startgame =
        Container().Add<PushButton>("btn_startgame", {{0, -300}, {460, 136}}, Look::Off, Say("screen.start.go"), 56);
    btn_startgame->onClick = [this] { OnClickStartGame(); };

    // Leaves 40 at each side of a narrow screen and stops growing at 1360: a width of 1280 gives
    // 1200, one of 1920 gives 1360.
    Rect plate({0, -446}, {std::min(1360.f, size.x - 80), 116});
    Container().Add<Box>("plate", plate, Skin::Style(Look::Pill));
    plate = plate.Moved(0, 3).Inside(28, 14);
    // Each call cuts its button off the right end of plate, so privacy stands outermost and the
    // terms beside it. What is left afterwards becomes the tick button, which is why that one is
    // made last.
    const auto link = [&](const char* name, const char* term, void (TarvoSdk::*show)()) {
        Container()
            .Add<PushButton>(name, plate.CutRight(370, 14).Middle(370, 78), Look::Sky, Say(term), Skin::Body)
            .onClick = [show] { (TarvoSdk::Instance().*show)(); };
    };
    link("sprite_touch2", "screen.settings.privacy", &TarvoSdk::ShowPrivacyDialog);
    link("sprite_touch1", "screen.settings.terms", &TarvoSdk::ShowUserAgreementDialog);
    btn_Toogle = Container().Add<Button>("btn_Toogle", plate); // its words belong to it
    btn_Toogle->onClick = [this] { Tick(!*isToggleOK); };
    Rect inside = btn_Toogle->Area();
    // Takes the room of the box from inside, so the label further down gets only what is left.
    const Rect box = inside.CutLeft(78, 20).Middle(74, 74);
    btn_Toogle->Add<Box>("box", box, Skin::Style(Look::Field));
    sprite_toggle = btn_Toogle->Add<Sprite>("sprite_toggle", box.Inside(4), "icon_Tick");
    btn_Toogle->Add<Label>("label", inside, Say("screen.start.agree"), Skin::Dark(Skin::Value, Align::Left));
    UIPanel_AgeReminder::AddBadge(Container());
    // A choice he has already made on this panel goes before the stored consent. It must stay at
    // the end, since Tick uses the sprite and the button made above.
    Tick(isToggleOK.value_or(Device().GetBool(HasRead))); // it is built anew for another screen
}
// State, tick and look of the start button change together here, so they can't contradict each
// other.
void UIPanel_Startgame::Tick(bool on) {
    isToggleOK = on;
    sprite_toggle->Show(on);
    btn_startgame->SetLook(on ? Look::Leaf : Look::Off);
}
void UIPanel_Startgame::OnClickStartGame() {
    if (*isToggleOK) {
        // The exchange lets start() through once, so a second click while the panel closes doesn't
        // report consent again. It also sets the flag without which CloseBtnClickedEvent does
        // nothing.
        if (!std::exchange(isClickStartgame, true)) data.start();
        return CloseBtnClickedEvent();
    }
    // Without the tick nothing is stored or closed: the line to be ticked moves, and a message
    // tells what is missing.
    Tween::PunchScale(btn_Toogle->GetObject(), "missing", 0.6f, {0.06f, 0.06f});
    Toast::ShowScreenFlyTip2(Say("请阅读用户协议和隐私政策，并点击勾选！"), GetObject());
}
// Until the game is started, closing does nothing. Otherwise the panel could go while the promise
// of AskForConsent stays open, and the loading would stand still.
void UIPanel_Startgame::CloseBtnClickedEvent() {
    if (isClickStartgame) PopupUIBase::CloseBtnClickedEvent();
}

// ---- The age

void UIPanel_AgeReminder::InitPanel() {
    AddMessage(
        {.title = Say("screen.age.title"), .text = Say("screen.age.text"), .look = Look::Sky, .picture = "icon_Age"});
    AddAnswer("closeBtn", Look::Leaf, Say("common.button.ok"));
}
void UIPanel_AgeReminder::AddBadge(Widget& screen) {
    const Rect corner = screen.Area().Inside(Skin::Edge);
    screen.Add<RoundButton>("btn_Age", corner.AtRight(132).AtTop(132), "icon_Age").onClick = [] {
        UIManager::OpenUIPanel<UIPanel_AgeReminder>({}, Front, ShowUIType::AddFirst, false);
    };
}

// ---- Who plays

void UIPanel_Certification::InitPanel() {
    constexpr int thanks = 100; // which every new player there finds among his gems
    SetUseBlur(false);
    SetClosedBeside(false);
    AddSea(Container(), size);
    // Of the 104 beyond the two fields, 80 go to the line with the gems and the gap under it, and
    // 24 stay between the fields.
    Rect room = AddMessage({.title = Say("screen.identity.reward"),
                            .look = Look::Sun,
                            .picture = "NPC_T_Dialog",
                            .more = 2 * Field::Height + 104,
                            .hasCross = false});
    Container()
        .Add<Label>("lbl_Reward", room.CutTop(70, 10), "<sprite name=icon_Crystals>+" + std::to_string(thanks),
                    Skin::Dark(Skin::Heading))
        .caption.pictureSize = 1.5f;
    input_name = Container().Add<Field>("input_name", room.CutTop(Field::Height), Say("screen.identity.name"));
    input_cert = Container().Add<Field>("input_cert", room.CutBottom(Field::Height), Say("screen.identity.number"));
    btn = AddAnswer("btn", Look::Leaf, Say("window.settings.ratesubmit"));
    btn->onClick = [this] { RequestCerification(); };
}

// Whether the question is still open. Level 6 settles it whatever the age; at level 5, or with no
// level stored, it depends on the age kept on the device: 18 settles it, 16 asks again.
bool UIPanel_Certification::IsOpen() {
    constexpr int known = 5; // who has played that far was asked long ago
    PlayerDataPrefs& player = PlayerDataPrefs::Instance();
    if (player.HasKey("lv") && player.GetInt("lv") > known) return false;
    return Device().GetInt(Age) < GrownUp;
}
// Six digits say where he was born, those behind them when. Old numbers leave out the century.
int UIPanel_Certification::GetAgeByIdCard(const std::string& number, DateTime today) {
    constexpr std::size_t oldLength = 15, length = 18, place = 6;
    if (number.size() != oldLength && number.size() != length) return 0;
    // Both lengths are brought to eight digits: "900517" in an old number becomes "19900517",
    // which a new one holds already. The next line makes 1990-05-17 of it.
    const std::string day = number.size() == oldLength ? "19" + number.substr(place, 6) : number.substr(place, 8);
    const auto born = DateTime::Parse(day.substr(0, 4) + "-" + day.substr(4, 2) + "-" + day.substr(6));
    // Seconds become days and then years of 365 days, and the rest is dropped: 6570 days give 18,
    // 6569 give 17.
    return born && *born < today ? int((today - *born) / 86400 / 365) : 0;
}

// What he typed is told to the service alone: it stands in no log, and nowhere in his saved game.
void UIPanel_Certification::RequestCerification() {
    const std::string name = input_name->Text(), number = input_cert->Text();
    // With a field left empty nothing is sent, and the panel stays as it is.
    if (name.empty() || number.empty()) return;
    const Json& service = RemoteConfig::Document("identity_check");
    const std::string address = service.GetString("address");
    // Name and number are part of the question, so the address is checked before it is put
    // together. With any other beginning the panel stays open and only the log tells why.
    if (!address.starts_with("https://") && !address.starts_with("local:"))
        return Log::Error("The service that knows who plays has no secure address.");
    std::string question = address;
    char before = '?';
    // The first field gets the '?' and each later one an '&', as the exchange leaves that behind.
    // Escaping keeps a blank or an '&' in a name from breaking the fields apart.
    for (const auto& [field, value] : {std::pair<const char*, std::string>{"idCard", number},
                                       {"appid", service["appid"].ToText()},
                                       {"name", name},
                                       {"uuid", TarvoSdk::Instance().GetConfig(TarvoSdk::Config::UserID)}})
        question += std::exchange(before, '&') + (field + ("=" + Web::Escape(value)));
    btn->SetLook(Look::Off);
    // The number is captured as it was sent, because he may type on while the answer is under way.
    Web::Send(*this, {.url = question}, [this, number](const WebAnswer& answer) {
        btn->SetLook(Look::Leaf);
        Log::Information("Who plays was asked for: " + std::to_string(answer.status));
        if (!answer.Good()) return Tell("window.account.unboundfailed");
        // The service tells only whether name and number belong together, "0" meaning no. The age
        // itself is worked out from the number.
        const int age = answer.body == "0" ? 0 : GetAgeByIdCard(number, Clock::LocalNow());
        // 0 brings the message that name and number don't match, 1 to 17 the one that he is too
        // young. Both leave the panel open for another try, and from 18 on he passes.
        if (age < GrownUp) return Tell(age > 0 ? "screen.identity.young" : "您的身份证号和姓名不匹配，请重新输入！");
        // Stores the age and settles the promise of AskWhoPlays, through the callback given there.
        data.passed(age);
        PopupUIBase::CloseBtnClickedEvent();
    });
}
void UIPanel_Certification::Tell(const char* term) const {
    Toast::ShowScreenFlyTip2(Say(term), GetObject());
}

// ---- The day

void UIPanel_WhatDay::InitPanel() {
    SetUseBlur(false);
    SetClosedBeside(false);
    AddSea(Container(), size);
    AddMessage({.title = Say("screen.day.title"), .text = WhatTheClockShows(), .look = Look::Sky, .hasCross = false});
    // The answers go to DeviceTime alone; the loading learns of them when the panel is removed.
    AddAnswer("btn_No", Look::Sky, Say("screen.day.no"), [] { DeviceTime::Answer(false); });
    AddAnswer("btn_Yes", Look::Leaf, Say("screen.day.yes"), [] { DeviceTime::Answer(true); });
}
void UIPanel_WhatDay::OnOpened() {
    // Where nobody plays, nobody answers.
    if (RunSettings::Instance().headless) Tweens::After(*this, 1, [] { DeviceTime::Answer(true); });
    // Whenever the time is settled anew, the doubt may be gone, and then the question closes
    // without his answer.
    TimerService::OnGetServerTime->Connect(*this, [this](bool) {
        if (!DeviceTime::IsInDoubt()) return UIManager::CloseUIPanel(*this);
        label_DescUp->caption.text = WhatTheClockShows(); // he may have set it meanwhile
    });
}
// The promise of AskForDay hangs on the removal and not on a button, so the loading goes on
// whichever way the panel was closed.
void UIPanel_WhatDay::OnRemove() {
    data.answered();
}
