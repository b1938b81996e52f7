/*
 * Fetches the saved game of the player named in the DebugSwitches and puts it in place of the
 * current one. GetUserDataFromFirestore builds the address and sends the request; its answer goes
 * to Take, which checks it, restores it and starts the game again. Nothing is restored until all
 * checks of the shape have passed.
 */
#include "devtools/RestoreAccount.h"
#include "cloud/PlayerDocuments.h"
#include "engine/Web.h"
#include "foundation/DebugSwitches.h"
#include "foundation/Game.h"
#include "foundation/SceneAttachment.h"

void RestoreAccount::GetUserDataFromFirestore() {
    const DebugSwitches& from = DebugSwitches::Instance();
    const std::string id = from.testUserPlayerUid;
    // Without an id there is no request and no message.
    if (id.empty()) return;
    const bool isSecure =
        from.Test_GetUSer_HTTP1.starts_with("https://") || from.Test_GetUSer_HTTP1.starts_with("local:");
    if (!isSecure) return Log::Error("A saved game is fetched from secure addresses only.");
    // The id is escaped because it stands in the middle of the address, between the two parts from
    // the switches.
    const std::string address = from.Test_GetUSer_HTTP1 + Web::Escape(id) + from.Test_GetUSer_HTTP2;
    Web::Send(SceneAttachment::Instance(), {.url = address}, [id](const WebAnswer& answer) {
        if (!answer.Good()) return Log::Error("No saved game came: " + std::to_string(answer.status));
        if (!Take(answer.body, id)) Log::Error("What came is no saved game of " + id + ".");
    });
}

bool RestoreAccount::Take(const std::string& answer, const std::string& id) {
    Json garden;
    try {
        const Json all = Json::Parse(answer);
        if (!all.IsObject() || all.Members().size() != 1 || !all.Find(id)) return false;
        // The garden may be an object or a text that holds one: {"u7": {...}} and {"u7": "{...}"}
        // both work. Broken JSON at either level throws and ends as false.
        garden = all[id].IsText() ? Json::Parse(all[id].ToText()) : all[id];
    } catch (const std::exception&) {
        return false;
    }
    if (!garden.IsObject() || !PlayerDocuments::IsWhole(garden)) return false;
    Log::Information("user: " + id + ", " + std::to_string(answer.size()) + " bytes");
    const Json none = Json::Object();
    if (!PlayerDocuments::Restore(garden, none, none, {})) return false;
    // Only after Restore has succeeded, so that the game starts from the new data.
    Game::StartAgain();
    return true;
}
