#pragma once
#include "books/UI_Book_CharacterContainer.h"
#include "ui/FaceCard.h"
#include "ui/PopupUIBase.h"

class UI_Book_ItemContainer;

// The album: all chains that there are in this area, on pages of their kind, and the neighbours. What the player has
// found and not yet looked at is a gift, and marks its page until he opens it.
class UIPanel_MergePellimarBook : public PopupUIBase {
public:
    static constexpr const char* Template = "UIPanel_HollowbyBook";
    using Chain = DiscoveryChain::Members;
    using Pages = std::vector<std::pair<int, std::vector<Chain>>>; // by their kind
    static Pages PagesHere();
    struct Data {
        Pages pages = PagesHere();
        std::string lookAt; // a thing of one of the chains: it opens there
    } data;
    // At a thing, if this area knows it.
    static Ref<UIPanel_MergePellimarBook> Open(const std::string& prefabName);
    // Something in it wants to be looked at.
    static bool HasNews();
    static bool HasNews(const Pages::value_type& page);

    void InitPanel() override;
    void OnRefresh() override;

    // ---- Nothing uses it yet
    // A description of a thing, from "object_des.json" of the content: texts by their keys.
    static bool TryGetDesString(const std::string& key, std::string& des);

private:
    void AddTabs(const Rect& room);
    void AddChains(const Rect& room);
    void AddPeople(const Rect& room);
    void SwitchTab(int page);
    void GoTo(int row);
    void OpenRest(const MatchObjectDefinition* first);
    void ChooseCharacter();
    void ShowFace(FaceCard& card, int i);
    const std::vector<Chain>& Shown() const { return data.pages[std::size_t(currTabIndex)].second; }
    bool IsPeople() const { return data.pages[std::size_t(currTabIndex)].first == 0; }
    int currTabIndex = -1, currCharacterIndex = -1;
    Ref<TabRow> tabGrid;
    Ref<LongList<UI_Book_ItemContainer>> content0;
    Ref<Panel> content1;
    Ref<UI_Book_CharacterContainer> characterContainer;
    Ref<FaceGrid> grid_CharacterList, grid_CharacterList2; // of those from the islands
    int fromHere = 0;                                      // so many are in the first one
};
