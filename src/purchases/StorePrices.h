#pragma once
#include "definitions/Catalogue.h"
#include "definitions/Rewards.h"
#include "engine/Object.h"
#include "engine/Signal.h"
#include "engine/Time.h"
#include "engine/widgets/Touches.h"
#include "foundation/Game.h"
#include <map>

// What the store says of one of its products, in the player's language and money.
struct BillingPriceInfo {
    int PayId = 0;
    std::string Title, Desc, Price;
    float UsdCost = 0;
};

// What packs cost. The store knows; until it has answered, the catalogue says.
class StorePrices : public Singleton<StorePrices> {
public:
    // None while the store can't say.
    static const BillingPriceInfo* Find(int payID);
    static std::string GetBillingIdPrice(const PremiumCurrencyPackDefinition& pack);
    // In US dollars.
    static float GetBillingIdUSD(const PremiumCurrencyPackDefinition& pack);

    // On a label or a button, also when the store answers later:
    //     StorePrices::Show(panel.Add<PushButton>("btn_Pay", place, Look::Leaf, ""), pack);
    // Another pack on the same widget takes the place of the first.
    template <class W> static W& Show(W& widget, const PremiumCurrencyPackDefinition& pack) {
        widget.SetText(GetBillingIdPrice(pack));
        widget.Show(Game::CanMakePurchase());
        Shown& shown = widget.GetObject().template GetOrAdd<Shown>();
        const bool isNew = std::exchange(shown.payID, pack.PayID()) != pack.PayID();
        if constexpr (std::is_base_of_v<TouchArea, W>) {
            widget.wantsAim = true;
            if (isNew) widget.costsSince = Time::Instance().frame;
        }
        shown.write = [&widget](const std::string& price) { widget.SetText(price); };
        return widget;
    }
    // Where a button with this price stands now: what was bought flies from there. None: nowhere.
    static Rewards::From PlaceOf(const PremiumCurrencyPackDefinition& pack);
    // It says something else from now on.
    static void Forget(Object& widget) {
        const Ref<Shown> shown = widget.Get<Shown>();
        if (!shown) return;
        shown->payID = 0;
        shown->write = {};
    }
    inline static PerRun<Signal<const BillingPriceInfo&>> OnMarketDisplayAction;

    static void Install();

    // ---- Nothing uses these yet
    // What the store calls it, or what such packs are called here.
    static std::string GetBillingIdGoogleTitle(const PremiumCurrencyPackDefinition& pack);
    // Asks for all of them in one go. OnMarketDisplayAction tells each, what is known already at once.
    static void SearchMarketPaymentAsync(const std::vector<PremiumCurrencyPackDefinition>& packs);

private:
    // Writes what the store answers, for as long as its widget lives.
    class Shown : public Component {
    public:
        int payID = 0;
        std::function<void(const std::string&)> write;
        void Awake() override;
    };
    static const BillingPriceInfo* Take(int payID, const std::string& json);
    std::map<int, BillingPriceInfo> known;
    std::set<int> asked;
};
