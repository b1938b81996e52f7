/*
 * Takes chat messages as text from the SDK's three signals and hands them to the module that
 * follows their room. Hear finds the room by path, ChatMsg::Read checks the message, and Take puts
 * it into the talk that the module's TalkOf names, then raises the event. The list of rooms is
 * shared by all modules, and a path has one listener at a time.
 */
#include "liveops/social/ChatModule.h"
#include "bridge/TarvoSdkListener.h"
#include "definitions/Remote.h"
#include "foundation/StringForms.h"

namespace {
struct Room {
    std::string path;
    Ref<ChatModuleBase> module;
};
PerRun<std::vector<Room>> rooms; // each with who listens, the first one first
} // namespace

std::optional<ChatMsg> ChatMsg::Read(const Json& message) {
    constexpr std::string_view kinds[] = {"text", "join", "leave", "helps", "share"};
    ChatMsg read{.speakerUID = message.GetString("uid"),
                 .speakerName = message.GetString("name"),
                 .speakerAvatar = message.GetString("avatar"),
                 .messageID = message.GetString("_id"),
                 .ListenerUID = message.GetString("listener_id"),
                 .msgType = message.GetString("type"),
                 .sendDate = DateTimeOffsetStringJsonConverter::Read(message["timestamp"])};
    const bool isGood = !read.messageID.empty() && read.sendDate != DateTime() && Contains(kinds, read.msgType);
    return isGood ? std::optional(std::move(read)) : std::nullopt;
}

Json ChatMsg::ToJson() const {
    Json message = Json::Object{{"uid", speakerUID}, {"name", speakerName}};
    const auto add = [&](const char* member, const std::string& text) {
        if (!text.empty()) message.Set(member, text);
    };
    add("avatar", speakerAvatar);
    add("_id", messageID);
    add("listener_id", ListenerUID);
    message.Set("type", msgType);
    message.Set("timestamp", DateTimeOffsetStringJsonConverter::Write(sendDate));
    return message;
}

void ChatModuleBase::StartListenChat(const std::string& chatID, const std::string& url) {
    talks.clear();
    const std::string path = "chats/" + chatID;
    // Besides this module's former room, those of dead modules go, and so does another module on
    // the same path: the newest listener takes it over.
    std::erase_if(*rooms, [&](const Room& room) { return !room.module || room.module == this || room.path == path; });
    if (chatID.empty() || url.empty()) return;
    // Entered before the SDK is told, so that messages coming at once find their room.
    rooms->push_back({path, this});
    TarvoSdk::Instance().ClubListenChat(chatID, url);
}
void ChatModuleBase::Hear(const std::string& text, bool isRemoved) {
    const Json json = Json::Parse(text);
    const std::string path = json.GetString("path");
    // One that doesn't say where it was said is for the first room.
    const auto room = std::ranges::find_if(*rooms, [&](const Room& one) { return path.empty() || one.path == path; });
    if (room == rooms->end() || !room->module) return;
    // A removal has to pass Read as well, so it needs an id, a date and a known kind like any
    // other message.
    if (const auto message = ChatMsg::Read(json)) room->module->Take(*message, isRemoved);
}
void ChatModuleBase::Take(const ChatMsg& message, bool isRemoved) {
    const std::optional<std::string> with = TalkOf(message);
    // A removal for an unknown talk stops here, as talks[*with] would create an empty one.
    if (!with || (isRemoved && !talks.contains(*with))) return;
    ChatMsgData& talk = talks[*with];
    // A changed message is taken out by its id and sorted in anew. Equal dates are ordered by id,
    // so the order doesn't depend on arrival.
    const bool wasThere =
        std::erase_if(talk, [&](const ChatMsg& one) { return one.messageID == message.messageID; }) > 0;
    if (isRemoved && !wasThere) return;
    const auto when = [](const ChatMsg& one) { return std::tie(one.sendDate, one.messageID); };
    if (!isRemoved) talk.insert(std::ranges::upper_bound(talk, when(message), {}, when), message);
    MessageCallBackEvent.Raise(message);
}
void ChatModuleBase::Install() {
    const auto add = [](const std::string& text) { Hear(text, false); };
    TarvoSdkListener::OnChatMessage->Connect(add);
    TarvoSdkListener::OnChatMessageChanged->Connect(add);
    TarvoSdkListener::OnChatMessageRemoved->Connect([](const std::string& text) { Hear(text, true); });
}

std::optional<std::string> ChatModule_Private::TalkOf(const ChatMsg& message) const {
    const std::string self = TarvoSdk::Instance().GetFirebaseUserId();
    // The talk is filed under the other one: for player A, both A to B and B to A belong to B.
    const std::string& with = message.speakerUID == self ? message.ListenerUID : message.speakerUID;
    const bool isHis = message.speakerUID == self || message.ListenerUID == self;
    return self.empty() || !isHis || with.empty() ? std::nullopt : std::optional(with);
}

// In the store of the leagues their rooms lie together.
void ChatSystem::StartListenChat(const std::string& chatID) {
    // In the league store "garden" becomes "league/garden", while an id with a slash stays as it
    // is. InitSystem has to come before, as without an address nothing is listened to. The base
    // method isn't virtual, so a call through ChatModuleBase goes without the prefix.
    const bool isLeague = address == RemoteConfig::TextOr("league_chat_url", "") && chatID.find('/') == chatID.npos;
    ChatModuleBase::StartListenChat(isLeague && !chatID.empty() ? "league/" + chatID : chatID, address);
}
