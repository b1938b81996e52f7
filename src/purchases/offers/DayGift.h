#pragma once
#include "definitions/EconTypes.h"
#include "definitions/Rewards.h"
#include "foundation/Terms.h"
#include "persistence/CommitTogether.h"
#include "purchases/Billing.h"
#include "purchases/Offer.h"
#include "purchases/PacksPanel.h"
#include "ui/Toast.h"

// Paid once, unpacked on three days: the first part at once, each other one a whole day after the one before. What was
// paid stays until all of it is unpacked, as it was sold: its goods go with the purchase and are saved with it. It says
// what it holds now:
//     Goods OnOffer() const;
//     OfferLook Look() const;
//     PremiumCurrencyPackDefinition Product() const;
template <class T, template <class> class Base> class DayGift : public Base<T> {
public:
    static constexpr int Days = 3;
    using Goods = std::array<std::vector<RewardItem>, Days>;

    bool IsBought() const { return this->bought > 0; }
    bool HasMore() const { return IsBought() && std::ranges::count(Left(), true) > 0; }
    int Ready() const {
        int ready = 0;
        const std::array<bool, Days> left = Left();
        for (int day = 0; day < Days; ++day) ready += left[std::size_t(day)] && HasCome(day);
        return ready;
    }
    std::optional<DateTime> Ends() const {
        if (!IsBought()) return Base<T>::Ends();
        for (int day = 1; day < Days; ++day)
            if (!HasCome(day)) return TimerService::UtcNow() + Until(day);
        return {};
    }
    Goods GoodsOfDays() const { return IsBought() && !items[0].empty() ? items : My().OnOffer(); }
    // Each day's goods in a line, as sheets write them.
    std::string Asked() const {
        std::string text;
        for (const std::vector<RewardItem>& day : My().OnOffer()) {
            for (const RewardItem& item : day) text += DefinitionUtils::ToRewardString(item) + ";";
            text += "\n";
        }
        return text;
    }
    bool IsOfThisTurn(const PaidPack&) const { return true; }
    // Who has paid twice gets the second one after the first: until then the order waits. So it does as long as nobody
    // knows what is in it.
    bool Deliver(PaidPack& pack) {
        if (HasMore()) return false;
        Goods goods;
        const auto lines = Text::Split(pack.turn, '\n');
        for (std::size_t day = 0; day < std::min(goods.size(), lines.size()); ++day)
            goods[day] = DefinitionUtils::SplitRewards(lines[day]);
        if (goods[0].empty()) goods = My().OnOffer();
        if (goods[0].empty()) return false;
        items = std::move(goods);
        buyTime = TimerService::UtcNow();
        received = {};
        pack.isHandedOut = true;
        // The panel comes anew, without price and end, and with something to unpack.
        if (const Ref<PopupUIBase> panel = UIManager::GetUIByPrefabName(this->PanelName()))
            UIManager::CloseUIPanel(*panel, true, [] { DayGift::Open(); });
        return true;
    }

    PacksPanel::Data Now() const {
        PacksPanel::Data data{.offer = My().Look()};
        if (IsBought())
            data.offer.time = {};
        else
            data.all = My().Product();
        const Goods goods = My().GoodsOfDays();
        for (int day = 0; day < Days; ++day) {
            if (goods[std::size_t(day)].empty()) continue;
            Pack& pack = data.packs.emplace_back(Pack{.name = Say("Obj/DuzarUdir/tips10", std::to_string(day + 1)),
                                                      .rewards = goods[std::size_t(day)],
                                                      .taken = Say("window.market.item.claimed")});
            if (IsBought() && received[std::size_t(day)]) // what he had in an earlier turn is past
                pack.state = Pack::State::Taken;
            else if (HasCome(day) || (!IsBought() && day == 0))
                pack.state = Pack::State::Ready;
            if (!IsBought() || received[std::size_t(day)]) continue;
            if (HasCome(day)) {
                pack.button = Say("common.button.claim");
                pack.takeFrom = [day](const Rewards::From& from) { T::Instance().Receive(day, from); };
            } else {
                pack.button = MainScreen::TimeLeft(Until(day));
                pack.buttonLook = Look::Off;
                pack.take = [day] {
                    Toast::ShowTip(Say("Obj/DuzarUdir/tips11", std::to_string(day + 1)), InfoTextColorID::Red);
                };
            }
        }
        return data;
    }

protected:
    template <class Archive> void SaveGoods(Archive& archive) {
        for (std::vector<RewardItem>& day : items) {
            std::uint8_t count = std::uint8_t(std::min<std::size_t>(day.size(), UINT8_MAX));
            archive(count);
            day.resize(count);
            for (RewardItem& item : day) archive(item.PrefabName, item.Num);
        }
    }
    DateTime buyTime; // of the last time
    Goods items;      // of the one that he bought
    std::array<bool, Days> received{};

private:
    const T& My() const { return static_cast<const T&>(*this); }
    double Until(int day) const { return std::max(0., day * 86400. - TimerService::PassedSince(buyTime)); }
    bool HasCome(int day) const { return IsBought() && Until(day) <= 0; }
    // Days for which something still lies there.
    std::array<bool, Days> Left() const {
        const Goods goods = My().GoodsOfDays();
        std::array<bool, Days> left{};
        for (std::size_t day = 0; day < left.size(); ++day) left[day] = !received[day] && !goods[day].empty();
        return left;
    }
    void Receive(int day, const Rewards::From& from) {
        if (!HasCome(day) || !Left()[std::size_t(day)]) return;
        const std::vector<RewardItem> goods = My().GoodsOfDays()[std::size_t(day)];
        CommitTogether([&] {
            received[std::size_t(day)] = true;
            Rewards::Grant(goods, EnumEconEarnType::REWARDED, from);
            return true;
        });
        this->Refresh();
    }
};

// Its days come nearer while it is looked at. Until it is paid, a touch on any of them buys it; then
// it does what the day's button does.
class DayGiftPanel : public PacksPanel {
public:
    void OnRefresh() override {
        PacksPanel::OnRefresh();
        for (std::size_t i = 1; i <= data.packs.size(); ++i)
            if (const Ref<Object> day = Container().GetObject().Find("pack_" + std::to_string(i))) {
                PackCard& card = *day->Get<PackCard>();
                card.onClick = card.btn->onClick;
                if (!data.all.OrvelID.empty()) card.onClick = [this] { Billing::TryMakePurchase(data.all); };
            }
    }
    void OnOpened() override {
        TimerSystem::Instance().OnUpdatePerSecond.Connect(*this, [this] { Refresh(); });
    }
};
