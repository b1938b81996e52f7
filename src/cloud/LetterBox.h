#pragma once
#include "cloud/UIPanel_Inbox.h"
#include "engine/Json.h"
#include "engine/Promise.h"
#include "engine/Routine.h"
#include "engine/Run.h"
#include "foundation/DateTime.h"
#include "foundation/SceneAttachment.h"
#include <set>

// Letters to the player. They lie in the cloud: those to him alone, and his copies of those to everybody. What he does
// with one is written there first. Two devices may want the same present: the first one gets it.
class LetterBox : public Singleton<LetterBox> {
public:
    static void Install();
    // Asks what has come. Only where he plays, as a present may be among it that he has taken already.
    static void Load();
    static UIPanel_Inbox::Data Now();
    // One came at that time: he looks for it, once.
    static void ProgressSnapMessage(DateTime letter);

    // ---- Nothing uses it yet
    // The game itself writes to the player, in the form of the server's letters: {"id": 7, "record_time":
    // "1735084800000", "title": "It snows"}. One whose id lies in the box already changes nothing.
    static void AutoAddUserEmails(const Json& mail) { SceneAttachment::AttachRoutine(SendSelf(mail)); }

private:
    struct Letter {
        std::string box; // its document
        Json mail;
        std::string Id() const { return mail["id"].ToText(); }
        DateTime Created() const;
        DateTime Arrived() const; // not before the garden began
        bool HasGifts() const;
        bool IsGone() const; // it is too old, or deleted
        Mail_Reward Shown() const;
    };
    static Routine Fetch();
    void Sort(const Json& own, const Json& copies, const Json& toAll);
    void Fill(const std::string& box, const Json& document);
    static Routine Take(std::string id);
    static Routine SendSelf(Json mail);
    static Promise<> Change(const std::string& id, const char* member, Json value);
    void Give(const Letter& letter);
    Letter* Find(const std::string& id);

    std::optional<std::vector<Letter>> letters;
    std::set<std::string> thrownAway; // in this run: the cloud may not have heard of it when it was asked
    bool isLoading = false, isTaking = false;
    double next = 0; // when he asks by himself
};
