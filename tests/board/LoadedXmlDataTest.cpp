/*
 * Checks the reading of XML into a tree of elements, and the cipher that such files may be stored
 * under. Texts are parsed from memory first, good and broken ones; then the cipher is held against
 * fixed results and against its own reversal. At the end both meet: an enciphered file is written,
 * read back through the same class, and removed.
 */
#include "board/LoadedXmlData.h"
#include "board/UEncryptionUtil.h"
#include "engine/Files.h"

namespace {
TEST(LoadedXmlData, KeepsElementsInTheirOrder) {
    const LoadedXmlData xml = LoadedXmlData::Create(
        "<?xml version='1.0'?><!-- a map --><map>\n <item size=' +7 ' name='a &amp; b'/>\n <other/>"
        "<item>first<part/>last</item><item>   </item><item><![CDATA[no text]]></item><count>12</count></map>");
    const XmlDataItem& map = *xml.Data().GetFirstElementWithName("map");
    const auto items = map.GetElementsWithName("item");
    ASSERT_EQ(items.size(), 4u);
    EXPECT_EQ(items[0]->AttributeInt32("size"), 7);
    EXPECT_EQ(*items[0]->Attribute("name"), "a & b");
    EXPECT_EQ(items[0]->AttributeInt32("none"), 0);
    // A missing attribute counts as 0, but one that is there and holds no number throws.
    EXPECT_THROW(items[0]->AttributeInt32("name"), std::runtime_error);
    // Text after a child element replaces the text before it, while blanks or a CDATA section
    // leave Text empty.
    EXPECT_EQ(items[1]->Text, "last");
    EXPECT_EQ(items[2]->Text + items[3]->Text, "");
}

TEST(LoadedXmlData, RefusesWhatIsBrokenOrTooDeep) {
    // Well formed, so only its depth of 100000 can be the reason for the refusal.
    std::string deep;
    for (int i = 0; i < 100000; ++i) deep += "<a>";
    for (int i = 0; i < 100000; ++i) deep += "</a>";
    for (const std::string& text : {std::string("<map><layer"), std::string("<a></b>"), std::string(), deep})
        EXPECT_THROW(LoadedXmlData::Create(text), std::runtime_error) << text.substr(0, 20);
}

TEST(UEncryptionUtil, DeciphersWhatItEnciphered) {
    GameRun run;
    const auto hex = [](std::string_view bytes) {
        std::string text;
        // The mask is needed where char is signed: BB is -69 there, shifted it is -5, and -5 & 15
        // is 11, the digit B.
        for (const char byte : bytes) text += "0123456789ABCDEF"[byte >> 4 & 15], text += "0123456789ABCDEF"[byte & 15];
        return text;
    };
    EXPECT_EQ(hex(UEncryptionUtil::Encrypt("Key", "Plaintext")), "BBF316E8D940AF0AD3");
    EXPECT_EQ(hex(UEncryptionUtil::Encrypt("Wiki", "pedia")), "1021BF0420");

    for (const std::string text : {"", "<map/>", "Zoë, 動物園 🐯"}) {
        const std::string secret = UEncryptionUtil::Encrypt(text);
        EXPECT_EQ(UEncryptionUtil::Decrypt(secret), text);
        // The empty text is found in any string, so it is left out here.
        EXPECT_TRUE(text.empty() || secret.find(text) == secret.npos);
    }
    EXPECT_THROW(UEncryptionUtil::Decrypt("<map/>"), std::runtime_error);

    const std::filesystem::path file = testing::TempDir() + "secret" + std::to_string(getpid());
    Files::Write(file, UEncryptionUtil::Encrypt("<map><layer name='Ground'/></map>"));
    EXPECT_EQ(LoadedXmlData(file, true).Content(), "<map><layer name='Ground'/></map>");
    // Braces, because LoadedXmlData(file) as a statement would declare a variable named file.
    EXPECT_THROW(LoadedXmlData{file}, std::runtime_error);
    std::filesystem::remove(file);
}
} // namespace
