#pragma once
#include "play/driver/Chronicle.h"
#include "play/driver/GamePlay.h"
#include "play/driver/RingSolver.h"

class Cell;
class DrawnObject;
class MatchObjectDefinition;

// Somebody who plays by a few rules, with the fingers of a person and what a person sees: he takes what is ready,
// merges what merges, fills orders, clears what he can pay, does what lessons show him, turns rings, catches what the
// wind brings, looks at what is new, watches a few films, and closes what he doesn't want. What he does and waits for
// stands in his diary.
//     Gardener player(play);
//     player.Play(10);  // minutes
//     player.Visit(8, 5); // comes back after so many hours
class Gardener {
public:
    explicit Gardener(GamePlay& play) : play(play) { play.Watch(chronicle); }
    ~Gardener() { play.Unwatch(*chronicle); }
    Gardener(const Gardener&) = delete;
    bool isHasty = false; // leaves puzzles, and waits for nobody
    // For money; the basket is the monthly one, the pass that of the garden.
    enum class Buys : std::uint8_t { Nothing, Basket, Pass, Everything } buys = Buys::Nothing;
    std::function<void()> meanwhile;                       // ten times a second
    std::function<bool()> isEnough = [] { return false; }; // ends his time early

    // So many minutes of game time, with a visit's rhythm: an act each second or so.
    void Play(float minutes);
    // The game was closed for so long. Once a day he also sees the zoo for as long.
    void Visit(float hours, float minutes);
    // The same on an island, if there is one to go to. He stays until his time is over.
    void VisitIsland(const std::string& level, float hours, float minutes);

    struct Diary {
        std::map<std::string, int> acts; // by what he did
        std::map<int, float> levels;     // the minute in which he reached each
        float minutes = 0;
        float useless = 0;                  // seconds in which nothing useful could be done
        float longestUseless = 0;           // of them in one go
        float inZoo = 0;                    // seconds that he was busy there
        std::map<std::string, int> stuckIn; // panels and lessons that had to be left by force
        std::vector<std::string> lessons;   // as they came
        std::set<std::string> errors;       // of the game
    } diary;
    // A line of it: level, money, merges, quests, and how long he stood about; then one of the zoo.
    std::string Sum() const;

private:
    struct Sight { // a button that he could tap
        std::string name, text;
        std::string on; // the card that it belongs to
        PixelPoint at;
        bool isGo; // green: go on, take it
        enum class Costs : std::uint8_t { Nothing, Film, Gems, Money } costs;
        int gems, coins, light;
    };
    using Act = std::string;
    Act Turn();
    Act DoLesson();
    Act TurnRing();
    Act UsePanel();
    Act OpenGift();
    Act Spend(const std::string& panel);
    bool IsWorthIt(const Sight& button, const std::string& panel) const;
    Act CatchWhatDrifts();
    Act LookAtPass();
    Act LookAtNews();
    Act GoShopping();
    Act UseMarket();
    Act FollowDot();
    Act FeedAnimals();
    Act MergeInAlbum();
    Act ShakeOutFinds();
    Act AnswerBubble();
    Act TakeReady();
    Act FillOrder();
    Act LiftFog();
    Act Merge(std::size_t least, bool isFar);
    Act UseJoker();
    Act TidyUp();
    Act SendWorker();
    Act OpenChest();
    Act GiveToCastle();
    Act CollectMoney(bool isGrown);
    Act Travel();
    bool GoTo(const std::string& level);
    Act LeaveIsland();
    void SeeIslands(float minutes);
    void SeeZoo(float minutes);
    std::string ZooSum() const;

    static constexpr int KeptCoins = 500; // for what orders may lack; of the others he treats himself
    static int CountWished(const MatchObjectDefinition& kind);
    bool Wants(const std::string& goods, int coins) const;
    // Those inside something that stands on the screen, from back to front; of those that cost gems, money or a film
    // none, or only them.
    std::vector<Sight> Buttons(const std::string& within, bool isPaid = false) const;
    bool WasTried(const DrawnObject& thing) const;
    bool TapThing(const DrawnObject& thing);
    bool Carry(const DrawnObject& thing, const Cell& to);
    static double Now();      // goes on while the game is closed
    static float Rested();    // how much of his energy he has, from 0 to 1 and more
    static float Share();     // of the land that is free
    static int PriceOfLand(); // in light, of the next one that may be opened; 0 when there is none
    void Wait(float seconds);
    // Whatever takes him out of the middle of it, he comes back.
    void WhateverHappens(std::function<void()> act);
    void NoteErrors();
    GamePlay& play;
    const std::shared_ptr<Chronicle> chronicle = std::make_shared<Chronicle>();
    std::set<std::string> tapped;            // in the panels that are open
    std::map<std::string, int> looks;        // at each panel, since none was open
    bool isVisiting = false;                 // an island, and stays there
    std::map<std::uint64_t, double> triedAt; // things that gave nothing, by their numbers
    std::map<std::uint64_t, int> carried;
    std::map<std::string, double> followedAt; // red dots
    std::map<std::string, double> boughtAt;   // for money, and what was only looked at
    std::map<std::string, int> basket;        // what he has bought at the market that is open
    int films = 0;                            // in this visit
    std::set<std::string> lacking;            // crops that orders ask for, and no bed grows
    RingSolver rings;
    double lastLed = 0, lastAct = 0, lastTrip = -1e9, lastZoo = -1e9, lastShopping = -1e9,
           lastTidied = -1e9; // when he was shown, did ...
    double away = 0;          // while the game was closed
    std::string here;         // the area that he is in, and since when
    double hereSince = 0;
};
