/*
 * Turns an XML text into a plain tree of XmlDataItem, copying every string so that the parser's
 * document can go when Parse ends. Create and the constructor differ in where the text comes from;
 * both set content first and then call Parse. The lookups search the finished tree and return
 * pointers into it, which hold as long as the tree lives unchanged.
 */
#include "board/LoadedXmlData.h"
#include "board/UEncryptionUtil.h"
#include "engine/Files.h"
#include "engine/Text.h"
#include <pugixml.hpp>

namespace {
void Fill(XmlDataItem& item, pugi::xml_node node, int depth) {
    // The document itself is depth 0 and the outermost element 1, so 100 elements inside each
    // other pass and the next throws. This bounds the recursion.
    if (depth > 100) throw std::runtime_error("its elements stand too deep in each other");
    item.Name = node.name();
    item.Attributes.reserve(std::size_t(std::ranges::distance(node.attributes())));
    item.DataItems.reserve(std::size_t(std::ranges::distance(node.children())));
    for (const pugi::xml_attribute attribute : node.attributes())
        item.Attributes.emplace_back(attribute.name(), attribute.value());
    // Other kinds of nodes, such as CDATA, are passed over. Later words replace earlier ones:
    // <a>x<b/>y</a> leaves "y".
    for (const pugi::xml_node child : node.children())
        if (child.type() == pugi::node_element)
            Fill(item.DataItems.emplace_back(), child, depth + 1);
        else if (child.type() == pugi::node_pcdata)
            item.Text = child.value();
}
} // namespace

// Searches the direct children only, none that lie deeper.
const XmlDataItem* XmlDataItem::GetFirstElementWithName(std::string_view name) const {
    const auto found = std::ranges::find(DataItems, name, &XmlDataItem::Name);
    return found == DataItems.end() ? nullptr : &*found;
}
std::vector<const XmlDataItem*> XmlDataItem::GetElementsWithName(std::string_view name) const {
    std::vector<const XmlDataItem*> found;
    for (const XmlDataItem& item : DataItems)
        if (item.Name == name) found.push_back(&item);
    return found;
}

// Null means missing, which keeps it apart from an attribute that is there but empty.
const std::string* XmlDataItem::Attribute(std::string_view name) const {
    const auto found = std::ranges::find(Attributes, name, &std::pair<std::string, std::string>::first);
    return found == Attributes.end() ? nullptr : &found->second;
}
int XmlDataItem::AttributeInt32(std::string_view name) const {
    const std::string* value = Attribute(name);
    return value ? ToInt32(*value) : 0;
}
int XmlDataItem::ToInt32(std::string_view text) {
    if (const auto number = Text::ToWhole<int>(text)) return *number;
    throw std::runtime_error("\"" + std::string(text.substr(0, 20)) + "\" is no number");
}

LoadedXmlData LoadedXmlData::Create(std::string content) {
    LoadedXmlData made;
    made.content = std::move(content);
    made.Parse();
    return made;
}
LoadedXmlData::LoadedXmlData(const std::filesystem::path& file, bool isEncry) {
    if (!std::filesystem::exists(file))
        throw std::runtime_error("Could not find resource with name: " + file.filename().string());
    content = Files::Read(file);
    if (isEncry) content = UEncryptionUtil::Decrypt(content);
    Parse();
}
void LoadedXmlData::Parse() {
    pugi::xml_document document;
    const pugi::xml_parse_result result = document.load_buffer(content.data(), content.size());
    // A parser error without an offset above 0 is passed on without a place.
    if (!result)
        throw std::runtime_error(result.description() +
                                 (result.offset > 0 ? " at byte " + std::to_string(result.offset) : std::string()));
    Fill(data, document, 0);
}
