/*
 * Plays the part of an ad network: each ad is a question of the kind Film, put through
 * LocalServices::Ask under the service "ads". An ad with a reward reports the reward and then its
 * closing, a full-screen one only its closing. Whether a film is ready depends on the network and
 * the "ads" setting, and the game hears of it when that changes to yes.
 */
#include "bridge/local/LocalServices.h"
#include "bridge/local/Offers.h"
#include "bridge/local/ServiceSettings.h"
#include "foundation/Terms.h"

namespace {
constexpr int FullScreen = 1, Film = 2;

ServiceQuestion AFilm(std::vector<std::string> choices, std::function<void(int)> answer) {
    return {.kind = ServiceQuestion::Kind::Film,
            .title = Say("service.ad.title"),
            .text = Say("service.ad.text"),
            .picture = "PR_C5",
            .choices = std::move(choices),
            .patience = 3,
            .answer = std::move(answer)};
}
// Leaves out the cases in which Ask shows nothing because it fails or holds the question. It has
// to come before Ask, which may answer at once: messages keep their order, and the beginning must
// precede the end.
void TellItBegins(LocalServices& services, int kind, const std::string& tag) {
    const std::string ends = ServiceSettings::Get("ads");
    if (!ServiceSettings::IsOffline() && ends != "fail" && ends != "hold") services.Say("onAdShow", kind, tag);
}
bool IsFilmReady() {
    // Only "none" means that there is no film. With "fail" one is ready, but showing it fails.
    return !ServiceSettings::IsOffline() && ServiceSettings::Get("ads") != "none";
}
} // namespace

void OfferAds(LocalServices& services) {
    services.Offer("isAdSystemAvailable", [] { return !ServiceSettings::IsOffline(); });
    services.Offer("hasRewardAd", IsFilmReady);
    // One comes sooner or later.
    ServiceSettings::OnChanged->Connect(services, [&services, was = IsFilmReady()](const std::string&) mutable {
        // exchange stores the new state and gives the old one, so only the step from not ready to
        // ready is told. Going from "none" to "succeed" while online sends one message, and an
        // unrelated setting sends none.
        if (!std::exchange(was, IsFilmReady()) && IsFilmReady()) services.Say("onAdLoaded", Film);
    });

    for (const char* operation : {"showRewardAd", "showRewardedInterstitial"})
        services.Offer(operation, [&services](const std::string& tag, int rewardId) {
            const auto end = [&services, tag, rewardId](int choice) {
                // Only choice 0, the film seen to its end, earns the reward. Skipping (1) and
                // Failed (-1) both send 1.
                services.Say("onReceiveReward", choice == 0 ? 0 : 1, rewardId, tag);
                services.Say("adDidClose", tag, Film); // always: the music waits for it
                if (IsFilmReady()) services.Say("onAdLoaded", Film);
            };
            // Without a film the request still gets its two closing messages, but no onAdShow.
            if (!IsFilmReady()) return end(LocalServices::Failed);
            TellItBegins(services, Film, tag);
            services.Ask("ads", AFilm({Say("service.ad.finish"), Say("service.ad.skip")}, end));
        });
    services.Offer("showFullAd", [&services](const std::string& tag) {
        // The choice doesn't matter here: a failure closes the ad just as the button does.
        const auto end = [&services, tag](int) { services.Say("adDidClose", tag, FullScreen); };
        TellItBegins(services, FullScreen, tag);
        services.Ask("ads", AFilm({Say("common.button.ok")}, end));
    });
}
