#pragma once
#include "engine/Run.h"

// The pictures, and the neighbours with a picture, that the player has got and not yet tapped where he chooses his own.
class PlayerCharacterData : public Singleton<PlayerCharacterData> {
public:
    PlayerCharacterData();
    static bool IsNew(const std::string& name) { return Instance().Has(name); }
    // The main screen says so, too, until he has looked where they are. A thing without a picture brings nothing.
    static void AddCharacterAvatorList(const std::string& name);
    // Of one thing there may be two: who came with the picture, and the picture.
    static void RemoveCharacterAvatorList(const std::string& avatorName, const std::string& iconName);

    inline static PerRun<bool> canShowAvatorPip;

private:
    bool Has(const std::string& name) const;
    void Save() const;
    std::vector<std::string> characterAvatorList;
};
