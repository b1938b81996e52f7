#pragma once
#include "engine/Hook.h"
#include <functional>
#include <string>
#include <vector>

// Presents that somebody else keeps, and that a garden gets once, on whichever device it is played: letters, gift
// codes. The garden notes that it asks before it does; that is saved, and so are the goods together with the note that
// they came. Wherever the game ends between the two, the next one asks again, and whoever keeps the present gives it
// again to the same claim.
//     const Claims codes{"code_claims"};
//     if (codes.Ask(code, claim)) ...            and when the answer comes:
//     codes.Give(code, [&] { Rewards::Grant(...); });
class Claims {
public:
    constexpr explicit Claims(const char* key) : key(key) {} // among the garden's values
    // False when it was given before, or can't be saved now.
    bool Ask(const std::string& id, const std::string& claim) const;
    // With what it asked; empty when it didn't, or has the present.
    std::string Asked(const std::string& id) const;
    std::vector<std::string> Open() const; // asked for, and not answered
    bool IsGiven(const std::string& id) const;
    // False when it was given before, and the call isn't made.
    bool Give(const std::string& id, const std::function<void()>& grant) const;
    // It won't come.
    void Forget(const std::string& id) const;

    // Not while the player may give this garden up for another one: presents wait until it is certain which he plays.
    inline static const Hook<bool()> MayReceive{[] { return true; }};

private:
    const char* key;
};
