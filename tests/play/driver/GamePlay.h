#pragma once
#include "engine/Pch.h"

// Plays the whole game like a player would: the real content, a profile of its own, without a screen, and as fast as
// the machine allows. The same seed always gives the same game.
//     GamePlay play;
//     play.Boot();
//     play.Wait(2);
class GamePlay {
public:
    // A place says where the game begins: "first" is a new player, "home" the early home board, lessons behind.
    // Without a folder the profile lies in a fresh one, which goes with this.
    explicit GamePlay(std::string place = "home", std::uint64_t seed = 1, std::filesystem::path profile = {});
    ~GamePlay();

    // Until the first level can be played; a failure while loading is thrown.
    void Boot();
    // Ends the run as a closed window does, everything saved, and boots the next one from the profile.
    void Restart();
    // The same without saving anything: the process just ended.
    void Kill();

    void Wait(float seconds);
    void Frames(int count);

private:
    std::string place;
    std::uint64_t seed;
    std::filesystem::path profile;
    bool ownProfile = false;
    std::unique_ptr<GameRun> run;
};
