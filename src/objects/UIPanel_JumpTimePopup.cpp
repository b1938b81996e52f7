/*
 * Shows a running job with its countdown and the answers to it: stop, watch a film, or pay to
 * skip. InitPanel() builds the window once; after that Now() gathers price and film into an Offer,
 * and Show() puts it on the buttons. Update() calls Show() only when the offer has changed, and
 * closes the popup when the job is gone or no longer runs. The stop and film buttons check the
 * offer last shown, so they act on what the player sees.
 */
#include "objects/UIPanel_JumpTimePopup.h"
#include "board/DrawnObject.h"
#include "definitions/Currencies.h"
#include "definitions/MatchObjectDefinition.h"
#include "foundation/NumberText.h"
#include "foundation/Terms.h"
#include "objects/BuildSite.h"
#include "ui/Messages.h"

namespace {
// What was paid for it doesn't come back.
void AskToStop(const Ref<TimedJob>& job) {
    // A job without a cost function counts as unpaid, and the question then speaks of time instead
    // of a price.
    const PrefabItem paid = job->cost ? job->cost() : PrefabItem();
    const std::string price =
        "<sprite name=" + UIHelper::GetPrefabNameByString(paid.name) + ">" + NumberText::Whole(paid.num);
    UIPanel_EasyPopup_TwoButton::Open(
        {.title = Say("screen.job.stop.title"),
         .content = paid && paid.num > 0 ? Say("screen.job.stop.paid", price) : Say("screen.job.stop.time"),
         .funcAction =
             [job] {
                 // The job may have ended while the question was open.
                 if (job) job->Stop();
             },
         .btnText = Say("screen.job.stop")},
        UILayer::PopupNear, true);
}
} // namespace

void UIPanel_JumpTimePopup::InitPanel() {
    if (!data.job) return;
    // Settled once, as the room for the film's text depends on it. A film that gets ready later
    // isn't offered until the popup opens again.
    hasAD =
        data.job->SecondsLeft() > TimedJob::watchADMinusTimePer && TimedJob::FilmToShorten() == TimedJob::Film::Ready;
    const auto& [title, content] = std::tie(data.job->kind.title, data.job->kind.content);
    const Ref<DrawnObject> thing = data.job->Thing();
    const Ref<BuildSite> site = thing ? thing->Part<BuildSite>() : nullptr;
    // A building site shows what it will become, another thing itself; without a thing there is no
    // picture.
    const std::string picture = site ? site->WhatComes().PrefabName : thing ? thing->GetPrefabName() : "";
    Rect room = AddMessage({.title = title.empty() ? Say("window.timerComplete.title") : title,
                            .text = content.empty() ? Say("window.timerComplete.message.default") : content,
                            .picture = picture,
                            .more = hasAD ? 130.f : 80.f});
    if (hasAD)
        label_ADText =
            Container().Add<Label>("label_ADText", room.CutBottom(50), Say("window.timerComplete.message.ad"),
                                   Skin::Dark(Skin::Body, TextStyle::Align::Centre, Skin::Quiet));
    Countdown::On(Container().Add<Label>("label_CountDown", room, "", Skin::Dark(Skin::Prize)),
                  {.end = data.job->End(), .form = TimeText::GetFormatCountDownTime_Two});

    btn_Stop = AddAnswer("btn_Stop", Look::Coral, Say("screen.job.stop"));
    btn_Stop->onClick = [this] {
        // The grey button still takes clicks, so the condition for its look in Show() is tested
        // here too.
        if (shown.price.num <= 0) return;
        AskToStop(data.job);
    };
    btn_AD = AddAnswer("btn_AD", Look::Sky, "<sprite name=icon_AD>" + Say("common.button.ad"));
    btn_AD->onClick = [this] {
        if (shown.film != TimedJob::Film::Ready) return;
        // The popup closes at once and the film ends later, so the callback holds the job itself
        // and not the panel.
        TimedJob::WatchFilm(data.job->Name(), [job = data.job] {
            if (job) job->Shorten();
        });
        CloseBtnClickedEvent();
    };
    btn_Func = AddAnswer("btn_Func", data.job->SkipPrice(), [this] {
        if (data.job) data.job->Skip();
    });
    // Show() uses all three buttons unchecked, so it can't come before they are added.
    Show(Now());
}

UIPanel_JumpTimePopup::Offer UIPanel_JumpTimePopup::Now() const {
    Offer offer{.price = data.job->SkipPrice()};
    // An empty film means that too little time is left to shorten, or that none was on offer at
    // the start.
    if (hasAD && data.job->SecondsLeft() >= TimedJob::watchADMinusTimePer) offer.film = TimedJob::FilmToShorten();
    return offer;
}
void UIPanel_JumpTimePopup::Show(const Offer& offer) {
    shown = offer;
    btn_Func->SetPrice(offer.price);
    // If films have run out meanwhile, it stays in grey.
    const bool isFilm = offer.film && offer.film != TimedJob::Film::None;
    btn_AD->Show(isFilm);
    // An empty film is unequal to Ready as well, but then the button is hidden anyway.
    btn_AD->SetLook(offer.film == TimedJob::Film::Ready ? Look::Sky : Look::Off);
    if (label_ADText) label_ADText->Show(isFilm);
    // At the end there is nothing to gain by it any more.
    btn_Stop->Show(data.job->kind.mayStop);
    btn_Stop->SetLook(offer.price.num > 0 ? Look::Coral : Look::Off);
    // Last, since which buttons are visible has just been decided.
    LayAnswers();
}

void UIPanel_JumpTimePopup::Update() {
    if (!data.job || !data.job->Running()) return CloseBtnClickedEvent();
    if (const Offer offer = Now(); offer != shown) Show(offer);
}
