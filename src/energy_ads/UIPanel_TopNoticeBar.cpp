/*
 * Tells the player in a bar at the top that a film which failed to load is ready now, and lets him
 * watch it for what it was to give. The event waits its turn among the popups and is checked again
 * when that comes. The bar closes after the film, by its button, or when a time limit runs out.
 */
#include "energy_ads/UIPanel_TopNoticeBar.h"
#include "foundation/Terms.h"
#include "purchases/PackCard.h"
#include "ui/Popups.h"
#include "ui/UIManager.h"

void UIPanel_TopNoticeBar::Install() {
    Templates::Add<UIPanel_TopNoticeBar>();
    AdManager::OnReadyAgain->Connect([](const AdManager::ADFailLoadEvent& film) {
        constexpr const char* turn = "films";
        static const PerRun<std::optional<AdManager::ADFailLoadEvent>> latest; // he may miss another one meanwhile
        latest->emplace(film);
        // A waiting turn reads the newest event when it comes, so a second request would only show
        // the bar twice.
        if (Popups::Waits(turn)) return;
        Popups::Ask(turn, []() -> Ref<PopupUIBase> {
            const AdManager::ADFailLoadEvent& film = **latest;
            if (!AdManager::CanShowAD_Normal() || film.again.gives().empty()) {
                AdManager::ClearFailEvent();
                return {};
            }
            return UIManager::OpenUIPanel<UIPanel_TopNoticeBar>({film}, UILayer::Tip, ShowUIType::AddFirst, false);
        });
    });
}

void UIPanel_TopNoticeBar::InitPanel() {
    constexpr float height = 150, button = 250;
    SetUseBlur(false);
    // The bar leaves 120 free in width but stops at 1100: a screen of 1000 gives 880, one of 1920
    // gives 1100.
    const Rect bar({0, size.y / 2 - Skin::Edge - height / 2}, {std::min(1100.f, size.x - 120), height});
    Container().Add<Pane>("BG", bar, Skin::Style(Look::Card));
    Container().Add<CloseButton>("btn_Close", {{bar.Right() - 8, bar.Top() - 12}, {64, 64}}).onClick = [this] {
        CloseBtnClickedEvent();
    };
    Rect room = bar.Moved(0, 3).Inside(Skin::Padding, 14);
    room.CutRight(20);
    const std::vector<RewardItem> gives = data.film.again.gives ? data.film.again.gives() : std::vector<RewardItem>();
    if (gives.empty()) return;
    Rect picture = room.CutLeft(room.Height(), Skin::Cards);
    // With a time limit the number is left out, and a countdown is shown further right.
    const std::string number = data.film.again.secondsLeft ? "" : NumberOf(gives.front());
    Container().Add<Thing>("mainIcon", picture, gives.front().PrefabName, number).hasGlow = true;
    Container()
        .Add<PushButton>("btn_Goto", room.CutRight(button, Skin::Cards).Middle(button, 92), Look::Sky,
                         "<sprite name=icon_AD>" + Say("common.button.ad"))
        .onClick = [this] {
        if (data.film.again.gives().empty()) return CloseBtnClickedEvent(); // pointless by now
        // The film's data is copied, and the bar is held by a reference that is tested afterwards,
        // because its countdown may close it while the film runs.
        AdManager::PlayAd(data.film.tag, [film = data.film, bar = Ref(*this)] {
            film.seen();
            if (film.again.show) film.again.show();
            if (bar) bar->CloseBtnClickedEvent();
        });
    };
    if (data.film.again.secondsLeft)
        Countdown::On(
            Container().Add<Label>("speedTimeLabel", room.CutRight(150, Skin::Cards), "", Skin::Dark(Skin::Value)),
            {.end = TimerService::UtcNow() + data.film.again.secondsLeft(),
             .form = TimeText::GetFormatCountDownTime_Two,
             .atEnd = [this] { CloseBtnClickedEvent(); }});
    // The text takes what the cuts for picture, button and countdown have left, so it has to come
    // last.
    Container().Add<Label>("label_content", room, Say(data.film.again.term),
                           Skin::Dark(Skin::Value, TextStyle::Align::Left));
}
