#include "motion/CurveClip.h"
#include "engine/Files.h"
#include "engine/Json.h"
#include "engine/RunSettings.h"
#include "engine/Text.h"

namespace {
float Slope(const KeyFrameInfo& from, const KeyFrameInfo& to) {
    return to.Time > from.Time ? (to.Value - from.Value) / (to.Time - from.Time) : 0;
}
ClipInfo Read(const std::string& name) {
    ClipInfo clip{.Name = name};
    for (const Json& row : Files::ReadJson(RunSettings::Instance().content / "motion" / (name + ".json")).Items()) {
        CurveInfo& curve = clip.CurveInfos.emplace_back(row.GetString("path"), row.GetString("name"));
        for (const Json& key : row["keys"].Items()) {
            std::vector<float> numbers;
            for (const Json& number : key.Items()) numbers.push_back(Text::ToDecimal<float>(number.ToText()).value());
            if (numbers.size() == 2)
                curve.Keys.push_back({numbers[0], numbers[1]});
            else
                curve.Keys.push_back({numbers.at(0), numbers.at(1), numbers.at(2), numbers.at(3), false});
        }
        if (curve.Keys.empty()) throw std::invalid_argument("the motion " + name + " has a curve without keys");
    }
    return clip;
}
} // namespace

float CurveInfo::TangentAt(std::size_t i, bool isIn) const {
    const KeyFrameInfo& key = Keys[i];
    if (!key.isSmooth) return isIn ? key.InTangent : key.OutTangent;
    const bool isFirst = i == 0, isLast = i + 1 == Keys.size();
    if (isFirst) return Slope(key, Keys[1]);
    if (isLast) return Slope(Keys[i - 1], key);
    return (Slope(Keys[i - 1], key) + Slope(key, Keys[i + 1])) / 2;
}
float CurveInfo::At(float time) const {
    time /= ScaleTime;
    const auto next = std::ranges::upper_bound(Keys, time, {}, &KeyFrameInfo::Time);
    if (next == Keys.begin()) return next->Value * ScaleValue;
    if (next == Keys.end()) return Keys.back().Value * ScaleValue;
    const KeyFrameInfo& last = *(next - 1);
    const std::size_t i = std::size_t(next - Keys.begin());
    const float span = next->Time - last.Time, t = (time - last.Time) / span, u = 1 - t;
    const float out = TangentAt(i - 1, false) * span, in = TangentAt(i, true) * span;
    return ScaleValue *
           (u * u * (1 + 2 * t) * last.Value + t * t * (3 - 2 * t) * next->Value + t * u * (u * out - t * in));
}

float ClipInfo::Length() const {
    float length = 0;
    for (const CurveInfo& curve : CurveInfos) length = std::max(length, curve.Length());
    return length;
}
CurveInfo* ClipInfo::Find(std::string_view name) {
    const auto found = std::ranges::find(CurveInfos, name, &CurveInfo::NameKey);
    return found == CurveInfos.end() ? nullptr : &*found;
}
const ClipInfo& ClipInfo::Load(const std::string& name) {
    static const PerRun<std::map<std::string, ClipInfo>> clips;
    const auto found = clips->find(name);
    return found != clips->end() ? found->second : clips->emplace(name, Read(name)).first->second;
}
