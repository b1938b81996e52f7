/*
 * Keeps the number, the bar and the countdown of a counter in step with one currency. Awake adds a
 * bar and a countdown only if Currencies has a next point to wait for; from then on, whether there
 * is a bar tells an energy from plain money. In each frame Update moves the shown amount, which
 * Currencies keeps, a step towards the real one and hands it to Write. Click chooses between a
 * tip, a refusal and the shop.
 */
#include "hud/Component_CurrencyBar.h"
#include "definitions/Currencies.h"
#include "engine/Text.h"
#include "fog/Component_FogArea.h"
#include "foundation/EnumNames.h"
#include "foundation/Game.h"
#include "foundation/NumberText.h"
#include "foundation/Terms.h"
#include "foundation/TimeText.h"
#include "motion/FlyTargets.h"
#include "motion/Tween.h"
#include "ui/GuideGate.h"
#include "ui/NotEnough.h"
#include "ui/OpenThings.h"
#include "ui/Toast.h"
#include "ui/UIManager.h"

Component_CurrencyBar::Component_CurrencyBar(CurrencyID currency, bool onlyTells)
    : Counter(std::string(UIHelper::GetPrefabNameByCurrencyID(currency)), !onlyTells && NotEnough::HasShop(currency)),
      currency(currency),
      onlyTells(onlyTells) {}
// A new player finds these shops a little later.
bool Component_CurrencyBar::IsLocked() const {
    // Emblems ask the guide. An energy is locked only in a home area, and what has no bar is not
    // locked at all.
    if (currency == CurrencyID::Emblems) return GuideGate::IsLegal_Local(SoftGuideType::lockMarket);
    return bar && Game::InAHomeArea() && IsEnergyLocked();
}
void Component_CurrencyBar::Click() {
    Counter::Click();
    // Nobody sells it: then it tells where it comes from.
    if (currency == CurrencyID::MagicWand)
        UIManager::OpenUIPanel(Component_FogArea::AnyLeft() ? "UIPanel_Tip_Mana" : "UIPanel_Tip_ManaAfterFog");
    else if (!plus)
        Toast::ShowScreenFlyTip(
            Say(bar ? "screen.energy.source" : "screen.gems.source", "<sprite name=" + icon->name + ">"),
            InfoTextColorID::White);
    else if (IsLocked())
        Toast::ShowScreenFlyTip(Say("common.message.forbidden"));
    else if (const auto open = NotEnough::ShopOf(currency))
        open();
}
void Component_CurrencyBar::Awake() {
    Counter::Awake();
    // Flying icons find the counter by the name of its picture; Update and ShowNextPoint ask
    // IsHeld with the same name.
    FlyTargets::Set(icon->name, *icon, *this);
    if (Currencies::NextEnergyTime(currency)) {
        bar = Add<ProgressBar>("bar", Room().Middle(Room().Width(), 38));
        countDown = Add<Plate>("label_CountDown", {{20, -size.y / 2 - 20}, {96, Plate::Height}});
        icon->GetObject().SetOrder(1); // over the bar's end
    }
    // It starts with the amount shown last, not the real one, so a gain made meanwhile still
    // climbs before the player's eyes.
    Write(Currencies::GetShownAmount(currency));
}

int Component_CurrencyBar::StepTowards(int shown, int target) {
    // In 64 bits, because the difference of two ints may not fit into one. From 0 to 100 the step
    // is 4, from 100 to 0 it is -20. A gap of 10 upwards divides to 0 and becomes 1, so the target
    // is reached and not passed.
    const std::int64_t gap = std::int64_t(target) - shown;
    const std::int64_t step = gap / (gap > 0 ? 25 : 5);
    return shown + int(step != 0 ? step : gap > 0 ? 1 : gap < 0 ? -1 : 0);
}
void Component_CurrencyBar::Update() {
    if (Game::State() != GameStateID::InLevel) return;
    // Asked again in each frame, so the plus follows a shop that comes or goes.
    plus = !onlyTells && NotEnough::HasShop(currency);
    if (countDown) ShowNextPoint();
    plusLook = IsLocked() ? Look::Off : Look::Leaf;
    // Only the number waits for the icons; the plus and the countdown are up to date by now.
    if (FlyTargets::IsHeld(icon->name)) return;
    const int before = Currencies::GetShownAmount(currency);
    const int shown = StepTowards(before, Currencies::GetCurrencyAmount(currency));
    if (shown != before) {
        Currencies::SetShownAmount(currency, shown);
        Tween::PunchScale(icon->GetObject(), "Punch " + std::string(EnumNames<CurrencyID>::Of(currency)), 1.5f,
                          {0.35f, 0.35f});
    }
    Write(shown);
}
void Component_CurrencyBar::Write(int amount) {
    const int cap = std::max(1, Currencies::GetCurrencyCaps(currency));
    const bool isFree = bar && Currencies::IsFree(currency); // for a while it costs nothing
    const Written now{amount, bar ? cap : 0, isFree};
    // At first written is empty, so the first call draws in any case; later the same values skip
    // the layout below.
    if (std::exchange(written, now) == now) return;
    if (!bar) {
        // 1234567 is tried whole, then as 1234 with K, then as 1 with M. The division drops the
        // rest, and M stays even if it is still too long.
        for (const char* unit : {"", "K", "M"}) { // what is too long for one line
            SetText(NumberText::Whole(amount) + unit);
            if (caption.Layout(Room().Size()).lines.size() == 1) break;
            amount /= 1000;
        }
        return;
    }
    // More than the cap only fills the bar, while the words tell the true amount, such as 120/100.
    bar->Set(isFree ? 1 : std::min(1.f, float(amount) / float(cap)),
             isFree ? "∞" : std::to_string(amount) + "/" + std::to_string(cap));
}
void Component_CurrencyBar::ShowNextPoint() {
    // Over a panel it would hide the title, also while the counter is lifted there for what flies to it.
    const Ref<ShowInTop> top = GetObject().Get<ShowInTop>();
    if (UIManager::HasUI() || (top && top->IsUp())) return countDown->SetText("");
    if (Currencies::IsFree(currency)) {
        if (!FlyTargets::IsHeld(icon->name)) countDown->SetText(TimeText::Left(std::max(0., FreeSeconds(currency))));
        return;
    }
    if (Currencies::IsFull(currency)) return countDown->SetText(Say("screen.energy.full"));
    const auto& next = Currencies::NextEnergyTime(currency);
    countDown->SetText(next ? TimeText::Left(std::max(0, next->SecondsLeft())) : "");
}
