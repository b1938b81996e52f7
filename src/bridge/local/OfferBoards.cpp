#include "bridge/local/LocalAccounts.h"
#include "bridge/local/LocalDocuments.h"
#include "bridge/local/Offers.h"
#include "bridge/local/ServiceSettings.h"
#include "foundation/Terms.h"

namespace {
struct Board {
    const char *document, *title, *update, *show, *answer;
};
constexpr Board boards[] = {{"achievements", "window.settings.achievement.recipes", "updateGoogleAchievement",
                             "showGoogleAchievements", "onUpdateAchievement"},
                            {"leaderboards", "window.settings.leaderboard.recipes", "updateGoogleLeaderBoard",
                             "showGoogleLeaderBoards", "onUpdateLeaderBoard"}};

// Only more than before counts. False: nobody is signed in, or the cloud can't be reached.
bool Reach(const Board& board, const std::string& id, std::int64_t value) {
    if (ServiceSettings::IsOffline() || LocalAccounts::Current().empty()) return false;
    Json document = LocalDocuments::Read(LocalAccounts::Current(), board.document);
    document.Set(id, std::max(value, document.GetLong(id)));
    LocalDocuments::Set(LocalAccounts::Current(), board.document, document.Write());
    return true;
}
void Show(LocalServices& services, const Board& board) {
    std::string lines;
    if (!LocalAccounts::Current().empty())
        for (const auto& [id, value] : LocalDocuments::Read(LocalAccounts::Current(), board.document).Members())
            lines += id + ": " + value.ToText() + "\n";
    services.Ask("", {.title = Say(board.title),
                      .text = lines.empty() ? "-" : lines,
                      .choices = {Say("common.button.ok")},
                      .answer = [](int) {}});
}
} // namespace

void OfferBoards(LocalServices& services) {
    for (const Board& board : boards) {
        services.Offer(board.update, [&services, board](const std::string& id, std::int64_t value) {
            services.Say(board.answer, id, Reach(board, id, value) ? 0 : 1);
        });
        services.Offer(board.show, [&services, board] { Show(services, board); });
    }
}
