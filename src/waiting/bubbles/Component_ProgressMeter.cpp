#include "waiting/bubbles/Component_ProgressMeter.h"
#include "engine/Time.h"
#include "foundation/Terms.h"
#include "foundation/TimeText.h"
#include "motion/Effects.h"
#include "ui/Templates.h"

namespace {
// A bar, with a button above it that is hidden until somebody can speed things up.
class SimpleMeter : public Widget {
public:
    void Awake() override {
        size = {168, 40};
        Add<ProgressBar>("ProgressBarSlider", Area());
        Add<PushButton>("speedUpButton", Area().Moved(0, 64).Middle(168, 64), Look::Leaf, "<sprite name=icon_Clock>")
            .Show(false);
    }
};
std::string NameOf(const Cell& cell) {
    return "Deadening " + cell.UniqueCellID();
}
} // namespace

void Component_ProgressMeter::AddTemplates() {
    Templates::Add<SimpleMeter>();
    Templates::Add<Component_ProgressMeterRider>();
    Templates::Add<ProgressMeter_TimeDown>();
}
Component_ProgressMeter::Component_ProgressMeter(Component& attachedTo, float verticalOffset) : attachedTo(attachedTo) {
    beside.y = 0.3f + verticalOffset;
}
Component_ProgressMeter& Component_ProgressMeter::AttachProgressBar(Component& owner, const std::string& barPrefabName,
                                                                    float verticalOffset, Ref<Component> relativeTo) {
    if (const Ref<Component_ProgressMeter> had = GetProgressBar(owner)) return *had;
    auto& meter = Over<Component_ProgressMeter>(Board::InWorldUIRoot(), relativeTo ? *relativeTo : owner,
                                                "Component_ProgressMeter", owner, verticalOffset);
    if (const Ref<Object> bar = Templates::Make(barPrefabName, &meter.GetObject())) {
        meter.size = bar->Get<Widget>()->size;
        meter.ProgressBarSlider = bar->GetInChildren<ProgressBar>();
        meter.speedUp = bar->GetInChildren<PushButton>(true);
    }
    return meter;
}
Ref<Component_ProgressMeter> Component_ProgressMeter::GetProgressBar(const Component& owner) {
    for (const Ref<Component_ProgressMeter>& meter : All<Component_ProgressMeter>(Board::InWorldUIRoot()))
        if (meter->attachedTo == &owner) return meter;
    return {};
}
void Component_ProgressMeter::DetachProgressBar(const Component& owner) {
    if (const Ref<Component_ProgressMeter> meter = GetProgressBar(owner)) meter->Remove();
}
void Component_ProgressMeter::TryInitSpeedUpButton(std::function<void()> action) {
    if (!speedUp) return;
    speedUp->onClick = std::move(action);
    speedUp->Show(true);
}
void Component_ProgressMeter::Update() {
    if (!attachedTo || !ProgressBarSlider) return Remove();
    if (CallOnUpdate) CallOnUpdate(*ProgressBarSlider);
}

void Component_ProgressMeterRider::Awake() {
    constexpr float width = 200, line = 36;
    size = {width, 3 * line};
    Rect room = Area();
    OptionalLabel_1 = Add<Label>("OptionalLabel_1", room.CutTop(line), "", Skin::Plain(Skin::Note));
    OptionalLabel_2 = Add<Label>("OptionalLabel_2", room.CutBottom(line), "", Skin::Plain(Skin::Note));
    Add<ProgressBar>("ProgressBarSlider", room);
}

Component_ProgressMeter& ProgressMeter_TimeDown::Hang(Component& owner, float seconds, TimeDownEndStateID endState) {
    auto& meter = Component_ProgressMeter::AttachProgressBar(owner, "ProgressMeter_TimeDown");
    if (const auto time = meter.GetObject().GetInChildren<ProgressMeter_TimeDown>()) {
        time->m_duration = time->m_secondsLeft = seconds;
        time->m_endState = endState;
    }
    return meter;
}
void ProgressMeter_TimeDown::Awake() {
    constexpr float width = 200, line = 40;
    size = {width, 2 * line};
    Rect room = Area();
    Add<Label>("m_label_header", room.CutTop(line), Say("Dialogs/ProgressionDupe_TimerLabel"), Skin::Plain(Skin::Note));
    m_meter = Add<ProgressBar>("m_meter", room);
    m_sprite_clock = Add<Sprite>("m_sprite_clock", room.AtLeft(0).Middle(56, 56), "icon_Clock");
}
void ProgressMeter_TimeDown::Update() {
    if (m_expired) return;
    m_secondsLeft -= Time::Delta();
    if (m_secondsLeft >= 0)
        return m_meter->Set(ProgressValue(m_secondsLeft, m_duration),
                            TimeText::GetFormatCountDownTime_Two(int(m_secondsLeft)));
    m_expired = true;
    if (m_endState == TimeDownEndStateID::KillMeter) return Scene::Instance().Destroy(GetObject());
    m_meter->Set(0, Say("Script/ContentsPerished"));
    m_sprite_clock->name = "icon_Skull";
}

DeadeningMeter& DeadeningMeter::SetDeadeningMeter(const Cell& cell, float seconds) {
    const Ref<Object> had = Board::Current()->GetObject().Find(NameOf(cell));
    Ref<DeadeningMeter> meter = had ? had->Get<DeadeningMeter>() : nullptr;
    if (!meter)
        Scene::Instance().Instantiate([&]() -> Object& {
            Object& object = Board::Current()->GetObject().AddChild(NameOf(cell));
            object.SetWorldPosition(Vec3(cell.Center()));
            object.Add<Effects>(Effects::Find("ParticleRoot_TileDeadeningInProgress"), 1, true);
            meter = object.Add<DeadeningMeter>();
            return object;
        });
    meter->secondsLeft = seconds;
    return *meter;
}
void DeadeningMeter::TryDestroyDeadeningMeter(const Cell& cell) {
    if (const Ref<Object> meter = Board::Current()->GetObject().Find(NameOf(cell))) Scene::Instance().Destroy(*meter);
}
void DeadeningMeter::Awake() {
    Component_ProgressMeter::AttachProgressBar(*this).CallOnUpdate = [this](ProgressBar& bar) {
        bar.Set(m_deadeningProgressPercent);
    };
}
void DeadeningMeter::Update() {
    secondsLeft -= Time::Delta();
    if (secondsLeft <= 0) Scene::Instance().Destroy(GetObject());
}
