#pragma once
#include "engine/Pch.h"

// One element of an XML text: its attributes, its own words, and the elements inside it.
struct XmlDataItem {
    std::string Name;
    std::string Text; // the last words that stand in it directly
    std::vector<std::pair<std::string, std::string>> Attributes;
    std::vector<XmlDataItem> DataItems; // in the order of the text

    // None when there is none of that name.
    const XmlDataItem* GetFirstElementWithName(std::string_view name) const;
    std::vector<const XmlDataItem*> GetElementsWithName(std::string_view name) const;

    const std::string* Attribute(std::string_view name) const;
    // 0 for a missing one. Throws when it is no number.
    int AttributeInt32(std::string_view name) const;
    static int ToInt32(std::string_view text);
};

// An XML text, read whole: a map, a tileset. What is wrong with it is thrown as a runtime_error.
class LoadedXmlData {
public:
    // From memory.
    static LoadedXmlData Create(std::string content);
    explicit LoadedXmlData(const std::filesystem::path& file, bool isEncry = false);

    // Holds the outermost elements; it has no name itself.
    const XmlDataItem& Data() const { return data; }
    // The text itself, deciphered.
    const std::string& Content() const { return content; }

private:
    LoadedXmlData() = default;
    void Parse();
    std::string content;
    XmlDataItem data;
};
