#include "board/ObjectPart.h"

struct ObjectParts::List {
    std::deque<Entry> entries;
    // Decided once for each kind, as there are thousands of things.
    std::unordered_map<const MatchObjectDefinition*, std::vector<const Entry*>> ofKind;
};
constinit const PerRun<ObjectParts::List> ObjectParts::list;

void ObjectParts::Enter(Entry entry) {
    for (const Entry& other : list->entries)
        if (other.name == entry.name || *other.type == *entry.type)
            throw std::logic_error("parts of things: " + entry.name + " is entered twice");
    entry.place = int(list->entries.size());
    list->entries.push_back(std::move(entry));
    list->ofKind.clear();
}

const ObjectParts::Entry& ObjectParts::Of(const std::type_info& type) {
    for (const Entry& entry : list->entries)
        if (*entry.type == type) return entry;
    throw std::logic_error(std::string("parts of things: nobody entered ") + type.name());
}
const std::vector<const ObjectParts::Entry*>& ObjectParts::Of(const MatchObjectDefinition& kind) {
    const auto [found, isNew] = list->ofKind.try_emplace(&kind);
    if (isNew)
        for (const Entry& entry : list->entries)
            if (entry.ofKind && entry.ofKind(kind)) found->second.push_back(&entry);
    return found->second;
}
std::vector<const ObjectParts::Entry*> ObjectParts::Of(const SaveData_DrawnObject& record) {
    std::vector<const Entry*> found;
    for (const Entry& entry : list->entries)
        if (entry.inRecord && entry.inRecord(record)) found.push_back(&entry);
    return found;
}
