/*
 * Keeps one note for each present under the key in the player's values: the claim while the answer
 * is awaited, an empty text once it is given. Asking, giving and forgetting all rewrite that
 * object, and the questions read it afresh.
 */
#include "persistence/Claims.h"
#include "persistence/Commit.h"
#include "persistence/CommitTogether.h"
#include "persistence/Prefs.h"

namespace {
// {"1001": "0f8f...", "1002": ""}: asked for, and given.
Json NotesOf(const char* key) {
    return PlayerDataPrefs::Instance().GetCustomObject(key);
}
void Note(const char* key, const std::string& id, const std::string& claim) {
    Json notes = NotesOf(key);
    notes.Set(id, claim);
    PlayerDataPrefs::Instance().SetCustomObject(key, notes);
}
} // namespace

bool Claims::Ask(const std::string& id, const std::string& claim) const {
    if (IsGiven(id)) return false;
    // The claim must not be empty, or the note would read as given.
    Note(key, id, claim);
    return Commit();
}
std::string Claims::Asked(const std::string& id) const {
    return NotesOf(key)[id].ToText();
}
std::vector<std::string> Claims::Open() const {
    std::vector<std::string> open;
    const Json notes = NotesOf(key);
    for (const auto& [id, claim] : notes.Members())
        if (!claim.ToText().empty()) open.push_back(id);
    return open;
}
bool Claims::IsGiven(const std::string& id) const {
    const Json notes = NotesOf(key);
    const Json* claim = notes.Find(id);
    // A missing note means that it was not given; the note has to be there and be empty.
    return claim && claim->ToText().empty();
}
bool Claims::Give(const std::string& id, const std::function<void()>& grant) const {
    return CommitTogether([&] {
        if (IsGiven(id)) return false;
        Note(key, id, "");
        grant();
        return true;
    });
}
// The mark of a present already given goes as well, so the same id can be asked for again.
void Claims::Forget(const std::string& id) const {
    Json::Object notes = NotesOf(key).Members();
    std::erase_if(notes, [&](const auto& note) { return note.first == id; });
    PlayerDataPrefs::Instance().SetCustomObject(key, notes);
}
