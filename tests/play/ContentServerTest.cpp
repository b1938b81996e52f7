/*
 * Runs a small server of chest sheets and restarts the game against it, to check which sheet each
 * start uses and what it asks for. ContentServer holds what the server will reply and notes the
 * requests; a restart makes the game fetch, and ScoreOfServer then reads the result from the chest
 * table. A test changes the server first, clears the noted requests, and restarts, because the
 * tables change only at a start.
 */
#include "definitions/ChestDefinition.h"
#include "definitions/ConfigService.h"
#include "engine/Files.h"
#include "engine/LoopbackServer.h"
#include "engine/RunSettings.h"
#include "persistence/Prefs.h"
#include "persistence/ProfileFolder.h"
#include "play/driver/GamePlay.h"
#include "QuietRun.h"

namespace {
// One server of sheets, and a game that knows its address.
struct ContentServer {
    const ProfileFolder folder;
    std::mutex guard;
    std::string document, tag, asked;
    bool saysItIsPacked = false;
    std::atomic<double> delay = 0; // of the document
    // Declared after the members its handler uses, so it is destroyed before them.
    std::optional<LoopbackServer> server;

    ContentServer() {
        // A copy, because Ships overwrites net_config.json in it.
        std::filesystem::copy(RunSettings::FindContent(), folder.path, std::filesystem::copy_options::recursive);
        server.emplace([this](const LoopbackServer::Request& request) {
            const std::lock_guard lock(guard);
            asked += request.method + " ";
            LoopbackServer::Reply reply{.headers = {{"ETag", tag}}, .body = document};
            // Only the document is late; a HEAD is answered at once.
            if (request.method == "GET") reply.delay = delay;
            if (saysItIsPacked) reply.headers.emplace_back("Content-Encoding", "gzip");
            return reply;
        });
        // Needs the running server, whose address goes into the file.
        Ships(5);
    }
    void Ships(std::int64_t version) {
        // Once the server is gone, the address remembered from the last call is written again.
        const Json config = Json::Object{{"version", version}, {"remoteUrl", server ? server->Url() : address}};
        address = config.GetString("remoteUrl");
        Files::Write(folder.path / "net_config.json", config.Write());
    }
    void Serves(std::string text) {
        document = LoopbackServer::Gzip(text);
        // A new tag each time, even for the same text, so the game can tell by a HEAD that
        // something changed.
        tag = "\"" + std::to_string(++changes) + "\"";
    }
    void Serves(std::int64_t version, int score) {
        Serves(Json(Json::Object{{"version", version},
                                 {"chests", Json::List{Json::Object{{"Uid", "X"}, {"Index", 1}, {"Score", score}}}}})
                   .Write());
    }

private:
    std::string address;
    int changes = 0;
};

// 0: all chests are those that the build ships.
int ScoreOfServer() {
    const ChestDefinition* chest = ChestDefinition::GetDefinition("X", 1);
    // The server's sheet has the single chest X, so it must be there exactly when the table has
    // one row. This catches a mixture with the build's chests.
    EXPECT_EQ(Table<ChestDefinition>::All().size() == 1, chest != nullptr);
    return chest ? chest->Score : 0;
}

TEST(ContentServer, BringsNewerSheetsAndNeverKeepsTheGameFromStarting) {
    const Silence silence;
    ContentServer content;
    GamePlay play;
    play.content = content.folder.path;
    using Server = ContentServer;
    // Overwrites the kept sheet of the version in use at the moment of the call.
    const auto damage = [](const char* text) {
        SaveUtils::SetString("net_config_" + std::to_string(ConfigService::Version()), text);
    };
    content.Serves(7, 70);
    play.Boot();
    EXPECT_EQ(content.asked, "") << "the first start waits for nobody";
    EXPECT_EQ(ScoreOfServer(), 0);

    // The steps build on each other, so their order matters. With a usable sheet kept, a HEAD
    // compares tags and a GET follows if they differ; with none, the GET comes at once. A refused
    // document leaves the last good score, and its tag doesn't count as known: "not packed" keeps
    // the tag of the step before and is still fetched.
    const struct {
        const char* what;
        std::function<void(Server&)> happens;
        const char* asked;
        int score;
    } starts[] = {
        {"the newer sheet comes", [](Server&) {}, "GET ", 70},
        {"it is known", [](Server&) {}, "HEAD ", 70},
        {"there is another", [](Server& s) { s.Serves(8, 80); }, "HEAD GET ", 80},
        {"back to an older one", [](Server& s) { s.Serves(6, 60); }, "HEAD GET ", 60},
        {"no document", [](Server& s) { s.Serves("{\"version\": 9, \"chests\""); }, "HEAD GET ", 60},
        {"not packed", [](Server& s) { s.document = "{\"version\": 9}"; }, "HEAD GET ", 60},
        {"packed on the way", [](Server& s) { s.Serves(7, 71), s.saysItIsPacked = true; }, "HEAD GET ", 71},
        {"what is kept is damaged", [&](Server&) { damage("{\"vers"); }, "GET ", 71},
        {"no row can be used", [](Server& s) { s.Serves(R"({"version": 8, "Chests": [{}, 3]})"); }, "HEAD GET ", 0},
        {"a good one again", [](Server& s) { s.Serves(9, 90); }, "HEAD GET ", 90},
        {"back to what the build has", [](Server& s) { s.Serves(5, 50); }, "HEAD GET ", 0},
        {"which is known", [](Server&) {}, "HEAD ", 0},
        {"a good one again", [](Server& s) { s.Serves(10, 100); }, "HEAD GET ", 100},
        {"the server is gone", [](Server& s) { s.server.reset(); }, "", 100},
        {"and what is kept is damaged", [&](Server&) { damage(""); }, "", 0},
    };
    for (const auto& start : starts) {
        SCOPED_TRACE(start.what);
        start.happens(content);
        // Cleared just before the restart, so the requests are those of this start alone.
        content.asked.clear();
        play.Restart();
        EXPECT_EQ(content.asked, start.asked);
        EXPECT_EQ(ScoreOfServer(), start.score);
    }
}

TEST(ContentServer, IsNotWaitedForForLong) {
    ContentServer content;
    GamePlay play;
    play.content = content.folder.path;
    content.Serves(7, 70);
    play.Boot();
    play.Restart();
    content.Serves(8, 80);
    content.delay = 5.5;
    play.Restart();
    // The start went on with the kept version 7 while 8 was still on its way.
    EXPECT_EQ(ScoreOfServer(), 70);
    while (SaveUtils::GetLong("net_config_lastversion") != 8) play.Frames(1);
    EXPECT_EQ(ScoreOfServer(), 70) << "all tables are of one version";
    content.delay = 0;
    // Version 8 was stored meanwhile, and this start is the first to use it.
    play.Restart();
    EXPECT_EQ(ScoreOfServer(), 80);
}

TEST(ContentServer, GivesWayToABuildWithNewerSheets) {
    ContentServer content;
    GamePlay play;
    play.content = content.folder.path;
    // Too large for a signed 32-bit number, so the version has to stay whole in 64 bits on its way
    // through the file, the sheet and the store.
    content.Serves(3'000'000'007, 70);
    play.Boot();
    play.Restart();
    EXPECT_EQ(ScoreOfServer(), 70);
    // One higher than the server's sheet, so the build's own chests win and the score is 0.
    content.Ships(3'000'000'008);
    content.asked.clear();
    play.Restart();
    EXPECT_EQ(ScoreOfServer(), 0);
    EXPECT_EQ(content.asked, "");
    // What was kept of the server's sheet must be gone too, except the mark of the first start.
    for (const auto& [key, value] : LocalStore::Instance().All())
        EXPECT_FALSE(key.starts_with("net_config") && key != "net_config_firstenter") << key;
}
} // namespace
