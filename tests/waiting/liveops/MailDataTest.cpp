/*
 * Reads a mail whose fields come in mixed forms and checks the one form in which it is written.
 */
#include "waiting/liveops/MailData.h"

namespace {
TEST(MailData, IsReadInAllItsFormsAndWrittenInOne) {
    const MailData mail = MailData::Read(Json::Parse(
        R"({"id": "12", "record_time": 12.5, "is_read": "TRUE", "title": "Hello", "para1": 7,
            "gift": "[{\"name\": \"gems\", \"num\": \"3\", \"target\": \"event\"}, {\"name\": \"coins\"}, )"
        R"({\"name\": \"coins\", \"num\": 0}, {\"name\": \"PR_A1\", \"num\": 1}]"})"));
    // Coins without a number and with zero are dropped, a record time of 12.5 becomes 0, and the
    // target "event" becomes "Level".
    constexpr const char* written =
        R"({"type":"default","id":12,"record_time":0,"expired_time":0,"is_read":true,"is_delete":false,)"
        R"("subtype":"","title":"Hello","content":"","link":"","received":false,)"
        R"("gift":[{"name":"gems","num":3,"target":"Level"},{"name":"PR_A1","num":1}],"para1":"7","para2":""})";
    EXPECT_EQ(mail.ToJson().Write(), written);
    // Reading the written form changes nothing more.
    EXPECT_EQ(MailData::Read(Json::Parse(written)).ToJson().Write(), written);
}
} // namespace
