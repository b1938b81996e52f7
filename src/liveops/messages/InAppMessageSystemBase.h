#pragma once
#include "engine/Pch.h"
#include "liveops/messages/InAppMessagePackData.h"
#include <deque>

// The packs that messages bring: one counts at a time, the others wait behind it. It is shown once by itself, and then
// stays for as long as it lives. Those that wait, and the one that was shown, are there again after a restart.
class InAppMessageSystemBase : public Living {
public:
    using Pack = InAppMessagePackData;
    // From then on it listens, as soon as the server's time is known.
    void InitSystem();
    // Something came. Throws for what can't be used; what came before changes nothing.
    void ParsePackData(const std::string& message);

    const std::optional<Pack>& CurrentPackData() const { return current; }
    // The player sees it. Its time begins with the first time.
    void SetPackShow(const std::string& packID);
    // He has it: it doesn't come again, also when its message does.
    void SetPackCollect(const std::string& packID);
    bool IsCollected(const std::string& packID) const;
    void TryRefreshCurrentPackData();

protected:
    // Each second, until it is shown.
    virtual void TryShowPackUIAuto() = 0;
    // Whether it still makes sense; a pack may have waited for long.
    virtual bool IsWanted(const Pack& pack) const = 0;
    // It was shown for the first time.
    virtual void OnFirstShown(const Pack& pack) = 0;

private:
    void Load();
    void Save() const;
    bool Has(const std::string& packID) const;
    std::optional<Pack> current;
    std::deque<Pack> waiting;
    std::vector<std::string> collected; // the latest ones, by id
    bool isInitSuccess = false;
};
