/*
 * Keeps the line of a game's saves as ids, oldest first, to tell whether another state is one it
 * came from. Save adds a new id at the end, and Reached marks one that has arrived.
 */
#include "bridge/SaveLine.h"
#include "foundation/Guid.h"
#include <algorithm>

SaveLine::SaveLine(const Json& document) {
    // The line may lie under Key in a document or be given by itself, as an object or as text;
    // text that can't be parsed leaves an empty line.
    Json line = document.IsObject() ? document[Key] : document;
    if (line.IsText()) try {
            line = Json::Parse(line.ToText());
        } catch (const JsonError&) {
            return;
        }
    for (const Json& id : line["saves"].Items()) saves.push_back(id.ToText());
    arrived = line["arrived"].ToText();
    isPlayed = line.GetBool("played");
    time = DateTime::Parse(line["time"].ToText()).value_or(DateTime());
}
std::string SaveLine::Write() const {
    return Json(Json::Object{
                    {"saves", Json(saves)}, {"arrived", arrived}, {"played", isPlayed}, {"time", time.ToString()}})
        .Write();
}

bool SaveLine::Knows(const std::string& id) const {
    return Contains(saves, id);
}
void SaveLine::Save(DateTime now) {
    constexpr std::size_t most = 200; // days of play, so that a device which slept meanwhile is still known
    if (saves.size() >= most) saves.erase(saves.begin());
    saves.push_back(NewGuid());
    isPlayed = false;
    time = now;
}
void SaveLine::Reached(const std::string& id) {
    if (Knows(id)) arrived = id;
}
void SaveLine::Replace(const std::string& id) {
    // Put in front, so it is known but the newest save stays last.
    if (!id.empty() && !Knows(id)) saves.insert(saves.begin(), id);
}
