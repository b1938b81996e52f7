/*
 * Keeps achievements and leaderboards as one document each for the signed-in account, and shows
 * them as text in a dialog. Both work alike, so a table holds what differs: the document, the
 * names of operations and messages, and the function that turns the document into words. Updates
 * go through Reach, which reads, raises and writes the document, and then report 0 or 1 to the
 * game; Show only reads.
 */
#include "bridge/local/LocalAccounts.h"
#include "bridge/local/LocalDocuments.h"
#include "bridge/local/Offers.h"
#include "bridge/local/ServiceSettings.h"
#include "engine/ContentFiles.h"
#include "engine/Text.h"
#include "foundation/NumberText.h"
#include "foundation/Terms.h"

namespace {
// Of levels and merges the highest: the others lie on the way.
std::string Achieved(const Json& done) {
    const Json all = ContentFiles::Read("home/config/achievement.json");
    // The keywords come out in the order of the catalogue, not in that of reaching them. That is
    // why back() below is the highest only as long as the rows of a group stand in rising order.
    // The value kept under an ID plays no part, only its presence.
    const auto reached = [&](const char* group) {
        std::vector<std::string> keywords;
        for (const Json& row : all[group].Items())
            if (done.Find(row.GetString("ID"))) keywords.push_back(row.GetString("Keyword"));
        return keywords;
    };
    std::string text;
    // A group in which nothing is reached adds no line, and back() is not called on an empty list.
    if (const auto levels = reached("level"); !levels.empty())
        text += Say("common.message.level", levels.back()) + "\n";
    if (const auto merges = reached("merge"); !merges.empty())
        text += Say("quest.supermatch.message", 5) + ": " + merges.back() + "\n";
    // Here each one reached is named. The spaces inside a name become no-break spaces, so a line
    // can break only at the plain ones between two entries.
    for (const char* group : {"building", "npc"})
        for (const std::string& name : reached(group)) // which is never broken
            text += "<sprite name=" + name + ">" + Text::Replace(Say("piece.name." + name), " ", "\u00a0") + "  ";
    return text;
}
std::string Scored(const Json& scores) {
    std::string text;
    // Shows an icon and the number for each entry; the id itself does not appear.
    for (const auto& [id, score] : scores.Members())
        text += "<sprite name=icon_Experience>" + NumberText::Whole(scores.GetLong(id)) + " ";
    return text;
}

// One kind of board: its document, the term for its title, the operations that update and show it,
// the message that answers an update, and the function that words the document.
struct Board {
    const char *document, *title, *update, *show, *answer;
    std::string (*words)(const Json& document);
};
constexpr Board boards[] = {{"achievements", "window.settings.achievement.recipes", "updateGoogleAchievement",
                             "showGoogleAchievements", "onUpdateAchievement", Achieved},
                            {"leaderboards", "window.settings.leaderboard.recipes", "updateGoogleLeaderBoard",
                             "showGoogleLeaderBoards", "onUpdateLeaderBoard", Scored}};

// Only more than before counts. False: nobody is signed in, or the cloud can't be reached.
bool Reach(const Board& board, const std::string& id, std::int64_t value) {
    if (ServiceSettings::IsOffline() || LocalAccounts::Current().empty()) return false;
    Json document = LocalDocuments::Read(LocalAccounts::Current(), board.document);
    // A lower value leaves the entry as it is: with 500 kept, a report of 300 still writes 500 and
    // counts as a success.
    document.Set(id, std::max(value, document.GetLong(id)));
    LocalDocuments::Set(LocalAccounts::Current(), board.document, document.Write());
    return true;
}
void Show(LocalServices& services, const Board& board) {
    std::string lines;
    // With nobody signed in there is nothing to read, and the dialog shows "-", the same as for an
    // empty board.
    if (!LocalAccounts::Current().empty())
        lines = board.words(LocalDocuments::Read(LocalAccounts::Current(), board.document));
    // Without the name of a service the question needs no network, so the boards can be seen
    // offline too.
    services.Ask("", {.title = Say(board.title),
                      .text = lines.empty() ? "-" : std::string(Text::Trim(lines)),
                      .choices = {Say("common.button.ok")},
                      .answer = [](int) {}});
}
} // namespace

void OfferBoards(LocalServices& services) {
    for (const Board& board : boards) {
        services.Offer(board.update, [&services, board](const std::string& id, std::int64_t value) {
            // 0 says that the document was written, 1 that nobody is signed in or the game is
            // offline.
            services.Say(board.answer, id, Reach(board, id, value) ? 0 : 1);
        });
        services.Offer(board.show, [&services, board] { Show(services, board); });
    }
}
