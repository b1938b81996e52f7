/*
 * Turns a pack into the text that travels with an order, and such a text back into a pack. Write
 * reads its own text again before it returns it, so a change to the form has to be made in both
 * functions.
 */
#include "purchases/PayLoadData.h"

namespace {
using Pack = PremiumCurrencyPackDefinition;
// The place in this list is the area's number in the text, while Write puts the enum's own value
// there. Where the two disagree, Write's check refuses the pack.
constexpr RewardTargetType Areas[] = {RewardTargetType::Garden, RewardTargetType::Level, RewardTargetType::Zoo,
                                      RewardTargetType::NpcEvent};

// Goods that name no area are for the garden.
std::vector<BundleItem> GoodsOf(const Pack& pack) {
    std::vector<BundleItem> goods = pack.BundleItems;
    for (BundleItem& item : goods) item.Target = item.Target.value_or(RewardTargetType::Garden);
    return goods;
}
// "name,kind,count,area", or "name,count,area" as gifts are written. The kind says nothing that the name doesn't.
std::optional<BundleItem> ReadItem(std::string_view text, std::size_t size) {
    const auto fields = Text::Split(text, ',');
    if (fields.size() != size) return {};
    // A negative number becomes a huge one here and ends in the garden, like any other unknown
    // area.
    const auto area = std::size_t(ConvertExtensions::Int(fields[size - 1]));
    // Counted from the end, both forms agree: "energy,0,150,0" and "energy,150,0" give 150.
    const BundleItem item(std::string(fields[0]), ConvertExtensions::Int(fields[size - 2]),
                          area < std::size(Areas) ? Areas[area] : RewardTargetType::Garden);
    return item && item.Num > 0 ? std::optional(item) : std::nullopt;
}
} // namespace

std::string PayLoadData::Write(const Pack& pack) {
    std::string text = pack.SaveID + "," + Text::Of(pack.NumberOfGems) + "," + Text::Of(pack.Cost);
    const std::vector<BundleItem> goods = GoodsOf(pack);
    // Stands before the first item, and ";" before each later one. A pack without goods gets
    // neither, and Read takes the head alone.
    const char* before = ":b:";
    for (const BundleItem& item : goods)
        text += std::exchange(before, ";") + item.PrefabName + ",0," + Text::Of(item.Num) + "," +
                Text::Of(int(*item.Target));
    // A name that contains a separator comes back changed or not at all, and so gives an empty
    // text. The cost isn't compared.
    const auto back = Read(pack.PayID(), text);
    const bool isWhole = back && pack.PayID() > 0 && !pack.SaveID.empty() && back->SaveID == pack.SaveID &&
                         back->NumberOfGems == pack.NumberOfGems && back->BundleItems == goods;
    return isWhole && text.find('|') == text.npos ? text : "";
}

std::optional<Pack> PayLoadData::Read(int payID, std::string_view text) {
    const auto pieces = Text::Split(text, ':');
    const auto head = Text::Split(pieces[0], ',');
    if (head.size() != 3 || (pieces.size() != 1 && pieces.size() != 3)) return {};
    Pack pack;
    // The catalogue's row is just the base: gems, cost and goods are overwritten with those of the
    // text.
    if (const Pack* known = Pack::GetPackBySaveID(std::string(head[0]))) pack = *known;
    pack.SaveID = head[0];
    pack.OrvelID = Text::Of(payID);
    pack.NumberOfGems = std::max(0, ConvertExtensions::Int(head[1]));
    pack.Cost = ConvertExtensions::Float(head[2]);
    pack.BundleItems.clear();
    // With an unknown letter the pack comes back without goods.
    if (pieces.size() == 1 || (pieces[1] != "b" && pieces[1] != "g")) return pack;
    const std::size_t fields = pieces[1] == "b" ? 4 : 3;
    for (const std::string_view entry : Text::Split(pieces[2], ';'))
        if (auto item = ReadItem(entry, fields)) pack.BundleItems.push_back(std::move(*item));
    return pack;
}
