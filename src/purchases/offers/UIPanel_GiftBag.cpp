/*
 * Offers one pack and calls data.closed when the panel is closed by its button. The goods are laid
 * out once in InitPanel, while the price and the weekly tag follow data at each refresh.
 * CloseAfter goes by SaveID, so a late order leaves another pack's panel open.
 */
#include "purchases/offers/UIPanel_GiftBag.h"
#include "foundation/Terms.h"
#include "purchases/Billing.h"
#include "ui/Messages.h"
#include "ui/UIManager.h"

void UIPanel_GiftBag::InitPanel() {
    AddItems(AddOffer(data.offer), Billing::GoodsNow(data.pack));
}
void UIPanel_GiftBag::OnRefresh() {
    PushButton& buy = ShowPrice(data.pack, data.isBought);
    const std::string limit = Say("window.specialoffer.limited");
    // Refreshes repeat, so the tag is looked up by its name before one is added.
    Tag& once = buy.GetOrAdd<Tag>("icon_OnceTime", FlagOn(buy.Area().Moved(0, 8), limit));
    once.Set(limit, Look::Coral);
    once.Show(data.isLimited && !data.isBought);
}
void UIPanel_GiftBag::CloseBtnClickedEvent() {
    // Copied first, since data may be gone with the panel once the base has closed it.
    const auto closed = data.closed;
    OfferPanel::CloseBtnClickedEvent();
    if (closed) closed();
}
void UIPanel_GiftBag::AskToClose() {
    if (!data.isLimited) return CloseBtnClickedEvent();
    UIPanel_EasyPopup_TwoButton::Open({.title = Say("window.offer.refuse.title"),
                                       .content = Say("window.offer.refuse.body"),
                                       .funcAction = [panel = Ref<UIPanel_GiftBag>(*this)] {
                                           if (panel) panel->CloseBtnClickedEvent();
                                       }});
}
void UIPanel_GiftBag::CloseAfter(const PremiumCurrencyPackDefinition& bought) {
    const Ref<UIPanel_GiftBag> bag = UIManager::TryGetUI<UIPanel_GiftBag>();
    if (bag && bag->data.pack.SaveID == bought.SaveID) UIManager::CloseUIPanel(*bag);
}
