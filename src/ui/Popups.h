#pragma once
#include "engine/Registry.h"
#include <deque>

// Whatever shows itself unasked: news, talks, praise, offers. Each waits under the name of its turn, and they come one
// at a time, in the order of turns that stands in game/Boot.cpp. None comes over a panel, a lesson or a thing in the
// player's hand, nor before his finger has left the board alone for a moment.
//     Popups::Ask("new dishes", [=] { return UIPanel_NewOrder::Open(orders); });
// The call opens it then. False, or a panel that didn't come: it has become pointless, and the next one has its turn.
// What waits is forgotten when the game ends: whoever may not be forgotten keeps it himself, and asks again.
class Popups : public Singleton<Popups> {
public:
    struct Turn {
        std::string name;
        // It asks for money, and can wait: one comes in ten minutes of play, none in a player's first ten or in
        // the first minutes of a visit, and five at most in a day. Which of those that wait is left to chance, so that
        // each of them comes some day.
        bool sells = false;
        // It gives something, and bears a price, too: nobody is greeted with that. It comes when he has played, and
        // ten minutes from all others that have a price.
        bool hasPrice = false;
        // It is sold, too, but comes up once on each day, also to who never stays for ten minutes: he sees one when he
        // has seen no price for an hour.
        bool ofTheDay = false;
        // It takes the view away from the board, and is worth little to a player who is busy there: it comes only when
        // he rests.
        bool leadsAway = false;
        bool atHome = false; // it is about the garden, and waits there while he is on an island or in the zoo
        bool goesOn = false; // what was begun is told to its end, however many came in a row
        float apart = 0;     // seconds between two of them, which look alike
        double cameAt = -1e6;
        bool IsSold() const { return sells || ofTheDay; }
        bool HasPrice() const { return IsSold() || hasPrice; }
    };
    static void SetOrder(std::vector<Turn> turns);

    template <class Show> static void Ask(std::string_view turn, Show show) {
        Instance().Queue(Instance().Find(turn), [show = std::move(show)]() mutable {
            if constexpr (std::is_void_v<decltype(show())>)
                return show(), true;
            else
                return bool(show());
        });
    }
    // Somebody waits under this name.
    static bool Waits(std::string_view turn) { return Instance().Has(Instance().Find(turn)); }
    // The player is back. Of all that waits for him, or comes up before he does anything, he is greeted by three at
    // most. The others have time: one a minute, while he plays. What an island is about is told there at once.
    static void Greet();
    // The player has something to look at: land that opens, a castle that is finished. Nothing covers it for so long.
    static void LeaveSeen(float seconds) {
        Instance().seenUntil = std::max(Instance().seenUntil, Instance().now + seconds);
    }

    // He has been at work for a while in this visit, and may see a price that he hasn't asked for.
    static bool HasPlayed();

    // Nothing has shown itself unasked for most of a minute, and his finger rests: the moment for what can wait.
    static bool IsCalm();

    // What else nothing may come over, beside panels and lessons: a thing in the hand, a question on the board.
    inline static const Registry<std::function<bool()>> InTheWay{"what popups wait for"};

    // A question on the board waits for his answer. Nothing with a price comes over it, however long that takes.
    inline static const Registry<std::function<bool()>> Questions{"questions on the board"};
    static bool IsQuestionOpen();

    // Another saved game is loaded.
    static void Forget() { Instance().waiting.clear(); }
    static void Install();
    template <class Archive> void Fields(Archive& archive) {
        constexpr float step = 30; // or there would be something new to save all the time
        float about = std::ceil(rest / step) * step;
        archive(about);
        if constexpr (Archive::Reads) rest = about;
    }

private:
    class Caller;
    struct Waiting {
        std::size_t turn;
        std::function<bool()> show;
        bool greets; // it didn't come from anything that the player did
    };
    void Queue(std::size_t turn, std::function<bool()> show);
    std::size_t Find(std::string_view turn) const;
    bool Has(std::size_t turn) const;
    void Update();
    bool MayCome();
    bool IsDue(const Waiting& one) const;
    bool IsCalmFor(const Waiting& one) const;
    bool ShowNext();

    std::vector<Turn> turns;
    std::deque<Waiting> waiting;   // in the order of their turns, then of asking
    double now = 0, seenUntil = 0; // seconds that the game was shown
    bool onPanel = false;          // the finger came down there
    float untouched = 1e6f, free = 0, waited = 0;
    float onBoard = 1e6f;    // seconds since a panel, a lesson or the loading picture was gone, or he came back
    bool isGreeting = false; // he hasn't begun to play
    float playing = 0;       // seconds since he did, in this visit
    int row = 0;             // that came since he touched the land, beside greetings
    bool isShowing = false;  // what came unasked hasn't gone
    double disturbedAt = 0;  // by that, or by a lesson
    int greeted = 0;
    double arrivedAt = 0, peaceUntil = 0; // of those who greet
    static constexpr float Rest = 10 * 60, RestAtFirst = 2 * 60;
    float rest = Rest;      // seconds of play until something may be sold again, also in the next game
    double pricedAt = -1e6; // a price was seen
};
