/*
 * Asks the player for a rating and brings his letters to support. The saved state goes from NotYet
 * to Due when a certain land opens at home, and to Had once the panel is open or Rate is called.
 * Five stars lead to the store, fewer to the letter panel. Its Send adds the letter to a saved
 * list; SendNext sends the first of them, and OnSent removes it and sends the next, so that they
 * leave one by one.
 */
#include "hud/Opinions.h"
#include "board/FogMap.h"
#include "bridge/BuildSettings.h"
#include "bridge/CloudFunctions.h"
#include "bridge/TarvoSdkListener.h"
#include "engine/Moments.h"
#include "engine/Web.h"
#include "foundation/Game.h"
#include "foundation/Terms.h"
#include "motion/SlideOut.h"
#include "motion/Tween.h"
#include "objects/NPCObject.h"
#include "persistence/Commit.h"
#include "persistence/Prefs.h"
#include "ui/Popups.h"
#include "ui/Toast.h"
#include "ui/UIManager.h"

namespace {
constexpr const char* KnowsTheGame = "H4"; // whose land the player has opened then

// Saved with the player's values. It stays due when the game ends before there was a moment for it.
constexpr const char* Key = "evaluate";
// Saved as numbers, so their order must not change.
enum Asked { NotYet, Due, Had };
Asked Now() {
    return Asked(PlayerDataPrefs::Instance().GetInt(Key));
}
void Set(Asked to) {
    PlayerDataPrefs::Instance().SetInt(Key, to);
}
void AskWhenDue() {
    if (Now() != Due || !Game::InAHomeArea()) return;
    // The state is asked again inside, as the call may come later, when Rate has already set it to
    // Had.
    Popups::Ask("opinions", [] {
        return Now() == Due &&
               UIManager::OpenUIPanel<UIPanel_Evaluate>({}, UILayer::PopupNear, ShowUIType::AddLast, false);
    });
}

// What he wrote, until support has it: there may be no network just now.
constexpr const char *Letters = "opinions", *ToSupport = "admin-send_rate_feedback";
Json Unsent() {
    return PlayerDataPrefs::Instance().GetCustomObject(Letters);
}
// The letter stays in the list until its answer comes, so a lost connection or the end of the game
// doesn't lose it.
void SendNext() {
    const Json letters = Unsent();
    if (!letters.Items().empty()) TarvoSdk::Instance().CloudFunction(ToSupport, letters.Items().front().Write());
}
void OnSent(const Json& answer) {
    Json::List letters = Unsent().Items();
    if (answer.IsNull() || letters.empty()) return; // he is asked again when he enters an area
    letters.erase(letters.begin());
    // Has to be stored before SendNext, which reads the list anew and would otherwise send the
    // same letter twice.
    PlayerDataPrefs::Instance().SetCustomObject(Letters, letters);
    AutoCommit::Soon();
    SendNext();
}

// Does nothing in a build without an address. Both texts are escaped, since a space or an "&" in
// them would break the link.
void Mail(const std::string& subject, const std::string& body) {
    const std::string address = BuildSettings::Get("feedback_address");
    if (!address.empty())
        TarvoSdk::Instance().OpenUrl("mailto:" + address + "?subject=" + Web::Escape(subject) +
                                     "&body=" + Web::Escape(body));
}

constexpr int Stars = 5;
constexpr float Aside = 760; // from there she comes
// Stars count from 1 and the third stands in the middle. With a side of 132 the first lies (1 - 3)
// * 144 = -288 from it.
Rect PlaceOf(Rect room, int star, float side) {
    return room.Middle(side, side).Moved((float(star) - float(Stars + 1) / 2) * (side + 12), 0);
}
void Light(Sprite& star, bool isOn) {
    star.tint = {.look = isOn ? Tint::Look::Plain : Tint::Look::Outline};
}
} // namespace

void Opinions::Install() {
    Templates::Add<UIPanel_Evaluate>();
    Templates::Add<UIPanel_Feedback>();
    FogMap::OnCleared->Connect([](FogGroupID group) {
        // Only the first clearing at home counts; a state of Due or Had is never set back from
        // here.
        if (NameOf(group) != KnowsTheGame || !Game::InAHomeArea() || Now() != NotYet) return;
        Set(Due);
        AskWhenDue();
    });
    // Catches up on a question that stayed due from an earlier run or another area.
    Moments::Enter("area entry", "area tasks", AskWhenDue);
    CloudFunctions::answers.Enter(ToSupport, OnSent);
    Moments::Enter("area entry", "area tasks", SendNext);
    // Letters that found no network go out as soon as there is a connection, without waiting for
    // the next area.
    TarvoSdkListener::OnFirestoreConnected->Connect([](auto&) { SendNext(); });
    Event_EmailNegativeFeedbackRequested->Connect(SendFeedbackEmail_Negative);
}
void Opinions::SendFeedbackEmail_General(const std::string& subject) {
    Mail(subject, "Hi! I have some feedback about Hollowby:     ");
}
void Opinions::SendFeedbackEmail_Negative() {
    Mail("Feedback for Hollowby", "Hollowby could be better. I wish that...    ");
}
void Opinions::Rate() {
    // Set here too, because the settings of who has been asked must hold when he comes without the
    // panel.
    Set(Had);
    TarvoSdk::Instance().Rate();
}

void UIPanel_Evaluate::InitPanel() {
    // Emptied so that the indices begin at 0 again should the panel be set up once more.
    stars.clear();
    const Rect room = AddMessage({.title = Say("window.settings.support.recipes"),
                                  .text = Say("window.settings.support.description"),
                                  .look = Look::Sky,
                                  .more = 170});
    for (int i = 1; i <= Stars; ++i) {
        Button& star = Container().Add<Button>("star" + std::to_string(i), PlaceOf(room, i, 132));
        stars.push_back(star.Add<Sprite>("starIcon", star.Area(), "icon_Level"));
        star.onClick = [this, i] { SetScore(i); };
    }
    // The text comes from SetScore below. The score is read at the tap, not now, so the button
    // follows the last choice.
    btn_Func = AddAnswer("btn_Func", Look::Leaf, "", [this] {
        if (score == Stars)
            Opinions::Rate();
        else
            UIManager::OpenUIPanel<UIPanel_Feedback>({score}, UILayer::PopupNear);
    });
    // She stands beside the stars, also on a narrow screen.
    const float person = std::min(560.f, size.x / 2 - 280), aside = std::min(640.f, (size.x - person) / 2 - 8);
    // At a width of 1600 she is 520 wide and her middle is 532 to the left, which leaves 8 to the
    // edge. Her lower edge is at -470 whatever her size.
    Thing& annika = Container().Add<Thing>("tween_transform", {{-aside, person / 2 - 470}, {person, person}},
                                           NPCObject::SkinOf("NPC_A_Dialog"));
    annika.alignToBottom = true;
    tween_transform = annika;
    // Comes last, as it needs the stars, the button and its layout.
    SetScore(score);
}
// Takes 1 to Stars; a 0 would reach before the first star below. A 3 lights the indices 0 to 2 and
// shakes index 2.
void UIPanel_Evaluate::SetScore(int to) {
    score = to;
    for (int i = 0; i < Stars; ++i) Light(*stars[std::size_t(i)], i < score);
    Tween::PunchScale(stars[std::size_t(score - 1)]->GetObject(), "star", 0.5f, {0.2f, 0.2f});
    btn_Func->SetText(Say(score == Stars ? "common.button.ok" : "window.settings.rate"));
    LayAnswers();
}
void UIPanel_Evaluate::OnOpened() {
    // Only now, when he really sees it: had the game ended before, the question would still be
    // due.
    Set(Had);
    Object& annika = tween_transform->GetObject();
    // Her place is read before she is moved aside, as it is where the tween has to end.
    const Vec3 place = annika.Local().position;
    annika.SetPosition({place.x - Aside, place.y});
    Tweens::New(annika).Unscaled().Append(annika, 1, MoveTo(place));
}
Routine UIPanel_Evaluate::HidePopupTween() {
    if (UIManager::GetUIByPrefabName(PrefabName())) co_return; // another one covers it: it comes back as it is
    constexpr float leave = 0.5f;
    SlideOut(Container(), tween_transform->GetObject(), {-Aside, 0}, leave, InQuad);
    // Waits as long as the slide takes, so that the panel isn't gone before she is.
    co_await RealSeconds{leave};
}

void UIPanel_Feedback::InitPanel() {
    Rect room = AddMessage({.title = Say("window.settings.rate"), .look = Look::Sky, .more = 220});
    const Rect row = room.CutTop(86, Skin::Cards);
    // Shows the stars from the panel before; they can't be changed here.
    for (int i = 1; i <= Stars; ++i)
        Light(Container().Add<Sprite>("star" + std::to_string(i), PlaceOf(row, i, 76), "icon_Level"), i <= data.score);
    Field& letter =
        Container().Add<Field>("input_Content", room.Middle(room.Width(), Field::Height), Say("screen.letter.hint"));
    letter.longest = 500;
    AddAnswer("btn_Func", Look::Leaf, Say("window.settings.ratesubmit"), [this, &letter] { Send(letter.Text()); });
}
// Stores and commits the letter before anything is sent, so it outlasts a failed call. If one was
// waiting already, the list now has two, and this one leaves from OnSent after the first is
// answered.
void UIPanel_Feedback::Send(const std::string& letter) const {
    const Json opinion = Json::Object{{"rate", std::clamp(data.score, 1, Stars)}, {"feedback", letter}};
    Json letters = Unsent();
    letters.Add(opinion);
    PlayerDataPrefs::Instance().SetCustomObject(Letters, letters);
    Commit();
    if (letters.Items().size() == 1) SendNext(); // else one is on its way
    Toast::ShowScreenTipFlyTip(Say("window.settings.ratefeedback"));
}
