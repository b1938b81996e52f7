#pragma once
#include "engine/Pch.h"

// Puts the whole progress down at once: values, modules and the record of the area that is played. So what is paid and
// what was received are always saved together. Ask for it after real money, ads and claims; what may only happen once
// it is saved (telling the shop that the goods are delivered) waits for a true.
bool Commit();

// Puts another progress in the place of this one: all that is the garden's goes, and what the call sets
// comes instead. In one piece, or not at all; then it is false. What the run still has in memory is of the old one, so
// it saves nothing any more, and the next start brings the new.
bool ReplaceProgress(const std::function<void()>& fill);

// Commits by itself while an area is played: every few seconds, and sooner after a change that the player would miss.
class AutoCommit : public Singleton<AutoCommit> {
public:
    inline static PerRun<Signal<>> OnSaved; // all of it was put down
    // Once, when saving begins to fail: the player should know why, and goes on playing.
    inline static PerRun<Signal<const std::string&>> OnNotSaved;

    static void Soon(); // within two seconds
    // Each frame of play.
    static void Step();
    // Play begins, or the game goes to the background, or ends: it may never come back. What is saved is kept twice.
    static void KeepAll();
    // An area is left. False when what was done there can't be kept: then the last commit is all there is, and money
    // must not go on without what it paid for.
    static bool LeaveArea();

private:
    friend bool Commit();
    friend bool ReplaceProgress(const std::function<void()>& fill);
    static constexpr double Interval = 5, AfterChange = 2, Minute = 60; // seconds of real frames
    double next = Interval, nextMinute = Minute;
    bool committing = false, failing = false, replaced = false;
    bool staged = false, saved = false; // what the last commit came to
};
