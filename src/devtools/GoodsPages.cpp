/*
 * Sample pages for the widgets that show goods: a shop, a reward track, a list of jobs, and a list
 * inside clipped panels. The data is made up here, and buttons only show a tip through Tell. Each
 * page cuts its rect into head, foot and middle and gives the middle to a LongList. The list is
 * told a count and calls back with a widget and an index to fill it, so what is shown must follow
 * from the index.
 */
#include "devtools/Pages.h"
#include "foundation/Terms.h"
#include "ui/Parts.h"
#include "ui/Toast.h"

namespace {
using Align = TextStyle::Align;
// Six steps done and four tenths of the way to the next. Its whole part also decides where the
// list is opened.
constexpr float Reached = 6.4f;
constexpr int Steps = 30;

void Tell(const std::string& text) {
    Toast::ShowScreenTipFlyTip(text, InfoTextColorID::Red, UILayer::UITutor);
}

// One step: what a pass brings, the way, what everybody gets.
class TrackColumn : public Widget {
public:
    void Awake() override {
        Rect room = Area();
        // 80 are kept free for the way between the cards: a height of 480 gives two cards of 200.
        // Both are cut off first, and the step gets what remains.
        const float card = (size.y - 80) / 2;
        royal = Add<GoodsCard>("royal", room.CutTop(card));
        free = Add<GoodsCard>("free", room.CutBottom(card));
        way = Add<Step>("step", room);
    }
    void Set(int i) {
        const char* const things[] = {"icon_Crystals", "CR_A4", "CH1_A", "E_Energy_3", "PR_A5", "icon_Coins"};
        // The index counts from 0, the steps from 1. Index 0 is step 1, with "5" and the crystals
        // above; below it, three further on in the list, stands the energy.
        const int step = i + 1;
        royal->Set({.name = std::to_string(step * 5),
                    .picture = things[i % 6],
                    .look = Look::CardPass,
                    .corner = "icon_Lock"});
        Goods gift{.name = std::to_string(step), .picture = things[(i + 3) % 6]};
        gift.isDone = step < 6;
        // The one step that can be taken now. The gift is replaced as a whole, so it has neither
        // the number as its name nor the mark of being done, which steps 1 to 5 have.
        if (step == 6) {
            gift = {.picture = "PR_A3", .button = "Take", .look = Look::CardGold, .buttonLook = Look::Leaf};
            free->btn->onClick = [] { Tell("Taken"); };
        }
        free->Set(gift);
        way->Set(step, Reached, step == 1, step == Steps);
    }

private:
    Ref<GoodsCard> royal, free;
    Ref<Step> way;
};

std::string NameOf(const std::string& thing) {
    return Say("piece.name." + thing);
}
// More goods than anybody can have made: a list is as fast however long it is.
std::vector<Goods> BuildGoods(int page) {
    // Not static, so that the clock among them ends five hours after each call and not after the
    // first.
    const Goods some[] = {
        {.picture = "CR_A1", .note = "3 left", .price = {"Coins", 450}},
        {.picture = "PR_A4", .note = "1 left", .tag = "-20%", .tagLook = Look::Coral, .price = {"Coins", 1200}},
        {.picture = "E_Energy_3", .look = Look::CardGold, .price = {"Coins", 0}, .dot = "!"},
        {.picture = "CH3_A", .note = "2 left", .tag = "Best", .look = Look::CardPass, .price = {"Crystals", 60}},
        {.picture = "B5", .price = {"Coins", 900}, .clock = {.end = TimerService::UtcNow() + 5 * 3600.0}},
        {.picture = "A7", .button = "<sprite name=icon_Lock>Lv 18", .look = Look::CardOff, .buttonLook = Look::Off},
        {.picture = "B4", .price = {"MagicWand", 350}, .progress = 0.4f, .count = "2/5"},
    };
    std::vector<Goods> goods;
    // The first page has 5000, the others 7, 14 and 21.
    for (int i = 0; i < (page == 0 ? 5000 : 7 * page); ++i) {
        // Shifted by the page, so that each begins with another sample: page 1 starts with the
        // second. The copy in the list can be changed without touching the sample.
        Goods& one = goods.emplace_back(some[std::size_t(i + page) % std::size(some)]);
        one.name = NameOf(one.picture);
        // The first round keeps the plain names. From the eighth on a number is added, so index 7
        // ends in " 8", and the tip tells which card was pressed.
        if (i >= int(std::size(some))) one.name += " " + std::to_string(i + 1);
    }
    return goods;
}
} // namespace

void BuildShopPage(Panel& container, Rect room) {
    const std::vector<std::string> pages{"<sprite name=icon_Market>Today", "<sprite name=CR_A4>Animals",
                                         "<sprite name=PR_A2>Seeds", "<sprite name=icon_gift>Free"};
    TabRow& tabs = container.Add<TabRow>("tabs", room.CutTop(TabRow::Height), pages);
    tabs.At(3).SetDot("!");
    Rect foot = room.CutBottom(84, 16);

    // Shared by the two functions below, which live on after this one has returned. Choosing a tab
    // changes what the vector holds, not the vector, so the list sees the new goods.
    const auto goods = std::make_shared<std::vector<Goods>>();
    auto& list = container.Add<LongList<GoodsCard>>("_ScrollView", room, Vec2{230, 256}, [=](GoodsCard& card, int i) {
        const Goods& one = (*goods)[std::size_t(i)];
        card.Set(one);
        // The name is copied, since the goods it comes from are replaced when another tab is
        // chosen.
        card.btn->onClick = [name = one.name] { Tell(name); };
    });
    tabs.onSelect = [=, &list](int page) {
        *goods = BuildGoods(page);
        // The goods are exchanged first: the list may ask only for indexes that the new vector
        // has.
        list.SetCount(goods->size());
        list.ResetPosition();
    };

    container.Add<PushButton>("btn_Refresh", foot.CutRight(290, 24), Look::Sky, "<sprite name=icon_Crystals>Refresh",
                              Skin::Value);
    // Half of what the button has left over; the time gets the other half.
    container.Add<Label>("label_Note", foot.CutRight(foot.Width() / 2), "Free refresh after a video",
                         Skin::Dark(Skin::Note, Align::Right, Skin::Quiet));
    container.Add<Label>("label_Time", foot, "<sprite name=icon_Clock>New goods in 3h 12m", Skin::Dark(30, Align::Left))
        .caption.pictureSize = 1.7f;
}

void BuildTrackPage(Panel& container, Rect room) {
    Rect head = room.CutTop(110, 16), foot = room.CutBottom(84, 16);
    container.Add<Thing>("icon", head.CutLeft(110, 24), "icon_Pass");
    container.Add<PushButton>("btn_Pass", head.CutRight(330).AtBottom(84), Look::Grape, "<sprite name=icon_Pass>Royal");
    // At most 700 wide, and on a narrow screen 40 less than what the icon and the button leave.
    Rect progress = head.CutLeft(std::min(700.f, head.Width() - 40));
    container.Add<Label>("label_Desc", progress.CutTop(50), "Collect ribbons on the fair island",
                         Skin::Dark(32, Align::Left));
    // The share and the text are given apart and have to agree: 230 / 500 is 0.46.
    container.Add<ProgressBar>("bar", progress.CutTop(44), Look::Grape).Set(0.46f, "230 / 500");

    auto& list = container.Add<LongList<TrackColumn>>(
        "_ScrollView", room, Vec2{170, 0}, [](TrackColumn& column, int i) { column.Set(i); },
        ScrollView::Along::Horizontal);
    list.SetCount(Steps);
    // int(6.4) - 1 is 5, the index of step 6, which is the one with something to take.
    list.Reveal(int(Reached) - 1);
    container.Add<PushButton>("btn_All", foot.CutRight(290, 24), Look::Leaf, "Take all", Skin::Value);
    container.Add<Label>("label_Note", foot, "Open the royal row: 24 more rewards, also for steps you have done",
                         Skin::Dark(Skin::Body, Align::Left, Skin::Quiet));
}

void BuildJobsPage(Panel& container, Rect room) {
    // Used twice: for the tabs, and for the pictures of the rows.
    constexpr const char* things[] = {"Soft2", "Hard1", "Mana1", "Soft3", "PR_A1", "PR_A2", "PR_A4"};
    std::vector<std::string> pages;
    for (const std::string thing : things) pages.push_back("<sprite name=" + thing + ">" + NameOf(thing));
    TabRow& tabs = container.Add<TabRow>("tabs", room.CutTop(TabRow::Height), pages);

    // Four states of a row: under way, to be paid for, waiting for a time, and done.
    const Goods jobs[] = {
        {.button = "Go", .buttonLook = Look::Sky, .progress = 0.4f, .count = "2/5"},
        {.note = "3 left", .price = {"Coins", 1200}, .dot = "!"},
        {.note = "Until tomorrow", .price = {"Crystals", 60}, .clock = {.end = TimerService::UtcNow() + 30 * 3600.0}},
        {.isDone = true},
    };
    const std::vector<Goods> all(std::begin(jobs), std::end(jobs));
    auto& list =
        container.Add<LongList<ListRow>>("_ScrollView", room, Vec2{0, ListRow::Height}, [=](ListRow& row, int i) {
            // A copy, so the sample stays as it is. Four jobs go round against seven pictures: row
            // 5 has job 1 and picture 5, and a pair comes again only after 28 rows.
            Goods job = all[std::size_t(i) % all.size()];
            job.picture = things[std::size_t(i) % std::size(things)];
            job.name = NameOf(job.picture);
            row.AtRight<Thing>("need_1", 90, "PR_A3", "3/3").isDone = true;
            row.AtRight<Thing>("need_2", 90, "CR_A1", "1/4");
            row.Set(job);
            row.btn->onClick = [name = job.name] { Tell(name); };
        });
    tabs.onSelect = [&list](int page) {
        // The first tab has no rows, which brings up the text for an empty list; the last has 42.
        list.SetCount(std::size_t(page) * 7);
        list.ResetPosition();
    };
    list.empty.text = "Nothing to do. Have a look at the sea.";
    // Chosen last, when the handler and the list are in place. There are seven tabs, so 6 is the
    // last of them.
    tabs.Select(6);
}

// In a panel inside another one, each with a part that is cut off.
void BuildMovingPage(Panel& container, Rect room) {
    // The two panels end at different heights, so that each cut can be seen: in a room of 600 the
    // outer one is 570 high and leaves 30 free above, and the inner one is 550 and leaves 20
    // below.
    Panel& outer = container.Add<Panel>("outer", room.AtBottom(room.Height() - 30));
    outer.clips = true;
    Panel& inner = outer.Add<Panel>("inner", outer.Area().AtTop(outer.size.y - 20));
    inner.clips = true;
    auto& list = inner.Add<LongList<ListRow>>("_ScrollView", inner.Area(), Vec2{0, 130}, [](ListRow& row, int i) {
        // Goes round the five letters: row 3 with n = 4 gives 7 % 5 = 2, so "CR_C4". With n = 5 it
        // is back at the animal of the row itself.
        const auto animal = [i](int n) { return std::string("CR_") + "ABCDE"[(i + n) % 5] + "4"; };
        row.Set({.name = NameOf(animal(0)), .picture = animal(0), .isAlive = true});
        for (int n = 1; n < 6; ++n) row.AtRight<Thing>("animal_" + std::to_string(n), 110).Set(animal(n), true);
    });
    list.SetCount(500);
}
