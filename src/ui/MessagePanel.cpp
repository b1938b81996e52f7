/*
 * Builds a window around a message and lines up the answers on its lower edge. AddMessage measures
 * the text, derives the window from it and gives back the room for extras. It has to come before
 * AddAnswer, because it empties the list of answers and sets the window by which LayAnswers places
 * them. Each new answer lays out the whole row again.
 */
#include "ui/MessagePanel.h"
#include "engine/widgets/Lists.h"

namespace {
constexpr float Width = 860, ButtonHeight = 108, Letters = 42, PictureSize = 340;
constexpr float Above = 88, Below = 44; // of the text: the ribbon, and the way to the answers
constexpr float Foot = 38;              // below the answers
} // namespace

Rect MessagePanel::AddMessage(const Message& message) {
    answers.clear(); // of another language
    hasCross = message.hasCross;
    const float wide = std::min(Width, size.x - 120);
    Caption text(message.text, Skin::Dark(34));
    // Measured at the width that the label gets below, where the window is narrowed by the same 52
    // on each side. If the two differ, the height no longer fits the text.
    const float textHeight = message.text.empty() ? 0 : text.Layout({wide - 2 * 52, 0}).Extent().y;
    const float more = message.more > 0 ? message.more + (textHeight > 0 ? Skin::Cards : 0) : 0;
    const float highest = size.y - (message.picture.empty() ? 120 : 290);
    // A text 200 high gives 88 + 200 + 44 + 108 + 38 = 478; without text or extras the sum is 278,
    // and the minimum of 340 holds.
    const float height = std::clamp(Above + textHeight + more + Below + ButtonHeight + Foot, 340.f, highest);
    // The foot of what stands on the window touches the ribbon, and all of it lies in the middle of the screen, with
    // room for sparkles.
    constexpr float foot = 36, around = 66;
    const bool hasPicture = !message.picture.empty();
    // Shrinks on low screens: with 800 in height and a window of 478, 154 are left for it.
    const float picture = hasPicture ? std::min(PictureSize, size.y - height - foot - 2 * around) : 0;
    const float reach = hasPicture ? picture + foot : 0;
    // Window and picture together are centred on 0, so the window's top lies below the middle of
    // its own height by half of reach: 478 and 376 give 51.
    const float top = (height - reach) / 2;
    if (hasPicture) {
        const Rect place({0, top + foot + picture / 2}, {picture, picture});
        if (message.isPrize) {
            SetDeepVeil();
            Container().Add<Rays>("rays", place.Middle(1150, 1150));
        }
        auto& icon = Container().Add<Component_UIDrawnObjectIcon>("texture", place);
        icon.alignToBottom = true;
        icon.Set(message.picture);
    }
    window = Rect({0, top - height / 2}, {wide, height});
    AddWindowAt(window, message.look, message.title, message.hasCross);
    Rect room = window.Inside(52, 0);
    room.CutTop(Above);
    room.CutBottom(Below + ButtonHeight + Foot);
    const Rect rest = more > 0 ? room.CutBottom(message.more, Skin::Cards) : Rect();
    // One unit of tolerance, so a text that just fits doesn't get a scroll view.
    if (textHeight > room.Height() + 1) { // longer than any screen
        ScrollView& view = Container().Add<ScrollView>("_ScrollView", room);
        label_DescUp = view.Add<Label>("label_DescUp", {room.Width(), textHeight});
        view.Settle();
    } else
        label_DescUp = Container().Add<Label>("label_DescUp", room);
    label_DescUp->caption = text;
    return rest;
}

void MessagePanel::CloseBtnClickedEvent() {
    // Without a cross, any other call that comes this way is ignored too; the answers get round it
    // by calling the base directly.
    if (hasCross) PopupUIBase::CloseBtnClickedEvent();
}

PushButton& MessagePanel::AddAnswer(std::string name, Look look, std::string text, std::function<void()> call) {
    // The width of 100 doesn't last: LayAnswers sets the real one as soon as the button is in the
    // list.
    auto& button = Container().Add<PushButton>(std::move(name), {100, ButtonHeight}, look, std::move(text), Letters);
    Answer(button, std::move(call));
    return button;
}
PriceButton& MessagePanel::AddAnswer(std::string name, const PrefabItem& price, std::function<void()> call) {
    auto& button = Container().Add<PriceButton>(std::move(name), {100, ButtonHeight}, price, Letters);
    Answer(button, std::move(call));
    return button;
}
void MessagePanel::Answer(PushButton& button, std::function<void()> call) {
    button.onClick = [this, call = std::move(call)] {
        // The action runs before the panel closes. staysOpen is read at the tap, so it may be set
        // after the answer was added, even by the action itself.
        if (call) call();
        if (!staysOpen) PopupUIBase::CloseBtnClickedEvent();
    };
    answers.push_back(button);
    LayAnswers();
}
void MessagePanel::LayAnswers() {
    std::vector<Ref<PushButton>> shown = answers;
    // Works on a copy: hidden buttons stay in answers and get their place back when they are shown
    // and laid out again.
    std::erase_if(shown, [](const Ref<PushButton>& button) { return !button->GetObject().Active(); });
    if (shown.empty()) return;
    constexpr float gap = 28;
    const float count = float(shown.size());
    float width = 300;
    for (const Ref<PushButton>& button : shown) width = std::max(width, button->caption.Layout({}).Extent().x + 90);
    // Keeps the row inside the window: two buttons in a width of 860 get at most (800 + 28) / 2 -
    // 28 = 386 each.
    width = std::min(width, (window.Width() - 60 + gap) / count - gap);
    const float middle = window.Bottom() + Foot + ButtonHeight / 2;
    // Centres the row: two buttons of 300 stand at -164 and 164.
    float x = -(width + gap) * (count - 1) / 2;
    for (const Ref<PushButton>& button : shown) {
        button->Put({{x, middle}, {width, ButtonHeight}});
        x += width + gap;
    }
}
