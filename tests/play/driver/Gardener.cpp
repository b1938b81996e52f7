/*
 * Plays the game by fixed rules, one act after another. Play calls Turn until the time is over,
 * and Turn tries the possible acts in order of importance; the first that returns a text ends the
 * turn. That text is both the sign that something was done and the name under which the diary
 * counts it, while an empty one means that nothing was found. What is on the screen is read from
 * widgets and managers, and touches go through GamePlay. Times such as lastLed and lastAct are
 * game time, and Play moves them on when the game was closed in between.
 */
#include "play/driver/Gardener.h"
#include "books/UIPanel_MergePellimarBook.h"
#include "definitions/Currencies.h"
#include "definitions/MainGoalDefinition.h"
#include "foundation/Game.h"
#include "hud/PipManager.h"
#include "persistence/Player.h"
#include "quests/MainGoalsManager.h"
#include "rings/UIPanel_RingGame.h"
#include "tutorial/GuideViews.h"
#include "tutorial/UI_TutorManager.h"
#include "ui/Skin.h"
#include "ui/UIManager.h"
#include "zoo/ZooSystem.h"
#include <regex>

namespace {
constexpr float BetweenActs = 0.6f, Looking = 1;
constexpr int MostLooks = 40; // at a panel, until it counts as stuck
constexpr double Dumb = 60;   // seconds of a lesson that shows nothing, until he does what he likes
constexpr double Bored = 10, TripRest = 600;
constexpr double DotRest = 600; // until he follows the same red dot again
constexpr const char* ToIsland = "item_EventLevel_main";

// "$1.99", "1,99 €"
bool IsMoney(const std::string& text) {
    // Exactly two digits must follow the separator, so "1,99 €" is money, but "1,200" is not: a
    // third digit comes after "1,20".
    static const std::regex price("[0-9][.,][0-9]{2}($|[^0-9])");
    return std::regex_search(text, price);
}
// "<sprite name=icon_Coins>1,200"
int Price(std::string text) {
    // With the commas gone, the number is read from behind the first '>': 1200 here. Without a
    // '>', find gives npos, adding one wraps to 0, and the whole text is read.
    std::erase(text, ',');
    return ConvertExtensions::Int(text.substr(text.find('>') + 1), INT_MAX);
}
} // namespace

double Gardener::Now() {
    return Clock::Source().Elapsed();
}

// ---- Buttons

std::vector<Gardener::Sight> Gardener::Buttons(const std::string& within, bool isPaid) const {
    std::vector<Sight> found;
    for (const WidgetRoot::Seen& seen : WidgetRoot::AllSeen()) {
        const auto* button = dynamic_cast<const Button*>(seen.widget);
        if (!button || seen.deaf || seen.ghost || !button->onClick) continue;
        // The button belongs to the nearest object above it, or itself, whose name begins with
        // what was asked for. If the top is reached without one, the button is left out.
        const Object* holder = &button->GetObject();
        while (holder && !holder->Name().starts_with(within)) holder = holder->Parent();
        // A finger at its centre has to meet this very button, otherwise something lies over it.
        if (!holder || Touches::Under(seen.centre) != button) continue;
        const std::string& text = button->caption.text;
        const auto shows = [&](const char* picture) { return text.find(picture) != std::string::npos; };
        using enum Sight::Costs;
        // Later checks win: gems over a film, a film over money. A price in coins or mana is no
        // cost in this sense, so such a button is among the unpaid ones, with its price in its own
        // field.
        auto costs = IsMoney(text) ? Money : Nothing;
        if (shows("icon_AD")) costs = Film;
        if (shows("icon_Crystals") || shows("icon_Gems")) costs = Gems;
        if (isPaid != (costs != Nothing)) continue;
        const Object* card = button->GetObject().Parent();
        // Counts only when the text begins with the picture of that currency; otherwise the price
        // is 0.
        const auto priceIn = [&](const char* money) {
            return text.starts_with("<sprite name=" + std::string(money) + ">") ? Price(text) : 0;
        };
        found.push_back({button->GetObject().Name(), text, card ? card->Name() : "", seen.centre,
                         button->style == &Skin::Style(Look::Leaf), costs, costs == Gems ? Price(text) : 0,
                         priceIn("icon_Coins"), priceIn("icon_Mana")});
    }
    return found;
}

// ---- What he is shown

// What the hand points at, and what the guide says.
Gardener::Act Gardener::DoLesson() {
    const std::string lesson = UI_TutorManager::Running();
    if (lesson.empty()) return {};
    // Noted once while it lasts, as this runs in every turn. A new lesson also starts the patience
    // that Turn has with it afresh.
    if (diary.lessons.empty() || diary.lessons.back() != lesson) {
        diary.lessons.push_back(lesson);
        lastLed = Now();
    }
    Act did;
    if (const auto way = UI_HandControl::Way(); !way.empty()) {
        play.Drag(way);
        did = "did as shown";
    }
    // At most one of the two is tapped, and neither when the hand has already shown a way.
    for (const char* button : {"GuideText/btn_Ok", "GuideText/button"})
        if (did.empty() && WidgetRoot::Find(button)) {
            play.Tap(button);
            did = "listened";
        }
    if (!did.empty()) lastLed = Now();
    return did;
}
Gardener::Act Gardener::TurnRing() {
    const auto board = WidgetRoot::Find("UIPanel_RingGame/levelTran");
    // The panel has to be open, since it is used without asking. UsePanel comes here only when it
    // is in front.
    const RingButtonGame::RingGame& game = UIManager::TryGetUI<UIPanel_RingGame>()->Game();
    if (!board || game.PartsLeft() == 0 || RingSolver::IsFalling(game)) return {};
    std::vector<PixelPoint> way;
    // The solver's points are relative to the middle of the board and in its units. With the
    // centre at 400,300 and a unit of 50, the point 1,0 becomes 450,300 on the screen.
    for (const Vec2 at : rings.Next(game)) way.push_back(board->centre + at * board->unit.y);
    if (way.empty()) return {};
    play.Drag(way);
    return "turned a ring";
}
// Something waits behind a button of the main screen.
Gardener::Act Gardener::FollowDot() {
    for (const std::string& name : PipManager::AllOn()) {
        if (name == ToIsland && !Game::InAHomeArea()) continue; // one after the other
        const auto followed = followedAt.find(name);
        // A dot followed at second 100 is left alone until second 700. One whose button isn't on
        // the screen is passed over without being noted, so it can be followed as soon as it
        // shows.
        if ((followed != followedAt.end() && Now() < followed->second + DotRest) || !WidgetRoot::Find(name)) continue;
        followedAt[name] = Now();
        play.Tap(name);
        return "followed the dot of " + name;
    }
    return {};
}

// ---- What is open

// He takes what it gives, and leaves.
Gardener::Act Gardener::UsePanel() {
    // The memory of taps, looks and purchases holds as long as any panel is open, also from one
    // panel to the next.
    if (UIManager::OpenPanels().empty()) {
        tapped.clear();
        looks.clear();
        basket.clear();
        return {};
    }
    const std::string front = UIManager::OpenPanels().front()->PrefabName();
    // A puzzle is played without counting looks. Only a hasty player who finds the close button
    // goes on below, where the panel is treated like others.
    if (front == "UIPanel_RingGame" && !(isHasty && WidgetRoot::Find("UIPanel_RingGame/btn_Close"))) return TurnRing();
    // A talk goes on as long as it says something new.
    const bool isTalk = WidgetRoot::Find("label_DialogContent").has_value();
    // A talk is counted by its words, so each new line starts again at 1, while other panels are
    // counted by name. The 41st look forces them shut.
    const int seen = ++looks[isTalk ? play.Says("label_DialogContent") : front];
    if (seen > MostLooks) {
        ++diary.stuckIn[front];
        play.ClosePanels();
        return "forced " + front;
    }
    // Whoever is asked for the garden's name has one. It is asked for at home.
    if (WidgetRoot::Find("UIPanel_Settings/input_Name") && QZUserModel::Player::Instance().Name.empty()) {
        play.Type("UIPanel_Settings/input_Name", "Mossy Hill");
        return "named the garden";
    }
    // Each green button is tapped once. Its text is part of the key, so the same button with a new
    // text is tapped again.
    for (const Sight& button : Buttons(front))
        if (front != "UIPanel_Settings" && button.isGo && tapped.insert(front + button.name + button.text).second) {
            play.Drag({button.at});
            return front + "/" + button.name;
        }
    // From the 35th look on he buys no more here, which leaves some looks to close the market in
    // the ordinary way before it is forced.
    if (const Act did = front == "UIPanel_Market" && seen < MostLooks - 5 ? UseMarket() : ""; !did.empty()) return did;
    if (const Act did = front == UIPanel_MergePellimarBook::Template ? OpenGift() : ""; !did.empty()) return did;
    if (const Act did = Spend(front); !did.empty()) return did;
    play.Press(Input::Key::Back);
    return "closed " + front;
}
// The next one in the album: on this page, or on the first that has one.
Gardener::Act Gardener::OpenGift() {
    // A gift that is scrolled out of its list still exists as a widget, so its centre must lie
    // within the visible part.
    if (const auto gift = WidgetRoot::Find("icon_GiftBox"); gift && gift->clip.Contains(gift->centre)) {
        play.Drag({gift->centre});
        return "opened a gift of the album";
    }
    const auto pages = UIPanel_MergePellimarBook::PagesHere();
    // Pages are turned only during the first 19 looks; after that nothing is returned, and
    // UsePanel goes on to close the album. Tabs count from 1, so page 0 is tab_1.
    for (std::size_t i = 0; i < pages.size(); ++i)
        if (UIPanel_MergePellimarBook::HasNews(pages[i]) &&
            looks[UIPanel_MergePellimarBook::Template] < MostLooks / 2) {
            play.Tap("tabGrid/tab_" + std::to_string(i + 1));
            Wait(1);
            return "turned a page of the album";
        }
    return {};
}
// ---- His time

Gardener::Act Gardener::Turn() {
    const std::string lesson = UI_TutorManager::Running();
    if (Act done = DoLesson(); !done.empty()) return done;
    // For 60 seconds after the last hint he waits for the lesson, and uses only a ring puzzle.
    // After that the lesson is noted as stuck in each turn that comes this far, and he plays on as
    // if there were none.
    if (!lesson.empty() && Now() < lastLed + Dumb) return UIManager::TryGetUI<UIPanel_RingGame>() ? UsePanel() : Act();
    if (!lesson.empty())
        ++diary.stuckIn["lesson " + lesson + " " + std::to_string(UI_TutorManager::CurrentRunningDataIndex())];
    // The board is out of reach while any UI is open, so the turn ends here even if nothing was
    // done.
    if (Act done = UsePanel(); !done.empty() || UIManager::HasUI()) return done;
    // He looks first whether more comes.
    if (!isHasty && Now() < lastLed + 2) return {};
    if (Act done = LeaveIsland(); !done.empty()) return done;

    // The order is the priority: a later act gets its turn only when all before it found nothing.
    for (const auto& act : {&Gardener::LookAtPass, &Gardener::AnswerBubble, &Gardener::TakeReady, &Gardener::LiftFog,
                            &Gardener::FillOrder, &Gardener::GoShopping, &Gardener::GiveToCastle, &Gardener::UseJoker,
                            &Gardener::OpenChest, &Gardener::ShakeOutFinds, &Gardener::CatchWhatDrifts})
        if (Act done = (this->*act)(); !done.empty()) return done;
    if (Act done = CollectMoney(true); !done.empty()) return done;
    if (Rested() > 0.5f && Share() > 0.3f)
        if (Act done = SendWorker(); !done.empty()) return done;
    if (Act done = TidyUp(); !done.empty()) return done;
    if (Act done = MergeInAlbum(); !done.empty()) return done;
    // First what lies near, then across the land.
    for (const bool isFar : {false, true}) {
        // Merges of five are looked for before those of three. All near ones come before any far
        // one, and the acts below run once, between the two rounds.
        for (const std::size_t least : {5, 3})
            if (Act done = Merge(least, isFar); !done.empty()) return done;
        if (isFar) break;
        // When coins are short, collecting them comes before sending the worker; otherwise after
        // it.
        if (Currencies::GetCurrencyAmount(CurrencyID::Emblems) < KeptCoins)
            if (Act done = CollectMoney(false); !done.empty()) return done;
        if (Act done = SendWorker(); !done.empty()) return done;
        if (Act done = CollectMoney(false); !done.empty()) return done;
        if (Act done = FollowDot(); !done.empty()) return done;
        if (Act done = LookAtNews(); !done.empty()) return done;
    }
    // Somebody is always hungry.
    if (Act done = FeedAnimals(); !done.empty()) return done;
    return Travel();
}
void Gardener::Wait(float seconds) {
    // Cut into tenths so that meanwhile gets its calls: 0.25 seconds become 0.1, 0.1 and 0.05,
    // with a call after each.
    for (; seconds > 0; seconds -= 0.1f) {
        play.Wait(std::min(seconds, 0.1f));
        if (meanwhile) meanwhile();
    }
}
void Gardener::WhateverHappens(std::function<void()> act) {
    double since = -1; // when the game ended
    play.canBeInterrupted = true;
    while (act) try {
            // The act is taken out before it runs, so the loop ends unless an interruption puts
            // its goOn in its place. As that runs in the same loop, it may be interrupted too.
            std::exchange(act, {})();
        } catch (const GamePlay::Interruption& by) {
            NoteErrors();
            looks.clear(); // what was open is gone
            // Only the first interruption sets the time, so away covers everything from there
            // until the last goOn is done.
            if (since < 0) since = Now();
            act = by.goOn;
        }
    play.canBeInterrupted = false;
    if (since >= 0) away += Now() - since;
}
void Gardener::NoteErrors() {
    // A text that comes up again stands only once, so this may be called as often as needed.
    for (const auto& error : GameRun::Current().errors.Entries()) diary.errors.insert(error.text);
}
void Gardener::Play(float minutes) {
    double start = Now();
    lastAct = start;
    while (Now() < start + minutes * 60 && !isEnough()) {
        Act act;
        WhateverHappens([&] {
            act = Turn();
            play.doing = act;
            Wait(act.empty() ? Looking : BetweenActs);
        });
        // Time away is no playing time. If an hour passes in the middle of Play(10), the start
        // moves by 3600 seconds and the ten minutes are still played in full. The last line also
        // sets away back to 0, so it has to stay last.
        start += away;
        lastLed += away;
        lastAct += std::exchange(away, 0);
        // Keeps the first minute in which a level was seen; later turns on the same level change
        // nothing.
        diary.levels.try_emplace(QZUserModel::Player::Instance().curentLevel,
                                 diary.minutes + float(Now() - start) / 60);
        if (!act.empty()) {
            ++diary.acts[act];
            // The time since the last act is added before lastAct moves on.
            if (Game::InAnZooArea()) diary.inZoo += float(Now() - lastAct);
            lastAct = Now();
            continue;
        }
        if (Game::InAnZooArea()) continue; // he goes home soon
        diary.useless += Looking;
        diary.longestUseless = std::max(diary.longestUseless, float(Now() - lastAct));
    }
    // Added only after the loop, because the minutes of the levels above are this sum plus the
    // time of the present call.
    diary.minutes += float(Now() - start) / 60;
    NoteErrors();
}
void Gardener::Visit(float hours, float minutes) {
    play.StayAway(hours);
    films = 0;
    Play(minutes);
    SeeZoo(minutes);
    SeeIslands(minutes);
}
// To the zoo when the garden has nothing for him, and back.
Gardener::Act Gardener::Travel() {
    // He travels after 10 seconds without an act. From home, the last trip must also be 600
    // seconds ago; the way back doesn't wait for that.
    if (isVisiting || Now() < lastAct + Bored || !WidgetRoot::Find("btn_travel")) return {};
    const bool isHome = Game::InAHomeArea();
    if (isHome && Now() < lastTrip + TripRest) return {};
    if (!GoTo(isHome ? ZooSystem::LevelID_Zoo : "Level_Home")) return {};
    return isHome ? "went to the zoo" : "went home";
}
bool Gardener::GoTo(const std::string& level) {
    if (!WidgetRoot::Find("btn_travel")) return false;
    // Set before it is known whether the trip works, so a failed try also has to rest. The travel
    // panel then stays open, and a later turn deals with it in UsePanel.
    lastTrip = Now();
    play.Tap("btn_travel");
    Wait(1);
    const std::string go = "UIPanel_Travel/" + level + "/btn_Go";
    if (!WidgetRoot::Find(go)) return false;
    play.Tap(go);
    Wait(6);
    return true;
}
std::string Gardener::Sum() const {
    int merges = 0, quests = 0;
    // Relies on the names of acts: whatever begins with "merged" counts as a merge.
    for (const auto& [act, count] : diary.acts) merges += act.starts_with("merged") ? count : 0;
    for (const MainGoalDefinition* quest : Table<MainGoalDefinition>::All())
        quests += MainGoalsManager::IsHistory(quest->GoalID);
    std::string text = std::to_string(int(diary.minutes)) + " min: level " +
                       std::to_string(QZUserModel::Player::Instance().curentLevel) + ", merges " +
                       std::to_string(merges) + ", quests " + std::to_string(quests) + ", useless " +
                       std::to_string(int(diary.useless)) + " s (longest " + std::to_string(int(diary.longestUseless)) +
                       ")";
    for (const CurrencyID id : {CurrencyID::Emblems, CurrencyID::Premium, CurrencyID::Energy, CurrencyID::MagicWand})
        text += ", " + std::string(UIHelper::GetPrefabNameByCurrencyID(id)) + " " +
                std::to_string(Currencies::GetCurrencyAmount(id));
    // A Share of 0.25 is written as 75.
    text += ", land " + std::to_string(int(100 * (1 - Share())));
    text += "\n  " + chronicle->Sum() + "\n  " + ZooSum() + "\n  levels at minute";
    for (const auto& [level, minute] : diary.levels)
        text += " " + std::to_string(level) + ":" + std::to_string(int(std::lround(minute)));
    for (const auto& [act, count] : diary.acts) text += "\n  " + act + " " + std::to_string(count);
    for (const auto& [panel, count] : diary.stuckIn) text += "\n  stuck in " + panel + " " + std::to_string(count);
    for (const std::string& error : diary.errors) text += "\n  error: " + error;
    return text;
}
