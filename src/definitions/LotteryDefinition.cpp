/*
 * Reads the lottery's prizes from the sheet and lets a remote document replace them whole, one by
 * one, in the same table.
 */
#include "definitions/LotteryDefinition.h"
#include "definitions/Remote.h"

void LotteryDefinition::Read(const SheetRow& cell) {
    cell("Uid", Uid);
    cell("Reward", Reward);
    cell("IsMain", IsMain);
    for (std::size_t i = 0; i < Weights.size(); ++i) cell("Weights_" + std::to_string(i + 1), Weights[i]);
    cell("Counter", Counter);
}

// "energy,weight,weight,weight,weight", by the prizes' numbers.
bool LotteryDefinition::TryChangeLotterysByRemoteConfig() {
    bool changed = false;
    int number = 0;
    for (const Json& item : RemoteConfig::Document("lottery").Items()) {
        const std::string text = item.ToText();
        const auto parts = Text::Split(text, ',');
        LotteryDefinition prize;
        // The number rises before the checks, so a bad item still uses up its place: if the second
        // of three can't be read, the third still goes to prize 3.
        prize.Uid = std::to_string(++number);
        // Fewer than five parts are passed over silently. Parts beyond the fifth are ignored, but
        // they must be numbers too.
        if (parts.size() < 1 + prize.Weights.size()) continue;
        if (!std::ranges::all_of(parts, [](auto part) { return Text::ToDecimal<float>(part).has_value(); })) {
            Log::Error("RemoteConfig lottery can't be read: " + text);
            continue;
        }
        prize.Reward = {"Energy", ConvertExtensions::Int(parts[0])};
        prize.IsMain = true;
        prize.Counter = 1;
        for (std::size_t i = 0; i < prize.Weights.size(); ++i)
            prize.Weights[i] = ConvertExtensions::Float(parts[i + 1]);
        changed |= Table<LotteryDefinition>::Replace(std::move(prize));
    }
    return changed;
}
