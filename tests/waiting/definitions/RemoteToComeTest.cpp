/*
 * Reads each remote setting twice, first with no answer from the server and then with one, so that
 * both the built-in values and the parsing of answers are covered.
 */
#include "waiting/definitions/RemoteToCome.h"
#include "QuietRun.h"

namespace {
TEST(RemoteToCome, CountsWithAnAnswerAndWithout) {
    for (const bool isAnswered : {false, true}) {
        // A new run for each pass keeps the two apart; the unanswered pass goes first.
        const QuietRun run;
        if (isAnswered)
            for (const auto& [key, text] : std::initializer_list<std::pair<const char*, const char*>>{
                     {"market_gems", "12"},
                     {"market_discount", "5"},
                     {"market_show", R"({"show": ["PR_A1"]})"},
                     {"off_annoymous", "True"},
                     {"check_version", R"({"android": "2.0"})"},
                     {"conversion_levels", "[3, 3, 5]"},
                     {"display_retention_offer", "2"},
                     {"retention_offer", R"({"3": "gems,5;PR_A1,2", "8": "gems,1"})"}})
                RemoteConfig::Offer(key, text);
        using namespace RemoteToCome;
        EXPECT_EQ(MarketGems(), isAnswered ? 12 : 30);
        // The offered 5 is not used as it stands: it comes out as 0.1, and no answer gives 0.5.
        EXPECT_EQ(MarketDiscount(), isAnswered ? 0.1f : 0.5f);
        EXPECT_EQ(MarketShowElements().size(), isAnswered ? 1u : 0u);
        EXPECT_FALSE(OffAnnoymous());
        EXPECT_EQ(GetRequireUpdateVersion(), isAnswered ? "2.0" : "1.2.9");
        EXPECT_EQ(IsDotCompleteLevel(11), !isAnswered);
        // The list holds the levels themselves. Were its numbers added up, 3 + 3 + 5 would make 11
        // a hit, but 11 counts only without an answer.
        EXPECT_EQ(IsDotCompleteLevel(5), isAnswered);
        EXPECT_EQ(TryGet_IsDisplayRetentionOffer(), isAnswered);
        const auto days = TryGet_DisplayRetentionReward();
        ASSERT_EQ(days.has_value(), isAnswered);
        // Days are counted from one in the text and from zero here, so key "3" is found at index
        // 2.
        if (days) EXPECT_THAT((*days)[2], testing::ElementsAre(RewardItem("gems", 5), RewardItem("PR_A1", 2)));
    }
}
} // namespace
