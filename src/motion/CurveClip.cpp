/*
 * Reads motion clips from JSON and tells the value of a curve at any time. Load reads a clip when
 * it is first asked for and hands out the stored one afterwards. CurveInfo::At folds the time into
 * the range of the keys by the wrap mode, finds the two keys around it and runs a cubic Bezier
 * between them, shaped by their tangents and weights. Keys must be sorted by time, and a curve
 * needs at least one.
 */
#include "motion/CurveClip.h"
#include "engine/ContentFiles.h"
#include "engine/Json.h"
#include "engine/Text.h"

namespace {
float Bezier(float t, float from, float out, float in, float to) {
    // Begins at "from" and ends at "to"; "out" and "in" pull the curve without lying on it. For 0,
    // 0, 1, 1 the middle is 0.5.
    const float u = 1 - t;
    return u * u * u * from + 3 * t * u * (u * out + t * in) + t * t * t * to;
}
float Slope(const KeyFrameInfo& from, const KeyFrameInfo& to) {
    // Two keys at the same time are a jump without a slope; 0 avoids the division.
    return to.Time > from.Time ? (to.Value - from.Value) / (to.Time - from.Time) : 0;
}
WrapMode ReadWrap(const std::string& word) {
    // Any other word means that the curve rests outside its keys.
    return word == "loop" ? WrapMode::Loop : word == "back and forth" ? WrapMode::PingPong : WrapMode::Clamp;
}
ClipInfo Read(const std::string& name) {
    ClipInfo clip{.Name = name};
    for (const Json& row : ContentFiles::Read("motion/" + name + ".json").Items()) {
        CurveInfo& curve = clip.CurveInfos.emplace_back(row.GetString("path"), row.GetString("name"));
        curve.PreWrapMode = ReadWrap(row.GetString("before"));
        curve.PostWrapMode = ReadWrap(row.GetString("after"));
        for (const Json& key : row["keys"].Items()) {
            std::vector<float> numbers;
            for (const Json& number : key.Items()) numbers.push_back(Text::ToDecimal<float>(number.ToText()).value());
            // Two numbers are the time and value of a smooth key. Four add the tangents in and
            // out, and the key is no longer smooth; six add the two weights as well. at() throws
            // when there are fewer than four but not two.
            if (numbers.size() == 2)
                curve.Keys.push_back({numbers[0], numbers[1]});
            else
                curve.Keys.push_back({numbers.at(0), numbers.at(1), numbers.at(2), numbers.at(3), false});
            if (numbers.size() == 6) curve.Keys.back().InWeight = numbers[4], curve.Keys.back().OutWeight = numbers[5];
        }
        // Length, Wrapped and At use the first or last key without asking whether there is one.
        if (curve.Keys.empty()) throw std::invalid_argument("the motion " + name + " has a curve without keys");
    }
    return clip;
}
} // namespace

float CurveInfo::TangentAt(std::size_t i, bool isIn) const {
    const KeyFrameInfo& key = Keys[i];
    if (!key.isSmooth) return isIn ? key.InTangent : key.OutTangent;
    const bool isFirst = i == 0, isLast = i + 1 == Keys.size();
    // Keys[1] exists here, as At asks for tangents only when the time lies between two keys.
    if (isFirst) return Slope(key, Keys[1]);
    if (isLast) return Slope(Keys[i - 1], key);
    // The mean of the slopes on either side: 2 before and 4 after give 3.
    return (Slope(Keys[i - 1], key) + Slope(key, Keys[i + 1])) / 2;
}
float CurveInfo::Wrapped(float time) const {
    const float begin = Keys.front().Time, span = Keys.back().Time - begin;
    const WrapMode mode = time < begin ? PreWrapMode : time > begin + span ? PostWrapMode : WrapMode::Clamp;
    // Returned as it is, a time outside the keys makes At rest on the first or last value. A span
    // of 0 can't be divided by.
    if (mode == WrapMode::Clamp || span <= 0) return time;
    // For keys from 0 to 2 s, second 3.5 is 1.75 rounds: a loop shows 1.5 s, and back and forth,
    // on its way back in the odd round, 0.5 s. Rounding down keeps the share positive before the
    // first key too.
    const float rounds = (time - begin) / span, whole = std::floor(rounds), share = rounds - whole;
    const bool isBack = mode == WrapMode::PingPong && std::fmod(whole, 2.f) != 0;
    return begin + span * (isBack ? 1 - share : share);
}
float CurveInfo::At(float time) const {
    time = Wrapped(time / ScaleTime);
    // The first key later than this time, so of several keys at one moment the last counts, and
    // the span between the two keys found is above 0.
    const auto next = std::ranges::upper_bound(Keys, time, {}, &KeyFrameInfo::Time);
    if (next == Keys.begin()) return next->Value * ScaleValue;
    if (next == Keys.end()) return Keys.back().Value * ScaleValue;
    const KeyFrameInfo& last = *(next - 1);
    const std::size_t i = std::size_t(next - Keys.begin());
    const float span = next->Time - last.Time, out = last.OutWeight, in = next->InWeight;
    float t = (time - last.Time) / span;
    // With both weights at a third the Bezier of time is a straight line, so t is already right
    // and the search is spared.
    if (out != KeyFrameInfo::PlainWeight || in != KeyFrameInfo::PlainWeight) {
        // How far along the curve that time is.
        float low = 0, high = 1;
        // Twenty halvings narrow t to about a millionth. The search needs a time that rises along
        // the curve, which holds while both weights lie between 0 and 1.
        for (int step = 0; step < 20; ++step) {
            const float middle = (low + high) / 2;
            (Bezier(middle, 0, out, 1 - in, 1) < t ? low : high) = middle;
        }
        t = (low + high) / 2;
    }
    // From the last key on, so that what rests lies perfectly still.
    const float way = next->Value - last.Value;
    // A tangent is a change per second, so the span and the weight turn it into a height: a slope
    // of 3 over 2 s with a weight of a third pulls 2 above the last key.
    return ScaleValue *
           (last.Value + Bezier(t, 0, TangentAt(i - 1, false) * span * out, way - TangentAt(i, true) * span * in, way));
}

float ClipInfo::Length() const {
    float length = 0;
    for (const CurveInfo& curve : CurveInfos) length = std::max(length, curve.Length());
    return length;
}
CurveInfo* ClipInfo::Find(std::string_view name) {
    // The first curve of that name counts, whichever object it belongs to. The pointer is good
    // only until curves are added or removed.
    const auto found = std::ranges::find(CurveInfos, name, &CurveInfo::NameKey);
    return found == CurveInfos.end() ? nullptr : &*found;
}
const ClipInfo& ClipInfo::Load(const std::string& name) {
    static const PerRun<std::map<std::string, ClipInfo>> clips;
    const auto found = clips->find(name);
    // A std::map doesn't move its entries when others are added, so references given out earlier
    // stay valid. When Read throws nothing is stored, and the next call tries again.
    return found != clips->end() ? found->second : clips->emplace(name, Read(name)).first->second;
}
