#pragma once
#include "engine/Run.h"
#include <deque>
#include <functional>
#include <map>
#include <string>
#include <vector>

// Orders that are fixed: a moment ("level ready") is a list of step names, kept in one place. Whoever has work for a
// step enters it by name; the steps run in the order of the list, whoever entered first.
class Moments : public Singleton<Moments> {
public:
    static void Define(std::string moment, std::vector<std::string> steps);
    static void Enter(std::string moment, std::string step, std::function<void()> work);
    // Each step in its own guard; one that nobody entered is skipped.
    static void Run(const std::string& moment);
    // The same for what must not fail: the first error ends it, and is thrown.
    static void Demand(const std::string& moment);
    // The steps in order, also those that nobody entered, for who takes them one after the other himself.
    struct Step {
        std::string name;
        std::vector<std::function<void()>> work;
    };
    static std::vector<Step> StepsOf(const std::string& moment);
    // Throws when work was entered that no list names. Asked once, when everything is installed.
    static void Check();

private:
    template <class Call> static void Each(const std::string& moment, Call call);
    // By moment and step. Those that the work enters find their place at the end.
    std::map<std::string, std::map<std::string, std::deque<std::function<void()>>>> entries;
};
