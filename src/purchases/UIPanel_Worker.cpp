/*
 * Offers an extra worker for some days, free if one was promised and otherwise for money. IsFree
 * and PackNow decide which it is, and InitPanel builds the text, the lines and the button from
 * their answers. A free worker is given by TakeFreeWorker, from the button or on closing; a bought
 * one comes through the paid handler that Install registers with PackSeller. The promise is the
 * flag isNextFreeWorker, shared with GuideGate, and Install has it saved and loaded with the
 * player's data.
 */
#include "purchases/UIPanel_Worker.h"
#include "foundation/Clock.h"
#include "foundation/Game.h"
#include "foundation/Terms.h"
#include "foundation/TimerSystem.h"
#include "motion/EffectManager.h"
#include "motion/SlideOut.h"
#include "objects/Worker.h"
#include "persistence/Commit.h"
#include "persistence/SavedModules.h"
#include "purchases/Billing.h"
#include "purchases/offers/EnergyPassManager.h"
#include "purchases/PackSeller.h"
#include "purchases/StorePrices.h"
#include "ui/GuideGate.h"
#include "ui/Templates.h"
#include "ui/UIManager.h"

namespace {
constexpr int daysFree = 3;
constexpr Vec2 Aside{1300, 0}; // from there he comes
// The paid handler asks with the doubling noted in the paid pack, InitPanel with the one that
// holds at the moment it is built.
int DaysBought(bool isDouble) {
    return isDouble ? 14 : 7;
}
} // namespace

void UIPanel_Worker::Install() {
    Templates::Add<UIPanel_Worker>();
    PackSeller::Add("worker", {.owns = PackSeller::Begins("Worker"), .paid = [](PaidPack& pack) {
                                   Worker::AddExtraWorkersHasName(DaysBought(pack.isDouble));
                                   // It may still offer the one who has just come. A free one waits for his answer.
                                   if (!IsFree()) UIManager::CloseUIPanel(TypeName<UIPanel_Worker>());
                                   return true;
                               }});
    // Promised by a lesson that doesn't come again.
    SavedModules::Add(
        {.key = "free_worker",
         .saveValues = [] { PlayerDataPrefs::Instance().SetBool("free_worker", *GuideGate::isNextFreeWorker); },
         .loadValues = [] { *GuideGate::isNextFreeWorker = PlayerDataPrefs::Instance().GetBool("free_worker"); }});
}

// It waits until there is room for him.
bool UIPanel_Worker::IsFree() {
    return *GuideGate::isNextFreeWorker && Worker::WorkerCount() < Worker::WorkerLimit;
}
// The promise is cleared before the rest, so a close that follows the button finds IsFree false
// and gives nothing more. Commit comes after both changes, the spent promise and the added days.
void UIPanel_Worker::TakeFreeWorker() {
    *GuideGate::isNextFreeWorker = false;
    Worker::AddExtraWorkersHasName(daysFree);
    Commit();
    EffectManager::Fly({.icon = "icon_Worker", .to = "btn_Farmer_Add", .way = EffectManager::Way::Leap});
    EnergyPassManager::TryPushPanel(); // more hands need more energy
}

// None: he has enough, or purchases are locked.
const PremiumCurrencyPackDefinition* UIPanel_Worker::PackNow() {
    // Only whole days count: 7 days and 23 hours left make 7.
    const int days = int((Worker::ExWorkerTime() - TimerService::UtcNow()) / 86400);
    // With an extra worker, 15 days or more left means no pack, 8 to 14 means "Worker3", and fewer
    // means "Worker2". Without one, days plays no part and it is "Worker1".
    if (!Game::CanMakePurchase() || (Worker::HasExtraWorker() && days >= 15)) return nullptr;
    const char* longer = days >= 8 ? "Worker3" : "Worker2";
    return PremiumCurrencyPackDefinition::GetPackBySaveID(Worker::HasExtraWorker() ? longer : "Worker1");
}

void UIPanel_Worker::InitPanel() {
    const bool hasExtra = Worker::HasExtraWorker();
    const bool isFree = IsFree();
    // A free worker goes before any sale, so wherever pack is set below, the offer is for money.
    const auto* pack = isFree ? nullptr : PackNow();
    const int daysBought = DaysBought(Billing::blackFridayDouble(TimerService::UtcNow()));
    const bool isLocked = !isFree && !pack && !hasExtra; // nobody comes while purchases are
    // This stays empty for a player who has an extra worker but is offered neither a pack nor a
    // free one; he sees just the lines below.
    std::string text;
    if (isLocked)
        text = Say("Script/Dialog_EnableNoPurchaseMode_Body");
    else if (pack && hasExtra)
        text = Say("window.worker.offer.purchase.message2", daysBought);
    else if (pack || isFree)
        text = Say("window.worker.offer.purchase.message1");
    constexpr float line = 60;
    // A free worker with no extra one yet takes a single line. An extra worker or a pack adds a
    // second, and if there are both, the countdown takes it, so it is never more than two: 2 * 60
    // + 10 = 130.
    const int lines = isLocked ? 0 : 1 + (hasExtra || pack); // "+1", and for how long
    Rect room = AddMessage({.title = Say("screen.worker.title"),
                            .text = text,
                            .look = Look::Sun,
                            .picture = "NPC_Chuck_Normal",
                            .more = lines > 0 ? float(lines) * line + 10 : 0});
    if (!isLocked)
        Container().Add<Label>("label_add", room.CutTop(line),
                               "<sprite name=icon_Worker>" + Say("window.worker.counter", "+1"),
                               Skin::Dark(Skin::Speech));
    if (hasExtra)
        Countdown::On(Container().Add<Label>("label_Time", room.CutTop(line), "", Skin::Dark(Skin::Value)),
                      {.end = Worker::ExWorkerTime(),
                       .form = [](double seconds) { return Say("window.worker.timeLeft") + TimeText::Left(seconds); }});
    else if (pack)
        Container().Add<Label>("label_Buy", room.CutTop(line), Say("window.worker.button", daysBought),
                               Skin::Dark(Skin::Value));
    if (isFree) {
        AddAnswer("btn_Buy", Look::Leaf, Say("window.worker.button.tutorial", daysFree), TakeFreeWorker);
        return;
    }
    // Either purchases are locked or he has days enough, so there is nothing to do but agree.
    if (!pack) {
        AddAnswer("btn_OK", Look::Leaf, Say("common.button.ok"));
        return;
    }
    // The button keeps the pointer from PackNow, so the definition has to live as long as the
    // panel.
    PushButton& buy = AddAnswer("btn_Buy", Look::Leaf, "", [pack] { Billing::TryMakePurchase(*pack); });
    StorePrices::Show(buy, *pack);
    LayAnswers();
}
void UIPanel_Worker::OnOpened() {
    if (const Ref<Object> he = Container().GetObject().Find("texture")) {
        // His place is read before he is moved aside, as it is where the tween has to bring him
        // back to.
        const Vec3 place = he->Local().position;
        he->SetPosition(place - Vec3(Aside));
        Tweens::New(*he).Unscaled().Append(*he, 0.45f, MoveTo(place), OutBack);
    }
    if (IsFree()) OnFreeOffer->Raise();
}
Routine UIPanel_Worker::HidePopupTween() {
    if (UIManager::GetUIByPrefabName(PrefabName())) co_return; // another one covers it: it comes back as it is
    constexpr float leave = 0.35f;
    // He leaves by the side he came from, and the routine waits as long as his slide takes.
    if (const Ref<Object> he = Container().GetObject().Find("texture"))
        SlideOut(Container(), *he, Vec2() - Aside, leave, InBack);
    co_await RealSeconds{leave};
}
// He comes however the panel is closed.
void UIPanel_Worker::CloseBtnClickedEvent() {
    // When the button has already given him, or the workers are at their limit, IsFree is false
    // and this only closes. At the limit the promise stays for another time.
    if (IsFree()) TakeFreeWorker();
    MessagePanel::CloseBtnClickedEvent();
}
