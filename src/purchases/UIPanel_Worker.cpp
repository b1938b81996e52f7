#include "purchases/UIPanel_Worker.h"
#include "foundation/Clock.h"
#include "foundation/Game.h"
#include "foundation/Terms.h"
#include "objects/Worker.h"
#include "purchases/Billing.h"
#include "purchases/StorePrices.h"

namespace {
constexpr int daysBought = 7;
std::string Say(const char* term, const auto&... arguments) {
    return ScriptLocalization::Get(std::string("window.worker.") + term, arguments...);
}
} // namespace

// None: he has enough, or purchases are locked.
const PremiumCurrencyPackDefinition* UIPanel_Worker::PackNow() {
    const int days = int((Worker::ExWorkerTime() - QZDate::UtcNow()) / 86400);
    if (!Game::CanMakePurchase() || (Worker::HasExtraWorker() && days >= 15)) return nullptr;
    return PremiumCurrencyPackDefinition::GetPackBySaveID(!Worker::HasExtraWorker() ? "Worker1"
                                                          : days >= 8               ? "Worker3"
                                                                                    : "Worker2");
}

void UIPanel_Worker::InitPanel() {
    const bool hasExtra = Worker::HasExtraWorker();
    const auto* pack = PackNow();
    const std::string text = !pack      ? ""
                             : hasExtra ? Say("offer.purchase.message2", daysBought)
                                        : Say("offer.purchase.message1");
    Rect room = AddMessage({.title = ScriptLocalization::Get("screen.worker.title"),
                            .text = text,
                            .look = Look::Sun,
                            .picture = "NPC_Chuck_Normal",
                            .more = hasExtra ? 130.f : 70.f});
    Container().Add<Label>("label_add", room.CutTop(60), "<sprite name=icon_Worker>" + Say("counter", "+1"),
                           Skin::Dark(Skin::Speech));
    if (hasExtra)
        Countdown::On(Container().Add<Label>("label_Time", room.CutTop(60), "", Skin::Dark(Skin::Value)),
                      {.end = Worker::ExWorkerTime(), .clock = QZDate::UtcNow, .form = [](double seconds) {
                           return Say("timeLeft") + TimeText::GetFormatCountDownTime_Two(seconds);
                       }});
    if (!pack) {
        AddAnswer("btn_OK", Look::Leaf, ScriptLocalization::Get("common.button.ok"));
        return;
    }
    PushButton& buy = AddAnswer("btn_Buy", Look::Leaf, "", [pack] { Billing::TryMakePurchase(*pack); });
    StorePrices::Show(buy, *pack);
    LayAnswers();
}
