#pragma once
#include "engine/Json.h"
#include "foundation/DateTime.h"

// The saves in the cloud that a garden descends from; its own latest one comes last. Every save carries this list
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
    bool HasArrived() const { return !saves.empty() && arrived == saves.back(); }
    // Nothing has happened in the garden since it was saved there.
    bool IsUntouched() const { return !isPlayed && !saves.empty(); }

    // The garden is saved anew; it has got there; and it is played on.
    void Save(DateTime now);
    void Reached(const std::string& id);
    void Play() { isPlayed = true; }
    // The player gives up what only that one has.
    void Replace(const std::string& id);

    static bool MayReplace(const Json& there, const Json& with) {
        return SaveLine(there).Id().empty() || SaveLine(with).Knows(SaveLine(there).Id());
    }

private:
    std::vector<std::string> saves; // the latest ones are enough: an older garden is asked about once more
    std::string arrived;
    bool isPlayed = false;
    DateTime time;
};
