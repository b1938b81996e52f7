#pragma once
#include "engine/Run.h"
#include <set>

class DrawnObject;
class MistLandDefinition;

// Islets in the sea beside the home garden, each below a patch of mist. They open one after the other, by their
// numbers, for dew, which balloons bring.
class MistLandManager : public Singleton<MistLandManager> {
public:
    // At home, and still under mist.
    static bool IsMistLand(int x, int y);
    static int GetMistManaCount() { return Instance().mistManaCount; }
    // The one that opens next; none when all are open.
    static const MistLandDefinition* CurrMistLand();
    static bool CanUnlock();
    // Pays for the next one and opens it. False: there is too little dew, or no land.
    static bool UnlockOne();
    // So much came, and is seen to arrive after some seconds.
    static void Income(int dew, float seconds = 0);
    // A finger on the next one, or on its bar: asks whether it is to open, or tells how it could.
    static void Tapped();

    static void Install();
    // Over the board that was just built.
    static void ShowCurrent();
    template <class Archive> void Fields(Archive& archive);

private:
    static bool FlyDew(int dew, const DrawnObject& balloon);
    // Also numbers that no row has any more.
    std::set<int> Locked() const;
    std::vector<int> locked, open; // as they were saved; in the order in which they were opened
    int mistManaCount = 0;
};
