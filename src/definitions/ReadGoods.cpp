/*
 * Turns the written forms of goods into RewardItems, and those back into text or JSON. ReadGoods
 * passes texts to ReadText, which comes back to ReadGoods if the text holds a document, and
 * otherwise tells the forms apart by the first colon and comma. What is read goes through Add,
 * which drops entries without a name or a positive count.
 */
#include "definitions/ReadGoods.h"
#include "foundation/Convert.h"

namespace {
std::optional<RewardTargetType> AreaCalled(std::string_view word) {
    // An unknown word gives no area instead of a default one, so that ReadOne can go on to the
    // next part.
    if (Text::SameLetters(word, "event")) return RewardTargetType::Level;
    return EnumNames<RewardTargetType>::Find(word, true);
}
// A name, a count, and perhaps an area; some write between them where it comes from.
RewardItem ReadOne(std::string_view text, char mark) {
    const auto parts = Text::Split(text, mark);
    if (parts.size() < 2) return {};
    RewardItem item(std::string(Text::Trim(parts[0])), ConvertExtensions::Int(parts[1]));
    // Stops at the first part that names an area: in "gems,100,mail,Zoo" it passes over "mail" and
    // takes Zoo.
    for (std::size_t i = 2; i < parts.size() && !item.Target; ++i) item.Target = AreaCalled(Text::Trim(parts[i]));
    return item;
}
void Add(std::vector<RewardItem>& goods, RewardItem item) {
    if (item && item.Num > 0) goods.push_back(std::move(item));
}
std::vector<RewardItem> ReadText(const std::string& text) {
    if (const std::string_view inside = Text::Trim(text); inside.starts_with('[') || inside.starts_with('{')) {
        Json document;
        ConvertExtensions::TryDeserializeObject(inside, document);
        return ReadGoods(document);
    }
    std::vector<RewardItem> goods;
    const auto add = [&](std::string_view entries, char between, char within) {
        for (const std::string_view entry : Text::Split(entries, between)) Add(goods, ReadOne(entry, within));
    };
    // "gems:100,CH_NPC:2" has its colon at 4 and its comma at 8, so commas part the entries. In
    // "mail,:gems,100" the comma comes first, so what stands before the colon is a head.
    // "gems:100" has no comma; npos is greater than 4, which leads to the last form, too.
    const std::size_t colon = text.find(':');
    if (colon == text.npos)
        add(text, ';', ',');
    else if (text.find(',') < colon) { // before it stands where all of them come from, and where they go
        add(std::string_view(text).substr(colon + 1), ';', ',');
        const auto area = AreaCalled(Text::Trim(Text::Split(std::string_view(text).substr(0, colon), ',')[1]));
        // The area in the head is only for entries without their own:
        // "mail,Zoo:gems,100;CH_NPC,2,Garden" sends the gems to Zoo and leaves the other in
        // Garden.
        for (RewardItem& item : goods)
            if (!item.Target) item.Target = area;
    } else
        add(text, ',', ':');
    return goods;
}
} // namespace

std::vector<RewardItem> ReadGoods(const Json& list) {
    if (list.IsText()) return ReadText(list.ToText());
    std::vector<RewardItem> goods;
    const auto add = [&](const Json& entry) {
        Add(goods, entry.IsObject() ? RewardItem(entry.GetString("name"), entry.GetInt("num", 1),
                                                 AreaCalled(entry.GetString("target")))
                                    : ReadOne(entry.ToText(), ','));
    };
    // Must come before the loops: a single reward is an object, too, and its "name" and "num"
    // would be read as two entries.
    if (list.Find("name")) {
        add(list);
        return goods;
    }
    for (const Json& entry : list.Items()) add(entry);
    for (const auto& [name, entry] : list.Members()) add(entry);
    return goods;
}

std::vector<RewardItem> DrawGoods(const Json& row, const std::string& member, const std::string& reader) {
    std::vector<RewardItem> goods;
    for (const char* number : {"1", "2", "3"}) {
        const std::string text = row.GetString(member + number);
        RewardItem item = DefinitionUtils::TryParseSplitReward(text);
        // Told here because Add drops such an item silently. The log gets the text as it was
        // written, not the name that was drawn.
        if (item && item.Num < 1) Log::Error(reader + " error! " + text);
        Add(goods, std::move(item));
    }
    return goods;
}

std::string WriteGoods(const std::vector<RewardItem>& goods, const std::string& source) {
    // The comma before the colon is written even without a source, because ReadText knows the head
    // by it.
    std::string text = source + ",:";
    for (const RewardItem& item : goods) {
        if (&item != &goods.front()) text += ';';
        text += item.PrefabName + "," + Text::Of(item.Num);
        // An area needs the place of the source before it, even an empty one: "gems,100,,Zoo".
        if (item.Target || !source.empty()) text += "," + source;
        if (item.Target) text += "," + std::string(EnumNames<RewardTargetType>::Of(*item.Target));
    }
    return text;
}

Json WriteGoodsList(const std::optional<std::vector<RewardItem>>& goods, const std::string& source) {
    if (!goods) return {};
    Json::List list;
    for (const RewardItem& item : *goods) {
        Json entry(Json::Object{{"name", item.PrefabName}, {"num", item.Num}});
        if (!source.empty()) entry.Set("source", source);
        if (item.Target) entry.Set("target", EnumNames<RewardTargetType>::Of(*item.Target));
        list.push_back(std::move(entry));
    }
    return list;
}
