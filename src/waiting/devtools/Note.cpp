#include "waiting/devtools/Note.h"
#include "engine/Text.h"
#include "foundation/Convert.h"
#include <pugixml.hpp>
#include <sstream>

namespace {
std::string Join(const std::vector<std::string>& tags, const char* between) {
    std::string all;
    for (const std::string& tag : tags) all += (all.empty() ? "" : between) + tag;
    return all;
}
// Under their names, in both directions.
template <class Its, class Each> void Attributes(Its& note, Each each) {
    each("expanded", note.expanded);
    each("height", note.height);
    each("icon", note.iconPath);
    each("lockHeight", note.lockHeight);
    each("managerHeight", note.managerHeight);
    each("managerScrollPosX", note.managerScrollPos.x);
    each("managerScrollPosY", note.managerScrollPos.y);
    each("scrollPosX", note.scrollPos.x);
    each("scrollPosY", note.scrollPos.y);
    each("wordWrap", note.wordWrap);
}
} // namespace

std::string Note::title() const {
    return (isPrefab ? "Prefab: " : "") + GetObject().Name();
}
std::string Note::tagsStr() const {
    return Join(tags, "; ");
}
int Note::instanceID() const {
    static const PerRun<int> last;
    if (_instanceID == 0) _instanceID = ++*last;
    return _instanceID;
}

std::string Note::GetNode() const {
    pugi::xml_document document;
    pugi::xml_node node = document.append_child("Note");
    node.append_attribute("id") = instanceID();
    Attributes(*this, [&]<class T>(const char* name, const T& value) {
        if constexpr (std::is_same_v<T, bool>)
            node.append_attribute(name) = value ? "True" : "False";
        else if constexpr (std::is_same_v<T, float>)
            node.append_attribute(name) = Text::Of(value).c_str();
        else
            node.append_attribute(name) = value.c_str();
    });
    node.append_attribute("tags") = Join(tags, ";").c_str();
    node.append_child(pugi::node_cdata).set_value(text.c_str());
    std::ostringstream written;
    node.print(written, "", pugi::format_raw);
    return written.str();
}
// What can't be read is 0, or not so. Without tags there is one, which is empty.
void Note::SetNode(const std::string& element) {
    pugi::xml_document document;
    if (const auto read = document.load_string(element.c_str()); !read) throw std::invalid_argument(read.description());
    const pugi::xml_node node = document.child("Note");
    text = node.text().get();
    Attributes(*this, [&]<class T>(const char* name, T& value) {
        const std::string written = node.attribute(name).value();
        if constexpr (std::is_same_v<T, bool>)
            value = written == "True";
        else if constexpr (std::is_same_v<T, float>)
            value = ConvertExtensions::Float(written);
        else
            value = written;
    });
    tags.clear();
    for (const std::string_view tag : Text::Split(node.attribute("tags").value(), ';')) tags.emplace_back(tag);
}
