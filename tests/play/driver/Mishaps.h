#pragma once
#include "play/driver/GamePlay.h"
#include <random>

// What happens to real players: the process is killed in the middle of anything, also while it starts; the device
// starts anew; its clock is moved, and back again; the last free cell is taken; the game lies closed for a while;
// he goes on with his other device;
// words, screen and services change. The same seed brings the same ones.
//     play.Watch(std::make_shared<Mishaps>(play, 7));
class Mishaps : public GamePlay::Watcher {
public:
    Mishaps(GamePlay& play, std::uint64_t seed) : play(play), random(seed) {}
    float every = 60; // seconds of play, on average
    std::map<std::string, int> happened;

    void FrameEnds() override;

private:
    struct Kind;
    static const Kind Kinds[];
    float Range(float from, float to) { return std::uniform_real_distribution<float>(from, to)(random); }
    template <class T> const T& Pick(const std::vector<T>& list) {
        return list[std::size_t(Range(0, float(list.size()) - 0.01f))];
    }
    void Kill();
    void StayAway();
    void ChangeDevice();
    void Sleep();
    void GoHome();
    void MoveClock();
    void FillBoard();
    void SpeakAnother();
    void TurnScreen();
    void FailServices();

    GamePlay& play;
    std::mt19937_64 random;
    double clockMoved = 0;
};
