/*
 * Makes values at their first use, keeps them by slot and ends them in reverse order of making.
 * GameRun holds one such lifetime for the run and one for the level, and closes them in a fixed
 * order.
 */
#include "engine/Run.h"
#include "engine/Guard.h"
#include <algorithm>
#include <string>

void Lifetime::Close() {
    while (!closing.empty()) {
        auto close = std::move(closing.back());
        // Taken off the list before it is called, so a call may add another, which then runs too.
        closing.pop_back();
        Guarded("Lifetime.AtEnd", close);
    }
}
void Lifetime::End() {
    Close();
    // Set after Close: the closing calls may still make values, destructors may not.
    ending = true;
    while (!made.empty()) {
        const Made last = made.back();
        made.pop_back();
        last.destroy(last.value);
        values[last.slot] = nullptr;
    }
}

void Lifetime::Drop(std::uint32_t slot) {
    const auto found = std::ranges::find(made, slot, &Made::slot);
    if (found == made.end()) return;
    const Made one = *found;
    made.erase(found);
    one.destroy(one.value); // it may still ask for itself
    values[slot] = nullptr;
}

void* Lifetime::Create(std::uint32_t slot, void* (*make)(void*), void* context, void (*destroy)(void*),
                       const char* what) {
    if (ending) throw std::logic_error(std::string("asked for after its end: ") + what);
    if (Contains(beingMade, slot)) throw std::logic_error(std::string("needs itself to be made: ") + what);
    beingMade.push_back(slot);
    void* value = nullptr;
    try {
        value = make(context);
    } catch (...) {
        beingMade.pop_back();
        throw;
    }
    beingMade.pop_back();
    if (values.size() <= slot) values.resize(slotCount + 1);
    values[slot] = value;
    // Noted after make has returned, so whatever the constructor asked for stands earlier in the
    // list and ends later.
    made.push_back({slot, value, destroy});
    return value;
}

GameRun::GameRun() {
    if (current) throw std::logic_error("two runs");
    current = this;
}
GameRun::~GameRun() {
    all.Close(); // what stands in the scene may still ask for its level
    level->End();
    all.End();
    current = nullptr;
}
void GameRun::NextLevel() {
    // The old level stays in place while it ends, so its closing calls still reach its values.
    level->End();
    level = std::make_unique<Lifetime>();
}
