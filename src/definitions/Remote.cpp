/*
 * Keeps tuned texts by key and reads them as numbers, switches or documents. The readers by key
 * all get their text from GetText, which asks the SDk only while it has none, so an offered text
 * counts only if it comes before the first one that is found. Documents are parsed once and kept,
 * those that were sent apart from those that ship with the game.
 */
#include "definitions/Remote.h"
#include "bridge/TarvoSdkBase.h"
#include "definitions/Sheet.h"
#include "engine/Random.h"

void RemoteConfig::Offer(const std::string& key, const std::string& text) {
    // An empty text isn't entered, as it would block the key for a later one.
    if (!text.empty()) Instance().texts.try_emplace(key, text);
}

const std::string& RemoteConfig::GetText(const std::string& key) {
    static const std::string none;
    auto& texts = Instance().texts;
    // An empty answer isn't kept, so the next call asks again.
    if (!texts.contains(key)) Offer(key, TarvoSdk::Instance().GetRemoteConfigString(key));
    const auto found = texts.find(key);
    return found == texts.end() ? none : found->second;
}

const Json& RemoteConfig::Document(const std::string& key) {
    const auto read = [&](std::map<std::string, Json>& documents, auto getText) -> const Json& {
        // The entry is made before the text is parsed, so one that can't be read stays null and
        // isn't parsed again at each call. References into a std::map also stay valid when other
        // keys are added.
        const auto [document, isNew] = documents.try_emplace(key);
        if (isNew)
            Guarded("RemoteConfig " + key, [&] {
                if (const std::string text = getText(); !text.empty()) document->second = Json::Parse(text);
            });
        return document->second;
    };
    // A sent document that is null falls through to the shipped one. Nothing is entered in
    // documents while there is no text, so one that arrives later is still read.
    if (const std::string& text = GetText(key); !text.empty())
        if (const Json& sent = read(Instance().documents, [&] { return text; }); !sent.IsNull()) return sent;
    return read(Instance().shipped, [&] { return Sheets::Config(key); });
}

int RemoteConfig::Int(const std::string& key, int absent, int unreadable) {
    const std::string& text = GetText(key);
    if (text.empty()) return absent;
    if (const auto number = Text::ToWhole<int>(text)) return *number;
    Log::Error("RemoteConfig " + key + " is no whole number: " + text);
    return unreadable;
}
float RemoteConfig::Float(const std::string& key, float otherwise) {
    const std::string& text = GetText(key);
    if (text.empty()) return otherwise;
    if (const auto number = Text::ToDecimal<float>(text)) return *number;
    Log::Error("RemoteConfig " + key + " is no number: " + text);
    return otherwise;
}
bool RemoteConfig::Flag(const std::string& key) {
    // Anything but the word counts as off, also "1" or no text.
    return Text::SameLetters(Text::Trim(GetText(key)), "true");
}
int RemoteConfig::Member(const std::string& key, std::string_view member, int absent) {
    const Json& document = Document(key);
    // The value for absent stands in for a document without members, not for a single member that
    // is left out.
    return document.Members().empty() ? absent : document.GetInt(member);
}
float RemoteConfig::Member(const std::string& key, std::string_view member, float absent) {
    const Json& document = Document(key);
    return document.Members().empty() ? absent : document.GetFloat(member);
}
std::vector<std::string> RemoteConfig::Texts(const Json& list) {
    std::vector<std::string> texts;
    for (const Json& item : list.Items()) texts.push_back(item.ToText());
    return texts;
}
std::string RemoteConfig::TextOr(const std::string& key, const char* absent) {
    const std::string& text = GetText(key);
    return text.empty() ? absent : text;
}

std::vector<std::string> RemoteConfig::TryGetGroupRewardList(const std::string& group) {
    return group.starts_with("group_") ? Texts(Document(group)) : std::vector<std::string>();
}
std::string RemoteConfig::TryGetGroupRewardRandom(const std::string& group) {
    const auto rewards = TryGetGroupRewardList(group);
    // Pick is only asked when there is something to pick from.
    return rewards.empty() ? "" : Random::Play().Pick(rewards);
}
