#include "purchases/UIPanel_ChooseChest.h"
#include "board/DrawnObject.h"
#include "definitions/MatchObjectDefinition.h"
#include "foundation/Terms.h"
#include "purchases/Billing.h"
#include "purchases/MapChestManager.h"
#include "purchases/StorePrices.h"
#include "ui/UIManager.h"

namespace {
std::string Say(const char* term) {
    return ScriptLocalization::Get(std::string("window.energyplot.") + term);
}
// "shop.hourglass.tip,300"
std::string TipOf(const ChestInfo& info) {
    const auto parts = Text::Split(info.text, ',');
    if (!info.text_Value.empty() || info.text.empty()) return "";
    return ScriptLocalization::Get(std::string(parts[0]), std::string(parts.size() > 1 ? parts[1] : ""));
}
} // namespace

// ---- What it holds

std::optional<Rect> UIPanel_CountDownChest::AddChest() {
    const ChestInfo* info = data.chest ? MapChestManager::Instance().ClickMapChest(*data.chest) : nullptr;
    if (!info) return {};
    return AddOffer({.title = data.chest->OriginalDefinition()->Name(),
                     .text = TipOf(*info),
                     .hero = data.chest->GetPrefabName(),
                     .value = info->text_Value.empty() ? "" : info->text_Value + "x",
                     .valueWords = ScriptLocalization::Get("window.specialoffer.value"),
                     .time = {.end = MapChestManager::EndOf(*info)}});
}
void UIPanel_CountDownChest::Buy(const std::vector<RewardItem>& gifts) {
    const ChestInfo* info = data.chest ? MapChestManager::Instance().ClickMapChest(*data.chest) : nullptr;
    if (info) Billing::TryMakePurchase(MapChestManager::PackOf(*data.chest, *info, gifts));
}
void UIPanel_CountDownChest::InitPanel() {
    const auto room = AddChest();
    if (!room) return;
    const ChestInfo& info = *MapChestManager::Instance().ClickMapChest(*data.chest);
    AddItems(*room, {info.regularRewardItems.begin(), info.regularRewardItems.end()});
    StorePrices::Show(AddButton<PushButton>("btn_Pay", Look::Leaf, ""), MapChestManager::PackOf(*data.chest, info))
        .onClick = [this] { Buy(); };
}

// ---- With gifts

void UIPanel_ChooseChest::InitPanel() {
    const auto room = AddChest();
    if (!room) return;
    const ChestInfo& info = *MapChestManager::Instance().ClickMapChest(*data.chest);
    const auto choose = [this] {
        const ChestInfo* now = data.chest ? MapChestManager::Instance().ClickMapChest(*data.chest) : nullptr;
        if (now)
            UIManager::OpenUIPanel<UIPanel_Choose>(
                {{now->chooseRewardItems.begin(), now->chooseRewardItems.end()}, chosen}, UILayer::Popup,
                ShowUIType::AddFirst, false);
    };
    places.clear();
    const int fixed = int(info.regularRewardItems.size());
    const std::vector<Rect> cells = ItemPlaces(LeaveFoot(*room), std::size_t(fixed + MapChestManager::Gifts));
    for (int i = 0; i < int(cells.size()); ++i) {
        auto& card = Container().Add<PackCard>("item_" + std::to_string(i), cells[std::size_t(i)]);
        if (i < fixed)
            card.Set({.rewards = {info.regularRewardItems[std::size_t(i)]}});
        else {
            card.onClick = choose;
            places.push_back(card);
        }
    }
    btn_Choose = AddButton<PushButton>("btn_Choose", Look::Sun, Say("BtnTips2"));
    btn_ReChoose = AddButton<PushButton>("btn_ReChoose", Look::Sky, Say("BtnTips3"));
    btn_Pay = AddButton<PushButton>("btn_Pay", Look::Leaf, "");
    btn_Choose->onClick = choose;
    btn_ReChoose->onClick = [this, choose] {
        chosen.clear();
        OnRefresh();
        choose();
    };
    StorePrices::Show(*btn_Pay, MapChestManager::PackOf(*data.chest, info)).onClick = [this] {
        const ChestInfo* now = data.chest ? MapChestManager::Instance().ClickMapChest(*data.chest) : nullptr;
        if (!now) return;
        std::vector<RewardItem> gifts;
        for (const int gift : chosen) gifts.push_back(now->chooseRewardItems.at(std::size_t(gift)));
        Buy(gifts);
    };
}
void UIPanel_ChooseChest::OnRefresh() {
    const ChestInfo* info = data.chest ? MapChestManager::Instance().ClickMapChest(*data.chest) : nullptr;
    if (!info || places.empty()) return;
    for (std::size_t i = 0; i < places.size(); ++i)
        places[i]->Set(i < chosen.size() ? Pack{.rewards = {info->chooseRewardItems.at(std::size_t(chosen[i]))}}
                                         : Pack{.picture = "icon_gift", .state = Pack::State::Ready});
    const bool isReady = chosen.size() == places.size();
    btn_Choose->Show(!isReady);
    btn_ReChoose->Show(isReady);
    btn_Pay->Show(isReady && Game::CanMakePurchase());
    LayButtons();
}

// ---- The list

void UIPanel_Choose::InitPanel() {
    cards.clear();
    Rect room = AddWindow({1000, 720}, Look::Sky, Say("BtnTips2"));
    const Rect foot = room.CutBottom(96, 16);
    const int columns = (int(data.gifts.size()) + 1) / 2;
    for (const Rect& row : room.Rows(2, Skin::Cards))
        for (const Rect& cell : row.Columns(std::max(1, columns), Skin::Cards)) {
            const int gift = int(cards.size());
            if (gift == int(data.gifts.size())) break;
            cards.push_back(Container().Add<GoodsCard>("gift_" + std::to_string(gift), cell));
            cards.back()->onClick = [this, gift] { Tap(gift); };
        }
    Container().Add<PushButton>("btn_Clear", foot.AtLeft(foot.Width() / 2 - 10), Look::Sky, Say("BtnTips1")).onClick =
        [this] {
            data.chosen.clear();
            OnRefresh();
        };
    Container()
        .Add<PushButton>("btn_OK", foot.AtRight(foot.Width() / 2 - 10), Look::Leaf,
                         ScriptLocalization::Get("window.confirmation.title"))
        .onClick = [this] { Ok(); };
}
void UIPanel_Choose::OnRefresh() {
    for (std::size_t i = 0; i < cards.size(); ++i) {
        const bool isChosen = std::ranges::count(data.chosen, int(i)) > 0;
        cards[i]->Set({.name = "x" + std::to_string(data.gifts[i].Num),
                       .picture = data.gifts[i].PrefabName,
                       .look = isChosen ? Look::CardGold : Look::Card,
                       .corner = isChosen ? "icon_Tick" : ""});
    }
}
void UIPanel_Choose::Tap(int gift) {
    if (std::erase(data.chosen, gift) == 0 && int(data.chosen.size()) < MapChestManager::Gifts)
        data.chosen.push_back(gift);
    OnRefresh();
}
void UIPanel_Choose::Ok() {
    if (const auto chest = UIManager::TryGetUI<UIPanel_ChooseChest>(); chest && !data.chosen.empty()) {
        chest->chosen = data.chosen;
        chest->OnRefresh();
    }
    CloseBtnClickedEvent();
}
