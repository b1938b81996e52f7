/*
 * Builds the album window: a row of tabs above two contents in the same room, of which SwitchTab
 * shows one, a long list of chain rows or the neighbours' faces with the chosen one beside them.
 * SwitchTab also picks the row or neighbour to look at and ends in OnRefresh, which fills the
 * shown content from the current discovery states. Opened gifts come back through callbacks into
 * OnRefresh, so the marks on tabs and faces follow. Shown() and IsPeople() index the pages with
 * currTabIndex, so they need a page to be chosen first. data.lookAt steers one switch and is then
 * cleared.
 */
#include "books/UIPanel_MergePellimarBook.h"
#include "books/UI_Book_Item.h"
#include "definitions/BranchDefinition.h"
#include "definitions/IslandNeighbour.h"
#include "definitions/MatchObjectDefinition.h"
#include "engine/ContentFiles.h"
#include "engine/Sequence.h"
#include "foundation/Errors.h"
#include "foundation/Game.h"
#include "foundation/Terms.h"
#include "objects/NPCObject.h"
#include "ui/GuideGate.h"
#include "ui/PointerArrows.h"
#include "ui/UIManager.h"

using enum DiscoveryItemStateID;
using Chain = UIPanel_MergePellimarBook::Chain;

namespace {
constexpr int People = 0, Animals = 7; // kinds of pages; the animals are the last ones
constexpr const char* Icons[] = {"AtlasRoleICON",  "AtlasHomeICON",   "AtlasSeedICON", "AtlasHandICON", "AtlasBoxICON",
                                 "AtlasMoneyICON", "AtlasRibbonICON", "AnimalIcon2",   "AnimalIcon3",   "AnimalIcon4"};

// Types 0 to 9 have an icon of their own. A higher type borrows the picture of the last thing in
// its first chain, so such a page needs at least one chain, and that chain must not be empty.
std::string IconOf(int type, const std::vector<Chain>& chains) {
    return type < int(std::size(Icons)) ? Icons[type] : chains.front().back()->PrefabName;
}
std::string TitleOf(int type) {
    return Say(type < int(std::size(Icons)) ? "screen.book.page." + std::to_string(type) : "screen.book.title");
}
// In short: those of the animals say how rare they are.
std::string TabOf(int type) {
    constexpr const char* rarities[] = {"Script/Rarity_Common", "Script/Rarity_Rare", "Script/Rarity_Legendary"};
    // Type 8 gives 1 and so the rare one; type 3 gives -4 and falls back to the title of its page.
    const int rarity = type - Animals;
    return rarity >= 0 && rarity < int(std::size(rarities)) ? Say(rarities[rarity]) : TitleOf(type);
}
bool HasGift(const Chain& chain) {
    return std::ranges::any_of(chain, [](auto* thing) { return thing->DiscoveryState == JustDiscoveredAndUnlockable; });
}
// Something of it wants to be looked at: a gift, or what a neighbour could wear.
bool IsNew(const Chain& chain) {
    return HasGift(chain) || NpcSkinManager::IsHavePip(chain.back()->PrefabName);
}
// Looks at the whole chain, so the album can also be opened at a thing from the middle of it.
bool Holds(const Chain& chain, const std::string& name) {
    return std::ranges::any_of(chain, [&](auto* thing) { return thing->PrefabName == name; });
}
bool IsFromIsland(const Chain& chain) {
    return IslandNeighbour::HasChain(chain.back()->EnglishChainName());
}
// The few neighbours fill their page: as large as all of them can be seen at once. Those of the islands stand on lines
// of their own, behind a line.
struct Faces {
    static constexpr Vec2 Rim{52, 36}; // of the list around them
    static constexpr float Divider = 26;
    Vec2 size{176, 214}; // at least
    int across = 1;
    // Tries the numbers of columns from two upwards and keeps the one with the largest faces. A
    // single neighbour leaves the loop without a turn and keeps the least size.
    Faces(Vec2 room, int fromHere, int fromIslands) {
        constexpr float highest = 1.3f; // for its width
        const float lists = fromIslands > 0 ? 2 : 1;
        // Cards in a line have one gap fewer than there are cards. Adding one gap to the room
        // beforehand lets each card be counted together with a gap, here and in the loop below.
        // The height first loses the rim of each list and the divider, if there are two lists.
        const Vec2 place{room.x - Rim.x + Skin::Cards, room.y - lists * (Rim.y - Skin::Cards) - (lists - 1) * Divider};
        // This stays when no number of columns gives more than the least size: as many faces as
        // fit side by side, and at least one.
        across = std::max(1, int(place.x / (size.x + Skin::Cards)));
        for (int columns = 2; columns <= std::max(fromHere, fromIslands); ++columns) {
            const int lines = LinesOf(fromHere, columns) + LinesOf(fromIslands, columns);
            const float width = place.x / float(columns) - Skin::Cards;
            // A face 200 wide may be up to 260 high, but no higher than its lines allow.
            const Vec2 face{width, std::min(width * highest, place.y / float(lines) - Skin::Cards)};
            // The shorter side decides, so a face can't win by being very wide and flat. On a tie
            // the fewer columns stay.
            if (std::min(face.x, face.y) > std::min(size.x, size.y)) size = face, across = columns;
        }
    }
    // Rounds up: 7 faces in 3 columns need (7 + 2) / 3 = 3 lines.
    static int LinesOf(int count, int across) { return (count + across - 1) / across; }
    // Must agree with the sum in the constructor: rim, lines and the gaps between them, without
    // one after the last line.
    float HeightOf(int count) const {
        return Rim.y + float(LinesOf(count, across)) * (size.y + Skin::Cards) - Skin::Cards;
    }
};
} // namespace

// Sorts its own copy of the branches. The partitions are stable, so within each half the order
// stays as it was. AddPeople and ShowFace rely on the islanders standing last: the count of the
// others is the index at which the second list begins.
UIPanel_MergePellimarBook::Pages UIPanel_MergePellimarBook::PagesHere() {
    Pages pages = BranchDefinition::GetAllBranchs();
    if (Game::InAnZooArea()) std::ranges::stable_partition(pages, [](auto& page) { return page.first >= Animals; });
    for (auto& [type, chains] : pages) // those from the islands come after the others
        if (type == People) std::ranges::stable_partition(chains, std::not_fn(IsFromIsland));
    return pages;
}
bool UIPanel_MergePellimarBook::TryGetDesString(const std::string& key, std::string& des) {
    static PerRun<std::map<std::string, std::string>> object_des;
    if (object_des->empty()) {
        try {
            for (const auto& [name, text] : ContentFiles::Read("object_des.json").Members())
                (*object_des)[name] = text.ToText();
        } catch (const std::exception& error) {
            DebugSetting::LogError(error, "GetDesJson error in UIPanel_MergePellimarBook");
        }
    }
    const auto found = object_des->find(key);
    des = found == object_des->end() ? "" : found->second;
    return found != object_des->end();
}
bool UIPanel_MergePellimarBook::HasNews(const Pages::value_type& page) {
    return std::ranges::any_of(page.second, IsNew);
}
bool UIPanel_MergePellimarBook::HasNews() {
    // Asks the branches themselves and not the pages of a window, so it can be answered while no
    // album is open.
    return std::ranges::any_of(BranchDefinition::GetAllBranchs(), [](const auto& page) { return HasNews(page); });
}
Ref<UIPanel_MergePellimarBook> UIPanel_MergePellimarBook::Open(const std::string& prefabName) {
    // An empty name opens nothing and gives back an empty Ref. A name that no chain holds still
    // opens the album; AddTabs then just doesn't find a page for it.
    if (prefabName.empty()) return {};
    return UIManager::OpenUIPanel(UIPanelDataBase::With<UIPanel_MergePellimarBook>({.lookAt = prefabName}, Template),
                                  UILayer::Normal, ShowUIType::AddFirst, false)
        .As<UIPanel_MergePellimarBook>();
}

void UIPanel_MergePellimarBook::InitPanel() {
    std::string title = Say("screen.book.title"); // with room for that of each page
    // The window is made for the longest title, because SwitchTab later replaces nothing but the
    // text of the ribbon.
    for (const auto& [type, chains] : data.pages)
        if (std::string name = TitleOf(type); name.size() > title.size()) title = std::move(name);
    Rect room = AddWindow({1780, 960}, Look::Sky, title);
    if (const auto button = WidgetRoot::Find("btn_Book")) UI_ArrowAlways::Hide(*button->widget);
    // Without pages neither tabs nor contents exist. currTabIndex is then still -1, and OnRefresh
    // leaves before it touches them.
    if (data.pages.empty()) return;
    AddTabs(room.CutTop(TabRow::Height));
    AddChains(room);
    AddPeople(room);
}
void UIPanel_MergePellimarBook::AddTabs(const Rect& room) {
    // The page shown before is kept as the one to begin with, while currTabIndex goes back to -1.
    // Otherwise SwitchTab would take that page for one already shown and leave the new contents
    // unfilled.
    int first = std::max(0, std::exchange(currTabIndex, -1));
    std::vector<std::string> tabs;
    for (const auto& [type, chains] : data.pages) {
        // The search goes on after a hit, so the last page that holds the thing wins.
        if (std::ranges::any_of(chains, [this](const Chain& chain) { return Holds(chain, data.lookAt); }))
            first = int(tabs.size());
        tabs.push_back("<sprite name=" + IconOf(type, chains) + ">\n" + TabOf(type));
    }
    tabGrid = Container().Add<TabRow>("tabGrid", room, std::move(tabs), first);
    tabGrid->onSelect = [this](int page) { SwitchTab(page); };
}
void UIPanel_MergePellimarBook::AddChains(const Rect& room) {
    content0 = Container().Add<LongList<UI_Book_ItemContainer>>("content0", room, Vec2{0, 200},
                                                                [this](UI_Book_ItemContainer& row, int i) {
                                                                    // The chain is looked up when a row is filled, so
                                                                    // the same list serves whichever page is current.
                                                                    const Chain& chain = Shown()[std::size_t(i)];
                                                                    // The first thing of the chain is remembered instead
                                                                    // of the index, as OpenRest has to find the row
                                                                    // again after a delay, when another page may be
                                                                    // shown.
                                                                    row.Set(chain, [this, first = chain.front()] {
                                                                        OnRefresh();
                                                                        OpenRest(first);
                                                                    });
                                                                });
    content0->onDrag = [this](Vec2) { Tweens::Instance().KillOf(*content0); }; // the player leads
}
// Side by side; whoever is chosen stands beside them, with what he has to say.
void UIPanel_MergePellimarBook::AddPeople(const Rect& room) {
    content1 = Container().Add<Panel>("content1", room);
    Rect page = content1->Area();
    content1->Add<Box>("inset", page, Skin::Style(Look::Inset));
    page = page.Inside(8, 6);
    // The chosen one takes 45% of the width, up to 620: of 1200 he gets 540, of 1700 he gets 620.
    characterContainer = content1->Add<UI_Book_CharacterContainer>(
        "characterContainer", page.CutRight(std::min(620.f, page.Width() * 0.45f), Skin::Pair).Inside(10, 12));
    characterContainer->onChanged = [this] { OnRefresh(); };
    const auto people = std::ranges::find(data.pages, People, &Pages::value_type::first);
    const int all = people == data.pages.end() ? 0 : int(people->second.size());
    fromHere = all == 0 ? 0 : int(std::ranges::count_if(people->second, std::not_fn(IsFromIsland)));
    const Faces faces(page.Size(), fromHere, all - fromHere);
    // Emptied first, since OnRefresh takes a filled Ref as the sign that there are islanders.
    grid_CharacterList2 = {};
    if (all > fromHere) {
        // Cut from the bottom before the first list is made, and never more than half of the page,
        // so that the first list keeps room. With five neighbours from here, card 0 of this list
        // is number 5 of the page.
        grid_CharacterList2 = content1->Add<FaceGrid>(
            "grid_CharacterList2", page.CutBottom(std::min(faces.HeightOf(all - fromHere), page.Height() / 2)),
            faces.size, [this](FaceCard& card, int i) { ShowFace(card, fromHere + i); });
        content1->Add<Box>("divider", page.CutBottom(Faces::Divider).Inside(26, 10), Skin::Style(Look::CardOff));
    }
    grid_CharacterList = content1->Add<FaceGrid>("grid_CharacterList", page, faces.size,
                                                 [this](FaceCard& card, int i) { ShowFace(card, i); });
}
void UIPanel_MergePellimarBook::ShowFace(FaceCard& card, int i) {
    const Chain& chain = Shown()[std::size_t(i)];
    const MatchObjectDefinition& npc = *chain.back();
    const bool isHome = npc.DiscoveryState == Discovered, isChosen = i == currCharacterIndex, isNew = IsNew(chain);
    card.Show({.picture = NPCObject::SkinOf(npc.PrefabName + "_Icon"),
               .isChosen = isChosen,
               .isUnknown = !isHome,
               .isNew = isNew,
               .badge = IsFromIsland(chain) ? "Sea_Boat" : ""});
    // The others are drawn at about 0.87 and the chosen one at 1, so that he stands out without
    // outgrowing his place.
    constexpr float larger = 1.15f; // than all others
    card.GetObject().SetScale(isChosen ? 1 : 1 / larger);
    card.GetOrAdd<Label>("characterQuestionIcon", card.Area().AtRight(44).AtTop(44).Moved(-44, -4), "?",
                         Skin::Light(Skin::Speech, Look::Off))
        .Show(!npc.IsDiscovered() && !isNew);
    card.onClick = [this, i] {
        // The first tap chooses, a second one on the same face greets him. Unlock works on the
        // neighbour whom the last OnRefresh handed over, which is this one when the index hasn't
        // changed.
        if (std::exchange(currCharacterIndex, i) == i) characterContainer->Unlock();
        OnRefresh();
    };
}

void UIPanel_MergePellimarBook::SwitchTab(int page) {
    // A tap on the page that is already shown counts only while it has news: it then leads to the
    // next gift.
    if (page == currTabIndex && !HasNews(data.pages[std::size_t(page)])) return;
    // Has to come before IsPeople() and Shown(), which read it.
    currTabIndex = page;
    Container().GetObject().Find("label_Title")->Get<Ribbon>()->caption.text =
        TitleOf(data.pages[std::size_t(page)].first);
    content0->Show(!IsPeople());
    content1->Show(IsPeople());
    if (IsPeople())
        ChooseCharacter();
    else {
        // Rows differ in height with the number of lines in their chain, so the list has to know
        // the lengths before it can go to a row.
        std::vector<float> lengths;
        for (const Chain& chain : Shown()) lengths.push_back(UI_Book_ItemContainer::HeightOf(chain));
        content0->SetLengths(std::move(lengths));
        content0->ResetPosition();
        const auto wanted = std::ranges::find_if(Shown(), [this](const Chain& chain) {
            return data.lookAt.empty() ? HasGift(chain) : Holds(chain, data.lookAt);
        });
        if (wanted != Shown().end()) GoTo(int(wanted - Shown().begin()));
    }
    // Cleared only now, because ChooseCharacter reads it too. Later switches go by gifts again.
    data.lookAt.clear();
    OnRefresh();
}
// One tap opens all gifts of a chain, one after the other, as long as it is seen.
void UIPanel_MergePellimarBook::OpenRest(const MatchObjectDefinition* first) {
    constexpr float apart = 0.18f;
    // Each opened gift calls back into here. With three gifts the tap opens the first, the others
    // follow after 0.18 and 0.36 seconds, and one more round finds nothing and ends it. If the row
    // is gone or hidden by then, the rest stay closed.
    Tweens::After(GetObject(), apart, [this, first] {
        std::vector<Ref<UI_Book_ItemContainer>> rows;
        content0->GetObject().AllInChildren(rows);
        for (const Ref<UI_Book_ItemContainer>& row : rows)
            if (row->GetObject().ActiveInScene() && row->First() == first) return row->OpenNext();
    });
}
// From the top, so that the player sees where he is.
void UIPanel_MergePellimarBook::GoTo(int row) {
    content0->Reveal(row);
    content0->GlideFromStart({.seconds = 0.7f});
}
// Whom a lesson speaks of, or who is asked for; else the first with a gift, and at first one who is on his way.
void UIPanel_MergePellimarBook::ChooseCharacter() {
    // Changes the index only on a hit, so the tests below can be tried in turn and a miss keeps
    // the earlier choice.
    const auto choose = [this](auto test) {
        const auto found = std::ranges::find_if(Shown(), test);
        if (found != Shown().end()) currCharacterIndex = int(found - Shown().begin());
        return found != Shown().end();
    };
    const auto isOnHisWay = [](const Chain& chain) {
        return chain.back()->DiscoveryState != Discovered &&
               DiscoveryChain::IsDiscoveredBreed(chain.back()->EnglishChainName());
    };
    // The name is taken out as it is read, so a later visit to this page isn't bound to the lesson
    // again.
    const std::string taught = std::exchange(*GuideGate::LockNpcName, "");
    if (choose([&](const Chain& chain) { return chain.back()->PrefabName == taught; }))
        return characterContainer->ShowCoats();
    if (choose([this](const Chain& chain) { return Holds(chain, data.lookAt); })) return;
    if (choose([](const Chain& chain) { return chain.back()->DiscoveryState != Discovered && HasGift(chain); })) return;
    // A choice from an earlier visit is kept. Zero is the last resort, so that OnRefresh has a
    // valid index whenever the page has a neighbour.
    if (currCharacterIndex < 0 && !choose(isOnHisWay)) currCharacterIndex = 0;
}

void UIPanel_MergePellimarBook::OnRefresh() {
    if (currTabIndex < 0) return;
    // All tabs are marked anew, not just the current one, and also when the people are shown.
    for (std::size_t i = 0; i < data.pages.size(); ++i) tabGrid->At(int(i)).SetDot(HasNews(data.pages[i]) ? "!" : "");
    if (!IsPeople()) return content0->Refresh();
    grid_CharacterList->SetCount(std::size_t(fromHere));
    grid_CharacterList->Refresh();
    if (grid_CharacterList2) {
        grid_CharacterList2->SetCount(Shown().size() - std::size_t(fromHere));
        grid_CharacterList2->Refresh();
    }
    // Builds the side page anew from the states as they are now, which is why his callbacks need
    // only ask for a refresh.
    characterContainer->Set(Shown()[std::size_t(currCharacterIndex)]);
}
