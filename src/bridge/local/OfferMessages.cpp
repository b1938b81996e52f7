/*
 * Looks on OnSecond for messages to all players and shows those whose ids this device has not yet
 * kept.
 */
#include "bridge/local/LocalDocuments.h"
#include "bridge/local/Offers.h"
#include "bridge/local/ServiceMemory.h"
#include "bridge/local/ServiceSettings.h"

// A list that anybody may write: each device gets each message once, as soon as it stands there.
void OfferMessages(LocalServices& services) {
    services.OnSecond.Connect([&services] {
        if (ServiceSettings::IsOffline() || !ServiceSettings::Get("cloud").empty()) return;
        Json list;
        if (!LocalServices::Succeeds("read the messages to all players",
                                     [&] { list = LocalDocuments::Read("", "global_notify", "messages"); }))
            return;
        // An empty list leaves the kept ids alone, so messages that return after it are not shown
        // again.
        if (list.Items().empty()) return;
        const Json before = ServiceMemory::Get("messages");
        Json sent;
        for (const Json& message : list.Items()) {
            // Without an id the message's whole content serves as one, so a changed wording counts
            // as new.
            const Json id = message.GetString("id", message.Write());
            if (!Contains(before.Items(), id))
                services.Say("onInAppMessageDisplayed", message.IsText() ? message.ToText() : message.Write());
            // Only ids that still stand in the list are kept, so the memory doesn't grow with old
            // messages.
            sent.Add(id);
        }
        if (sent != before) ServiceMemory::Keep("messages", sent);
    });
}
