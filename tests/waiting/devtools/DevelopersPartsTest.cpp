/*
 * Tries out three helpers for developers: notes that are written to an XML element and read back,
 * a component that puts a new picture in place of an old one, and a start screen that adds a line
 * for each thing it is told. The notes go from one object to another, which shows what belongs to
 * the note and what to its object.
 */
#include "Frames.h"
#include "waiting/devtools/LockedChestTestGraphicSwap.h"
#include "waiting/devtools/Note.h"
#include "waiting/devtools/QZStartupLoggingUI.h"

namespace {
TEST(DevelopersParts, NotesComeBackFromTheirElement) {
    const GameRun run;
    Note& note = Scene::Instance().Create("gate").Add<Note>();
    // Angle brackets, an ampersand and quotes must be escaped in an attribute, or the text would
    // not come back whole.
    note.text = "opens <late> & \"slowly\"";
    note.tags = {"mend", "art"};
    note.expanded = false;
    note.height = 60.5f;
    note.scrollPos = {0, 12};
    const std::string written = note.GetNode();
    EXPECT_TRUE(written.starts_with(R"(<Note id="1" expanded="False" height="60.5" icon="" lockHeight="False")"))
        << written;
    Note& other = Scene::Instance().Create("fence").Add<Note>();
    other.isPrefab = true;
    other.SetNode(written);
    EXPECT_EQ(other.text, note.text);
    EXPECT_EQ(other.tagsStr(), "mend; art");
    EXPECT_EQ(other.scrollPos.y, 12);
    EXPECT_FALSE(other.expanded);
    EXPECT_EQ(other.title(), "Prefab: fence");
    // The element says id 1, but a note keeps the id of its own object when it reads one.
    EXPECT_EQ(other.instanceID(), 2) << "it is another object's";
    // Reading replaces everything: a height that is no number becomes 0 instead of keeping 60.5,
    // and attributes that are absent are emptied.
    other.SetNode(R"(<Note height="high"/>)");
    EXPECT_EQ(other.height, 0);
    EXPECT_TRUE(other.text.empty());
    // Absent tags give a list with one empty tag, not an empty list.
    EXPECT_EQ(other.tags, std::vector<std::string>{""});
}

TEST(DevelopersParts, ANewPictureTakesTheOldOnesPlace) {
    const GameRun run;
    Object& chest = Scene::Instance().Create("chest");
    Picture& before = chest.Add<Picture>();
    Object& art = chest.AddChild("art");
    Picture& now = art.Add<Picture>();
    now.SetEnabled(false);
    auto& swap = art.Add<LockedChestTestGraphicSwap>();
    Frames(1);
    // The old picture is switched on only after the swap has had a frame, so the swap must still
    // be at work then; it turns itself off once it is done.
    before.SetEnabled(true); // as chests do
    Frames(1);
    EXPECT_FALSE(before.Enabled());
    EXPECT_TRUE(now.Enabled());
    EXPECT_FALSE(swap.Enabled());
    // This child has no picture of its own to show, which is logged as an error that names the
    // chest.
    chest.AddChild("none").Add<LockedChestTestGraphicSwap>();
    Log::SetSilent(true);
    Frames(1);
    Log::SetSilent(false);
    EXPECT_THAT(GameRun::Current().errors.Last().text, testing::EndsWith("chest: chest"));
}

TEST(DevelopersParts, TheStartSaysWhatItDoes) {
    const GameRun run;
    auto& start = Widget::Make<QZStartupLoggingUI>(Scene::Instance().Create("start"), "start", Rect(600, 120));
    start.DisplayUserId("ann");
    start.DisplayAppVersion("1.2");
    start.Log("sheets");
    std::string said;
    for (const Object* line : start.GetObject().Children()) said += line->Get<Label>()->caption.text + " ";
    EXPECT_EQ(said, "ann 1.2 sheets ");
}
} // namespace
