#pragma once
#include "play/driver/GamePlay.h"

class DrawnObject;
class MatchObjectDefinition;

// Somebody who plays by a few rules, with the fingers of a person and what a person sees: he takes what is ready,
// merges what merges, fills orders, clears what he can pay, follows lessons, and closes what he doesn't want. He never
// pays money or gems. What he does and waits for stands in his diary.
//     Gardener player(play);
//     player.Play(10); // minutes
class Gardener {
public:
    explicit Gardener(GamePlay& play) : play(play) {}
    // So many minutes of game time, with a visit's rhythm: an act each second or so.
    void Play(float minutes);

    struct Diary {
        std::map<std::string, int> acts; // by what he did
        float minutes = 0;
        float useless = 0;                  // seconds in which nothing useful could be done
        float longestUseless = 0;           // of them in one go
        std::map<std::string, int> stuckIn; // panels that had to be left by force
    } diary;
    // A line of it: level, money, merges, quests, and how long he stood about.
    std::string Sum() const;

private:
    struct Sight; // a button that he could tap
    using Act = std::string;
    Act Turn();
    Act UsePanel();
    Act AnswerBubble();
    Act TakeReady();
    Act FillOrder();
    Act LiftFog();
    Act Merge(std::size_t least);
    Act SendWorker();
    Act OpenChest();
    Act FeedAnimals();
    Act CollectMoney();

    std::vector<Sight> Buttons(const std::string& within) const;
    bool WasTried(const DrawnObject& thing) const;
    bool TapThing(const DrawnObject& thing);
    GamePlay& play;
    std::string panel;            // that he looked at last
    std::set<std::string> tapped; // what he has tried in it
    int looks = 0;
    std::map<std::uint64_t, double> triedAt; // things that gave nothing, by their numbers
};
