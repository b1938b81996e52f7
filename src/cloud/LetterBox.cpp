/*
 * Gathers the player's letters from three cloud documents, shows them in the inbox and hands out
 * their presents. Load starts Fetch, which reads the documents; Sort merges them, writes back what
 * changed and has Fill build the list that Now, Take and the icon on the main screen work on. A
 * present passes through three steps in a fixed order: its claim is saved here, then written to
 * the cloud, then Give hands out the goods. When the last step is missed, a later Fill finds the
 * same claim on both sides and makes up for it.
 */
#include "cloud/LetterBox.h"
#include "bridge/AnalyticsUtils.h"
#include "bridge/CloudDocument.h"
#include "bridge/GameUtil.h"
#include "bridge/TarvoSdkBase.h"
#include "bridge/TarvoSdkListener.h"
#include "cloud/RestoreUtils.h"
#include "cloud/ServerManager.h"
#include "definitions/EconTypes.h"
#include "definitions/MatchObjectDefinition.h"
#include "definitions/Person.h"
#include "definitions/ReadGoods.h"
#include "definitions/Rewards.h"
#include "engine/Moments.h"
#include "engine/Text.h"
#include "engine/Time.h"
#include "foundation/Clock.h"
#include "foundation/Convert.h"
#include "foundation/Game.h"
#include "foundation/Guid.h"
#include "foundation/PartOf.h"
#include "foundation/SceneAttachment.h"
#include "foundation/Terms.h"
#include "foundation/TimerSystem.h"
#include "hud/MainScreen.h"
#include "persistence/Claims.h"
#include "persistence/Player.h"
#include "persistence/Prefs.h"
#include "purchases/Billing.h"
#include "purchases/InnerMetrics.h"
#include "purchases/OfferPanel.h"
#include "quests/UI_Character.h"
#include "ui/Toast.h"

namespace {
// The first two are documents in the cloud. The third is a gift's name that stands for a purchase,
// which Give passes to Billing and not to Rewards.
constexpr const char *Own = "user_mails", *Copies = "system_mails", *Purchase = "retrybilling";

// Times lie in a letter as Unix milliseconds: "1735084800000" is midnight UTC on 25 December 2024.
DateTime TimeIn(const Json& mail, const char* member) {
    return DateTime::FromUnixMilliseconds(ConvertExtensions::Long(mail[member].ToText()));
}
// The day as it is written where the player lives.
std::string DayOf(DateTime time) {
    // The day is taken after the change to local time, so a letter from 23:30 UTC bears the next
    // day's date in Berlin. The pieces are then cut by position, which needs a date in the form
    // 2024-12-25.
    const DateTime local = Clock::ToLocal(time);
    const std::string date = local.ToDateString(), year = date.substr(0, 4), month = date.substr(5, 2),
                      day = date.substr(8);
    const std::string& language = ScriptLocalization::Language();
    // Only the beginning is compared, so that longer codes such as zh-TW count as well.
    for (const char* one : {"ja", "ko", "zh"})
        if (language.starts_with(one)) return year + "/" + month + "/" + day;
    if (language == "en" && Text::Lower(TarvoSdk::Instance().GetLocation()) == "us")
        return month + "/" + day + "/" + year;
    // 25 December 2024 becomes 25.12.2024 in German and 25/12/2024 in French; English in the US
    // has left above with 12/25/2024.
    const char* between = language == "de" || language == "ru" || language == "tr" ? "." : "/";
    return day + between + month + between + year;
}
// A letter marked "version" that names none is for everybody.
bool IsForSomeVersions(const Json& mail) {
    return mail.GetString("para1") == "version" && !mail.GetString("para2").empty();
}
bool IsForThisVersion(const Json& mail) {
    if (!IsForSomeVersions(mail)) return true;
    const std::string versions = mail.GetString("para2");
    // Whole entries are compared: the list "1.20,1.21" doesn't let in version 1.2, as a search in
    // the text would.
    const auto all = Text::Split(versions, ',');
    return Contains(all, GameUtil::GetVersion());
}
// Who sleeps below the fog writes once he is awake.
bool IsWriterAwake(const Json& mail) {
    if (mail.GetString("para1") != "awake") return true;
    // A writer that this game doesn't know counts as asleep. The letter isn't copied then, so each
    // later load looks at it again.
    const MatchObjectDefinition* writer = MatchObjectDefinition::GetDefinition(mail.GetString("para2"));
    return writer && writer->DiscoveryState != DiscoveryItemStateID::Undiscovered;
}
// A letter may lie there as an object or as text that holds one. Without an id of at least 1 and a
// time it is none, and this is how Fill passes over "users" and "lastReadTime", which lie beside
// the letters.
std::optional<Json> AsMail(const Json& value) {
    Json mail = value;
    if (mail.IsText() && value.ToText().starts_with("{")) ConvertExtensions::TryDeserializeObject(value.ToText(), mail);
    if (ConvertExtensions::Long(mail["id"].ToText()) < 1 || mail["record_time"].IsNullOrEmpty()) return {};
    return mail;
}
DateTime GardenBegan() {
    return InnerMetrics::Instance().FirstSession.ConvertUtcTime();
}
// What has come by now of those to everybody. The neighbours write on the days of a calendar; who is new reads what
// they wrote before, too, but one after the other. Whatever comes later than it was written bears the day.
std::vector<Json> LettersToAll(const Json& toAll) {
    // In seconds: five days between two older letters, and three weeks to read one that comes
    // late.
    constexpr double apart = 5 * 86400, toRead = 21 * 86400;
    const DateTime now = TimerService::UtcNow();
    DateTime late = GardenBegan();
    std::vector<Json> come;
    for (const auto& [key, value] : toAll.Members()) {
        std::optional<Json> mail = AsMail(value);
        if (!mail || !IsForThisVersion(*mail) || !IsWriterAwake(*mail)) continue;
        // One without an expiry date is never too old to be copied.
        if (!(*mail)["expired_time"].IsNullOrEmpty() && now > TimeIn(*mail, "expired_time")) continue;
        const bool isOfCalendar = mail->GetString("type") == "calendar";
        if (!isOfCalendar && mail->GetString("type") != "system") continue;
        const DateTime written = TimeIn(*mail, "record_time");
        const bool isLate = isOfCalendar && written < GardenBegan();
        // For a garden begun on 1 March, the older letters come on the 6th, 11th and 16th. The row
        // is counted anew on every load, so those that the player has already must go through here
        // too, or the next one would come too early.
        if (isLate) late = late + apart;
        // A system letter comes as soon as it is read here. Only one of the calendar waits, for
        // its own day or for its place in the row.
        if (isOfCalendar && now < (isLate ? late : written)) continue;
        const auto set = [&](const char* member, DateTime time) {
            mail->Set(member, std::to_string(time.UnixMilliseconds()));
        };
        // A later expiry date of its own stands; an earlier one moves to three weeks from now.
        // Sort keeps these times only when it makes the first copy.
        if (isLate) set("expired_time", std::max(TimeIn(*mail, "expired_time"), now + toRead));
        if (isLate || mail->GetString("para1") == "awake") set("record_time", now);
        come.push_back(std::move(*mail));
    }
    return come;
}
std::string SafeLink(const std::string& link) {
    return GameUtil::IsPageOrStore(link) ? link : "";
}

// Then it is shown how things are.
void TellFailed() {
    Toast::ShowScreenTipFlyTip(Say("window.account.unboundfailed"));
    LetterBox::Load();
}

// What only a newer version of the game knows stays in its letter until then.
std::vector<RewardItem> GoodsIn(const Json& mail) {
    std::vector<RewardItem> goods = ReadGoods(mail["gift"]);
    std::erase_if(goods, [](const RewardItem& gift) {
        // The purchase is let through by its name, since Give has its own way for it.
        return gift.PrefabName != Purchase && !Rewards::IsKnown(gift.PrefabName);
    });
    return goods;
}

// Nobody hears of presents that can't be given; whoever writes the letters does.
void TellFaults(const Json& mail) {
    const Json gifts = mail["gift"].ToText().starts_with('[') ? PartOf(mail, "gift") : Json();
    for (const Json& gift : gifts.Items()) {
        if (!gift.IsObject()) continue;
        // This only writes to the log and changes nothing about what is given. A missing num
        // counts as 1.
        if (gift.GetString("name").empty())
            Log::Warning("gift name is null or empty");
        else if (gift.GetInt("num", 1) < 1)
            Log::Warning("gift num is equal or less than zero");
    }
}

// Which presents this garden has received, or asked for.
constexpr Claims Taken{"mail_claims"};
// Else it waits for the next area: what was asked for is saved.
bool CanGive() {
    return Game::State() == GameStateID::InLevel && Game::StartsAgainIn().empty();
}
} // namespace

// ---- A letter

DateTime LetterBox::Letter::Created() const {
    return TimeIn(mail, "record_time");
}
// In a garden begun on 10 March, a letter of 1 March bears the 10th. All the older ones share that
// moment, and Sort puts them in order by id.
DateTime LetterBox::Letter::Arrived() const {
    return std::max(Created(), GardenBegan());
}
// Also false when this version knows none of the goods: Take then leaves the letter alone and
// doesn't mark it as received.
bool LetterBox::Letter::HasGifts() const {
    return !mail.GetBool("received") && !GoodsIn(mail).empty();
}
// Without an expiry date a letter of 1 March goes after the 4th, but age alone never removes one
// whose presents still wait. The "0" that the player's deletion writes is looked at separately,
// because it counts even then.
bool LetterBox::Letter::IsGone() const {
    constexpr double usual = 3 * 86400;
    const DateTime end = mail["expired_time"].IsNullOrEmpty() ? Created() + usual : TimeIn(mail, "expired_time");
    const bool isThrownAway = mail["expired_time"] == Json("0");
    return isThrownAway || (TimerService::UtcNow() > end && !HasGifts());
}
Mail_Reward LetterBox::Letter::Shown() const {
    Mail_Reward shown{.id = Id(),
                      .title = Say(mail.GetString("title")),
                      .content = Say(mail.GetString("content")),
                      .date = DayOf(Arrived()),
                      .gift = GoodsIn(mail),
                      .link = SafeLink(mail.GetString("link")),
                      .received = mail.GetBool("received"),
                      .is_read = mail.GetBool("is_read"),
                      .isAsked = Instance().isTaking};
    if (Table<Person>::Find(mail.GetString("from"))) shown.writer = StoryPerson::Of(mail.GetString("from")).figure;
    // Only the picture changes. The letter itself keeps the name by which Give knows a purchase.
    for (RewardItem& gift : shown.gift)
        if (gift.PrefabName == Purchase) gift.PrefabName = "icon_gift";
    return shown;
}
// The pointer leads into the list, which Sort builds anew. It mustn't be kept across a co_await:
// look the letter up again afterwards.
LetterBox::Letter* LetterBox::Find(const std::string& id) {
    if (letters)
        for (Letter& letter : *letters)
            if (letter.Id() == id) return &letter;
    return nullptr;
}

// ---- What has come

void LetterBox::Load() {
    // A call that comes while a fetch runs is dropped, not put off.
    if (Game::State() != GameStateID::InLevel || RestoreUtils::FirestoreID().empty() || Instance().isLoading) return;
    SceneAttachment::AttachRoutine(Fetch());
}
Routine LetterBox::Fetch() {
    Instance().isLoading = true;
    const std::string account = RestoreUtils::FirestoreID();
    std::optional<std::array<Json, 3>> read;
    try {
        // All three are asked for before the first is awaited, so no answer has to wait for
        // another. If one fails, read stays empty and the letters shown before remain.
        const Promise<Json> own = CloudDocument::Read(Own), copies = CloudDocument::Read(Copies),
                            toAll = CloudDocument::Read("global_notify", "mails");
        read = {co_await own, co_await copies, co_await toAll};
    } catch (const std::exception& error) {
        Log::Warning("Letters can't be read: " + std::string(error.what()));
    }
    // This must be cleared before Load is called below, which would turn back otherwise. Answers
    // for an account that has changed meanwhile are dropped, and the new one is asked.
    Instance().isLoading = false;
    if (account != RestoreUtils::FirestoreID()) co_return Load();
    // Sorting can end in giving, by way of Fill, so it needs a place where presents can be given.
    if (read && CanGive()) Instance().Sort((*read)[0], (*read)[1], (*read)[2]);
    OfferPanel::ShowWhatIsTrue<UIPanel_Inbox>();
    MainScreen::Refresh();
}
void LetterBox::ProgressSnapMessage(DateTime letter) {
    constexpr const char* newest = "MM_Mail_Message";
    // Only a time later than the newest one saved leads to a load, so the same message heard twice
    // asks once. With nothing saved, the time must at least lie after the beginning of 1970.
    if (letter.Ticks() <= std::max(SaveUtils::GetLong(newest), DateTime::UnixEpochTicks)) return;
    SaveUtils::SetLong(newest, letter.Ticks());
    Load();
}
Routine LetterBox::SendSelf(Json mail) {
    const std::string id = mail["id"].ToText(), account = RestoreUtils::FirestoreID();
    if (!AsMail(mail)) throw std::invalid_argument("a letter needs an id and a time");
    try {
        const Json box = co_await CloudDocument::Read(Own);
        // The account is compared again after the wait, or the letter could land in another
        // player's box.
        if (box.Find(id) || account != RestoreUtils::FirestoreID()) co_return;
        co_await CloudDocument::Change(Own, Json::Object{{id, mail}});
        ProgressSnapMessage(TimerService::UtcNow());
    } catch (const std::exception& error) {
        Log::Warning("A letter can't be sent: " + std::string(error.what()));
    }
}
// Only what is new is written: another device may have taken something meanwhile, and what can't be read here stays.
void LetterBox::Sort(const Json& own, const Json& copies, const Json& toAll) {
    // mine is the whole box as Fill shall see it, moved holds just the changes for the cloud, and
    // left the rows that stay in the old list.
    Json mine = own, moved{Json::Object()}, left{Json::List()};
    for (const Json& value : own["users"].Items()) { // there they lay once
        const std::optional<Json> mail = AsMail(value);
        const std::string id = mail ? (*mail)["id"].ToText() : "";
        // Of two rows with the same id the first one moves. The second stays in the list, as does
        // a row that can't be read.
        if (!mail || mine.Find(id)) {
            left.Add(value);
            continue;
        }
        mine.Set(id, *mail);
        moved.Set(id, *mail);
    }
    if (!moved.Members().empty()) {
        // The shortened list goes out in the same change as the letters taken from it, so that
        // none lies in both places or in neither.
        moved.Set("users", left);
        CloudDocument::Change(Own, moved);
    }

    Json all = copies, fresh{Json::Object()};
    for (const Json& mail : LettersToAll(toAll)) {
        const std::string id = mail["id"].ToText();
        // The copy made first wins, with its dates and what the player did with it. LettersToAll
        // sets the dates of a late letter anew on each load; taken over every time, they would
        // never let it grow old.
        if (all.Find(id)) continue;
        all.Set(id, mail);
        fresh.Set(id, mail);
    }
    // A copy is emptied only when the letter has left the common document as well. Until then it
    // must stay: it is what keeps the loop above from bringing the letter again.
    for (const auto& [id, value] : copies.Members())
        if (const auto mail = AsMail(value); mail && Letter{Copies, *mail}.IsGone() && !toAll.Find(id))
            fresh.Set(id, "");
    if (!fresh.Members().empty()) {
        fresh.Set("lastReadTime", TimerService::UtcNow().ToString());
        CloudDocument::Change(Copies, fresh);
    }

    // From here on the list exists even if it stays empty, which tells "no letters" from "no
    // answer yet".
    letters.emplace();
    Fill(Own, mine);
    Fill(Copies, all);
    // Who is new begins with the mayor's.
    std::ranges::sort(*letters, [](const Letter& a, const Letter& b) {
        // Newest first, then by id: a and b trade places in the first half of the pairs only, so
        // time runs down while ids run up. Ids are compared as text, so "10" stands before "9".
        return std::pair(b.Arrived(), a.Id()) < std::pair(a.Arrived(), b.Id());
    });
}
void LetterBox::Fill(const std::string& box, const Json& document) {
    for (const auto& [key, value] : document.Members()) {
        const std::optional<Json> mail = AsMail(value);
        if (!mail) continue;
        Letter letter{box, *mail};
        // The answer was lost, or the game ended before it came.
        const std::string id = letter.Id(), claim = mail->GetString("claim");
        // Equal claims mean that this device asked and the cloud wrote it down. A different one
        // comes from somebody else's asking, and nothing is given for it here.
        if (!claim.empty() && Taken.Asked(id) == claim && Claims::MayReceive()) Give(letter);
        // The garden knows what it has. One that was taken elsewhere, and never saved online, is still to come here.
        if (Taken.IsGiven(id) || !claim.empty()) letter.mail.Set("received", Taken.IsGiven(id));
        if (!letter.IsGone() && !thrownAway.contains(id)) letters->push_back(std::move(letter));
    }
}

// ---- What the player does

Promise<> LetterBox::Change(const std::string& id, const char* member, Json value) {
    // The letter in memory changes at once, before the cloud has answered, and whatever is done
    // with a letter also marks it as read. For an unknown id nothing is written and the promise is
    // already kept.
    Letter* letter = Instance().Find(id);
    if (!letter) return Promise<>::Resolved();
    letter->mail.Set("is_read", true);
    letter->mail.Set(member, std::move(value));
    MainScreen::Refresh();
    return CloudDocument::Change(letter->box, Json::Object{{id, letter->mail}});
}
// First it is saved that he asks, then the cloud says whose it is, then he gets it. Wherever the game ends, the next
// one goes on from there.
Routine LetterBox::Take(std::string id) {
    LetterBox& self = Instance();
    // Tests and sets in one step, so a second tap ends here. Every way out below must clear it
    // again, or no present could be taken for the rest of the run.
    if (std::exchange(self.isTaking, true)) co_return;
    // It must be certain which garden he goes on with.
    co_await Until{[] { return ServerManager::Question() || Claims::MayReceive(); }};
    // Looked up only after the wait, during which Sort may have replaced the list.
    const Letter* letter = self.Find(id);
    if (ServerManager::Question() || !letter || !letter->HasGifts()) {
        self.isTaking = false;
        OfferPanel::ShowWhatIsTrue<UIPanel_Inbox>();
        co_return ServerManager::OpenQuestion();
    }
    // With the claim that lies there already, if somebody has asked before.
    std::string claim = letter->mail.GetString("claim");
    // The claim of an earlier try is used again, as the cloud may have it although the answer was
    // lost. With a new one the two sides would no longer match.
    if (claim.empty()) claim = Taken.Asked(id);
    if (claim.empty()) claim = NewGuid();
    // Copies, because the letter may be gone from the list when the cloud answers.
    const std::string box = letter->box;
    Json mail = letter->mail;
    for (const char* member : {"is_read", "received"}) mail.Set(member, true);
    mail.Set("claim", claim);
    bool isHis = false;
    try {
        // The device must know the claim before the cloud does. The other way round, a game that
        // ends in between would leave a letter marked as received, and nothing here to tell that
        // the present is still owed.
        if (!Taken.Ask(id, claim)) throw std::runtime_error("nothing can be saved");
        co_await CloudDocument::Change(box, Json::Object{{id, mail}});
        isHis = true;
    } catch (const std::exception& error) {
        Log::Warning("A present can't be taken: " + std::string(error.what()));
    }
    self.isTaking = false;
    if (isHis) {
        // If he has left the area meanwhile, nothing is given now. The claim is on both sides, and
        // the next Fill gives it.
        if (CanGive() && Claims::MayReceive()) self.Give({box, mail});
        if (Letter* now = self.Find(id)) now->mail = mail;
    } else {
        TellFailed(); // perhaps another device has it
    }
    OfferPanel::ShowWhatIsTrue<UIPanel_Inbox>();
    MainScreen::Refresh();
}
void LetterBox::Give(const Letter& letter) {
    // Take and Fill can both come here with the same letter. All goods are therefore handed out
    // inside Taken.Give, under the letter's id, and its answer decides whether the event is
    // tracked.
    const bool isNew = Taken.Give(letter.Id(), [&] {
        TellFaults(letter.mail);
        std::vector<RewardItem> goods;
        for (const RewardItem& gift : GoodsIn(letter.mail)) {
            // Purchases go to Billing one by one, with para1 as payload if there is any; the other
            // goods are collected and sent together.
            if (gift.PrefabName != Purchase)
                goods.push_back(gift);
            else if (const std::string payload = letter.mail.GetString("para1"); payload.empty())
                Billing::GiveBilling_Mail(gift.Num);
            else
                Billing::GiveBillingWithPayload_Email(gift.Num, payload);
        }
        Rewards::From from; // where they lie in the open letter
        // When Fill makes up for a present the inbox may be closed, and from keeps its default.
        if (const auto gifts = WidgetRoot::Find("UIPanel_Inbox/grid_Reward"))
            from = UIPoint(gifts->widget->GetObject().World().position.XY());
        Rewards::Send(goods, EnumEconEarnType::MAIL, from);
    });
    if (isNew && letter.box == Copies)
        AnalyticsUtils::TrackEvent("mailSystem_receive", {{"gift", letter.mail["gift"].ToText()}});
}

UIPanel_Inbox::Data LetterBox::Now() {
    UIPanel_Inbox::Data data;
    if (const auto& letters = Instance().letters) {
        data.letters.emplace();
        for (const Letter& letter : *letters) data.letters->push_back(letter.Shown());
    }
    data.load = [] {
        RestoreUtils::SignInIfNeeded();
        Load();
    };
    data.read = [](const std::string& id) {
        const Letter* letter = Instance().Find(id);
        // Opening a letter again writes nothing to the cloud.
        if (letter && !letter->mail.GetBool("is_read")) Change(id, "is_read", true);
    };
    data.take = [](const std::string& id) { SceneAttachment::AttachRoutine(Take(id)); };
    data.remove = [](const std::string& id) {
        // The order matters: Change has to find the letter in the list, so it is removed from
        // there only afterwards. If the cloud refuses, the id is forgotten again and TellFailed
        // loads the letter back.
        Instance().thrownAway.insert(id);
        Change(id, "expired_time", "0").Catch(SceneAttachment::Instance(), [id](const std::string&) {
            Instance().thrownAway.erase(id);
            TellFailed();
        });
        if (auto& letters = Instance().letters)
            std::erase_if(*letters, [&](const Letter& letter) { return letter.Id() == id; });
    };
    return data;
}

void LetterBox::Install() {
    UIManager::Add<UIPanel_Inbox>(Now);
    Moments::Enter("area entry", "rewards owed", Load);
    ServerManager::OnSettled->Connect(Load);
    // Whoever plays for hours hears of a new one, too.
    TimerSystem::Instance().OnUpdatePerSecond.Connect([] {
        constexpr double interval = 600;
        // next begins at 0, so the first tick asks at once and later ones every ten minutes.
        // Unscaled time runs on when the game's own is slowed or stopped.
        if (Time::UnscaledNow() < Instance().next) return;
        Instance().next = Time::UnscaledNow() + interval;
        Load();
    });
    TarvoSdkListener::OnFirestoreConnected->Connect([](auto&) {
        Instance().letters.reset(); // they are another's
        Load();
    });
    MainScreen::AddIcon({.icon = "icon_Mail",
                         .name = "btn_Email",
                         .title = "screen.main.mail",
                         .rank = MainScreen::Always + 20,
                         .area = MainScreen::Everywhere,
                         .open =
                             [] {
                                 constexpr int fromLevel = 2; // the mayor greets him first
                                 return Instance().letters && PlayerLevel() >= fromLevel;
                             },
                         .dot =
                             [] {
                                 const auto isNews = [](const Letter& letter) {
                                     // A letter counts once, even if it is unread and holds
                                     // presents. One unread, one read with a present waiting and
                                     // one read without make 2.
                                     return letter.HasGifts() || !letter.mail.GetBool("is_read");
                                 };
                                 const auto& letters = Instance().letters; // none before the cloud has answered
                                 return letters ? int(std::ranges::count_if(*letters, isNews)) : 0;
                             },
                         .tap = "UIPanel_Inbox"});
}
