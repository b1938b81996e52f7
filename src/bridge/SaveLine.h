#pragma once
#include "engine/Json.h"
#include "foundation/DateTime.h"

// Which saves in the cloud a garden goes on from: the one that it is itself comes last. Every save carries its line
// along, so nobody has to trust a clock or a level to know whether one garden holds all that another has. The cloud
// takes a save only from somebody who knows the one that lies there; whoever doesn't, asks the player first.
class SaveLine {
public:
    static constexpr const char* Key = "cloud_save"; // among the garden's values, and in the documents that bear it

    SaveLine() = default;
    // Of a document, or of the text that stands in one. What can't be read was never saved.
    explicit SaveLine(const Json& document);
    std::string Write() const;

    // Empty: it was never saved.
    std::string Id() const { return saves.empty() ? "" : saves.back(); }
    DateTime Time() const { return time; }
    bool Knows(const std::string& id) const;
    // The last one lies in the cloud, as far as this device heard.
    bool HasArrived() const { return saves.size() == 1; }

    // The garden is saved anew.
    void Save(DateTime now);
    // That save lies in the cloud now: older ones can't come back.
    void Reached(const std::string& id);
    // The player gives up what only that one has.
    void Replace(const std::string& id);

    static bool MayReplace(const Json& there, const Json& with) {
        return SaveLine(there).Id().empty() || SaveLine(with).Knows(SaveLine(there).Id());
    }

private:
    std::vector<std::string> saves;
    DateTime time;
};
