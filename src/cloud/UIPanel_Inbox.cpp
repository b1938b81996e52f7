/*
 * Shows the letters in data as a list beside the open one, and passes what the player does to the
 * calls in data; it changes no letter itself. InitPanel builds the window and the list once, while
 * OnRefresh throws the page on the right away and builds it anew. A click runs Do, which makes the
 * call with the id in current and then refreshes, so the page shows the outcome. The open letter
 * is known by its id, and place remembers where it stood in case it goes.
 */
#include "cloud/UIPanel_Inbox.h"
#include "bridge/TarvoSdkBase.h"
#include "foundation/Terms.h"
#include "motion/BaseAnimTween.h"
#include "purchases/PackCard.h"
#include "ui/GiveReward.h"
#include "ui/Messages.h"

using Align = TextStyle::Align;

namespace {
// What a letter looks like from outside: who wrote it, or its first present.
std::string PictureOf(const Mail_Reward& mail) {
    // The writer comes before the presents, and of several presents the first one counts.
    if (!mail.writer.empty()) return mail.writer;
    return mail.gift.empty() ? "icon_Mail" : UIHelper::GetPrefabNameByString(mail.gift.front().PrefabName);
}
} // namespace

void UIPanel_Inbox::InitPanel() {
    room = AddWindow({1560, 960}, Look::Sky, Say("screen.mail.title"));
    // CutLeft takes the list's strip off room itself; what remains there is the area that
    // OnRefresh gives to the page.
    Rect list = room.CutLeft(room.Width() * 0.38f, Skin::Padding);
    // The rows read data.letters without asking whether there are any: OnRefresh sets the count to
    // 0 as long as there are none.
    grid_Email = Container().Add<LongList<ListRow>>("grid_Email", list, Vec2{0, 112}, [this](ListRow& row, int i) {
        const Mail_Reward& mail = data.letters->at(std::size_t(i));
        const bool isOpen = mail.id == current, isFull = mail.IsReceive();
        row.Set({.name = mail.title,
                 .picture = PictureOf(mail),
                 .note = mail.date,
                 .look = isOpen ? Look::CardGold : Look::Card,
                 .dot = isOpen || isFull || mail.is_read ? "" : "!",
                 .corner = isFull ? "icon_gift" : ""});
        row.GetObject().SetAlpha(isOpen || isFull || !mail.is_read ? 1 : 0.6f);
        // The id is copied, because the letter may have moved or gone by the time of the click.
        row.onClick = [this, id = mail.id] { Open(id); };
    });
}
void UIPanel_Inbox::Open(const std::string& id) {
    // This has to come before Do, which makes its call with current.
    current = id;
    Do(data.read);
}
void UIPanel_Inbox::Do(const Data::Call& call) {
    call(current);
    Refresh();
}
void UIPanel_Inbox::OnRefresh() {
    static const std::vector<Mail_Reward> none;
    const std::vector<Mail_Reward>& letters = data.letters ? *data.letters : none;
    const auto open = std::ranges::find(letters, current, &Mail_Reward::id);
    // The open letter is gone, or none was open yet: the one that now stands in its place is
    // opened. If the last of three is removed, place is 2 and two remain, so min(2, 1) opens the
    // new last one. Open refreshes by itself, and this run ends here.
    if (open == letters.end() && !letters.empty()) return Open(letters[std::min(place, letters.size() - 1)].id);
    // With no letters at all this gives 0, so the first one is opened when some arrive.
    place = std::size_t(open - letters.begin());
    if (page) Scene::Instance().Destroy(page->GetObject());
    page = Container().Add<Panel>("page", room);
    page->Add<Box>("paper", page->Area(), Skin::Style(Look::Bubble));
    grid_Email->SetCount(letters.size());
    // An empty list and no list differ: the first says that there is no mail, the second that it
    // is still on its way.
    if (open != letters.end())
        ShowLetter(*open);
    else if (data.letters)
        ShowPicture("icon_Mail", "screen.mail.empty");
    else
        ShowPicture("icon_Hourglass", "screen.mail.loading");
}
void UIPanel_Inbox::ShowPicture(const char* picture, const char* term) {
    const Rect middle = page->Area().Moved(0, 40);
    page->Add<Sprite>("picture", middle.Middle(240, 240), picture)
        .GetObject()
        .Add<Component_GameObjBaseAnimTween>(IdleMotion{.bob = {0, 10}, .sway = 6, .swaySeconds = 0.8f});
    page->Add<Label>("label", middle.Moved(0, -190).Middle(middle.Width() - 100, 90), Say(term),
                     Skin::Dark(Skin::Speech, Align::Centre, Skin::Quiet));
}

void UIPanel_Inbox::ShowLetter(const Mail_Reward& mail) {
    // The order of the cuts makes the layout, as each takes its strip off what is left. In the
    // head the button and the picture come first, then the date, and the title gets the rest;
    // below it presents and link are cut from the bottom and the text fills what remains.
    Rect paper = page->Area().Inside(40, 34);
    Rect head = paper.CutTop(96, 32);
    page->Add<PushButton>("btn_Delete", head.CutRight(84, Skin::Cards).Middle(84, 84), Look::Coral,
                          "<sprite name=icon_Bin>", 40)
        .onClick = [this, isFull = mail.IsReceive()] {
        // A letter that still has a present inside isn't removed; the player gets a popup instead.
        if (!isFull) return Do(data.remove);
        UIPanel_EasyPopup::Open({.title = Say("Dialogs/Friend_Gift_Left_Popup_Desc"),
                                 .content = Say("Dialogs/Friend_Gift_Left_Popup_Title")});
    };
    if (!mail.writer.empty()) page->Add<Sprite>("writer", head.CutLeft(124, Skin::Cards).Middle(140, 140), mail.writer);
    page->Add<Label>("label_Date", head.CutBottom(30), mail.date, Skin::Dark(Skin::Note, Align::Left, Skin::Quiet));
    page->Add<Label>("label_EmailTitle", head, mail.title, Skin::Dark(46, Align::Left));

    if (!mail.gift.empty()) ShowGifts(paper.CutBottom(210, Skin::Cards), mail);
    if (!mail.link.empty())
        page->Add<PushButton>("btn_link", paper.CutBottom(92, Skin::Cards).AtLeft(360), Look::Sky,
                              Say("screen.mail.link"))
            .onClick = [link = mail.link] { TarvoSdk::Instance().OpenUrl(link); };
    ScrollView& view = page->Add<ScrollView>("scrollView_EmailContent", paper);
    // The label starts with the size of the paper and then takes the height that its text needs,
    // so that a long letter can be scrolled. The view is reset after that, when the size is final.
    Label& text = view.Add<Label>("label_EmailBody", paper.Size(), mail.content, Skin::Dark(34, Align::Left));
    text.caption.leastShare = 1;
    text.Put({paper.Width(), text.Extent().y});
    view.ResetPosition();
}
void UIPanel_Inbox::ShowGifts(Rect room, const Mail_Reward& mail) {
    // This room is a copy that hides the member of the same name, so cutting it leaves the
    // window's own area whole.
    const Rect take = room.CutRight(300, Skin::Cards);
    if (mail.received)
        page->Add<Sprite>("btn_Claimed", take.Middle(110, 110), "icon_Tick");
    else
        page->Add<PushButton>("btn_Claim", take.Middle(300, 112), mail.isAsked ? Look::Off : Look::Leaf,
                              Say("screen.mail.claim"), 36)
            .onClick = [this] { Do(data.take); };
    // All are to be seen at once, if they aren't too many.
    constexpr float widest = 140, narrowest = 90;
    // One gap goes beside each card and one more at the end. With a room of 820 and gaps of 20,
    // five cards get 800 / 5 - 20 = 140 each; ten would get 60, are held at 90 and have to be
    // scrolled. ShowLetter comes here only with presents, so the division is never by 0.
    const float shared = (room.Width() - Skin::Cards) / float(mail.gift.size()) - Skin::Cards;
    // The letter is copied into the callback, which must not depend on a place in data.letters
    // that may change.
    auto& gifts = page->Add<LongList<GoodsCard>>(
        "grid_Reward", room, Vec2{std::clamp(shared, narrowest, widest), 0},
        [mail](GoodsCard& card, int i) {
            const RewardItem& gift = mail.gift[std::size_t(i)];
            card.Set({.name = gift.PrefabName == "icon_gift" ? "" : NumberOf(gift),
                      .picture = UIGlobal::GetGiftRewardShowPrefabName(gift),
                      .look = mail.received ? Look::CardOff : Look::Card});
        },
        ScrollView::Along::Horizontal);
    gifts.SetCount(mail.gift.size());
}
