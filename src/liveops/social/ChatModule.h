#pragma once
#include "engine/Json.h"
#include "engine/Pch.h"
#include "foundation/DateTime.h"

// Rooms of the cloud in which players talk. A module follows one room at a time, from what was said before on; it only
// listens. Nothing of it is saved.
//     ChatModule_Public room;
//     room.MessageCallBackEvent.Connect(*this, [&](const ChatMsg&) { Show(room.ChatMsgs()); });
//     room.StartListenChat("garden", address);

struct ChatMsg {
    std::string speakerUID, speakerName, speakerAvatar, messageID;
    std::string ListenerUID; // of a private one
    std::string msgType;     // "text", "join", "leave", "helps", "share"
    DateTime sendDate;
    // None: it is of another kind, has no id, or was never sent.
    static std::optional<ChatMsg> Read(const Json& message);

    // ---- Nothing uses it yet
    Json ToJson() const;
};
using ChatMsgData = std::vector<ChatMsg>; // the oldest first

class ChatModuleBase : public Living {
public:
    // It was added, changed or taken away: the list has it, or hasn't any more.
    Signal<const ChatMsg&> MessageCallBackEvent;
    // In place of the room before, whose messages are forgotten. Without an id or an address it listens to none.
    void StartListenChat(const std::string& chatID, const std::string& url);
    static void Install();

protected:
    // Whose talk a message belongs to; none: it isn't for this player.
    virtual std::optional<std::string> TalkOf(const ChatMsg& message) const = 0;
    std::map<std::string, ChatMsgData> talks;

private:
    static void Hear(const std::string& text, bool isRemoved);
    void Take(const ChatMsg& message, bool isRemoved);
};

// All that is said in a room.
class ChatModule_Public : public ChatModuleBase {
public:
    const ChatMsgData& ChatMsgs() { return talks[""]; }

protected:
    std::optional<std::string> TalkOf(const ChatMsg&) const override { return ""; }
};

// What the player writes with others, by their accounts. He has to have one himself.
class ChatModule_Private : public ChatModuleBase {
public:
    // ---- Nothing uses it yet
    const std::map<std::string, ChatMsgData>& ChatMsgDic() const { return talks; }

protected:
    std::optional<std::string> TalkOf(const ChatMsg& message) const override;
};

// The room of a league.
class ChatSystem : public ChatModule_Public {
public:
    void InitSystem(std::string url) { address = std::move(url); }
    void StartListenChat(const std::string& chatID);

private:
    std::string address;
};
