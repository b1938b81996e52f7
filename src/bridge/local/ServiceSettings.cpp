/*
 * Holds the table of settings and the player's changes to them. Get prefers what is stored in
 * ServiceMemory under "settings" and falls back on the table. Set checks key and value against the
 * table, stores the value and then raises OnChanged, so listeners that call Get already read the
 * new one.
 */
#include "bridge/local/ServiceSettings.h"
#include "bridge/local/ServiceMemory.h"
#include <stdexcept>

// The services ask the player in a window; without one nobody is there who could be asked, and they succeed.
const std::vector<ServiceSettings::Row>& ServiceSettings::All() {
    // The empty text is a choice of its own, so that Set can bring a row back to its empty initial
    // value.
    static const std::vector<std::string> outcomes{"", "ask", "succeed", "fail", "cancel", "hold"};
    static const std::vector<std::string> films{"", "ask", "succeed", "fail", "cancel", "hold", "none"};
    static const std::vector<std::string> yesNo{"false", "true"};
    static const std::vector<Row> rows{
        {"ads", "", films, "how films end; those that fail or are held never begin, and there may be none"},
        {"payments", "", outcomes, "held ones are paid; the game hears of it when it asks"},
        {"currency", "$", {}, "what stands before the store's prices: CLP$ 12"},
        {"accounts", "", outcomes, "signing in and linking"},
        {"cloud", "", {"", "fail", "hold"}, "documents and functions"},
        {"sharing", "", outcomes, "telling friends"},
        {"offline", "false", yesNo, "no network: everything fails as it would on a phone"},
        {"latency", "0", {}, "seconds until an answer comes"},
        {"folder", "", {}, "the cloud, which several profiles may share; empty: in the profile"},
        {"people", "Anna,Ben", {}, "who can sign in on this device, the first one without being asked"},
        {"country", "us", {}, "cn: the game asks servers in place of the cloud"},
        {"channel", "", {}, "the store in China that the game came from"},
        {"identity", "known", {"known", "asked"}, "in China the server knows who plays, or he is asked for it"},
        {"version", "1.0.0", {}, "as the store knows it; 9.9.9 has the tools of developers"},
        {"package", "com.hollowby.garden", {}, "the game's name in the store"},
        {"pushtoken", "", {}, "the device's address for messages"},
        {"installed", "", {}, "other games on this device, by their names in the store, joined by a comma"},
        {"letter", "", {}, "what support has to say to the player"},
        {"browser", "false", yesNo, "opens secure pages in the browser"},
        {"boot", "", {}, "a step of the start, and what it does: LevelData fail, or throw, or hang"},
    };
    return rows;
}

// A stored value wins even when it is empty. A key that is neither stored nor in the table gives
// an empty text, as a remote.KEY does that nobody has set.
std::string ServiceSettings::Get(const std::string& key) {
    if (const Json* set = ServiceMemory::Get("settings").Find(key)) return set->ToText();
    for (const Row& row : All())
        if (row.key == key) return row.initial;
    return "";
}

void ServiceSettings::Set(const std::string& key, const std::string& value) {
    const auto row = std::ranges::find(All(), key, &Row::key);
    // Quotes and joins the names for the messages: Set("offline", "maybe") throws: offline can be
    // "false", "true".
    const auto list = [](const auto& items, auto name) {
        std::string text;
        for (const auto& item : items) text += (text.empty() ? "" : ", ") + ('"' + name(item) + '"');
        return text;
    };
    if (row == All().end() && !key.starts_with("remote."))
        throw std::invalid_argument("there is no setting \"" + key + "\", only remote.KEY and " +
                                    list(All(), [](const Row& one) { return one.key; }));
    // For a remote.KEY row is the end of the table and must not be read, hence the first test.
    if (row != All().end() && !row->choices.empty() && !Contains(row->choices, value))
        throw std::invalid_argument(key + " can be " + list(row->choices, [](const std::string& one) { return one; }));
    // A copy is changed and handed to Keep. If Keep throws, OnChanged isn't raised, so listeners
    // hear only of what was stored. They also hear of a value that was set again unchanged.
    Json settings = ServiceMemory::Get("settings");
    settings.Set(key, value);
    ServiceMemory::Keep("settings", std::move(settings));
    OnChanged->Raise(key);
}
