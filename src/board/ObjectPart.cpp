/*
 * Registers the kinds of parts and answers which of them belong to a thing, found by C++ type, by
 * kind or by saved record, in registry order.
 */
#include "board/ObjectPart.h"

void ObjectParts::Enter(Entry entry) {
    // One type under two names would make the lookup by type ambiguous, so it is refused before
    // anything is changed.
    for (const auto& [name, other] : all)
        if (*other.type == *entry.type) throw std::logic_error(name + " is entered again as " + entry.name);
    entry.place = int(all.end() - all.begin());
    all.Enter(entry.name, entry);
    // Lists made earlier don't know the new entry.
    ofKinds->clear();
}

const ObjectParts::Entry& ObjectParts::Of(const std::type_info& type) {
    for (const auto& [name, entry] : all)
        if (*entry.type == type) return entry;
    throw std::logic_error(std::string("no folder has entered the part ") + type.name());
}
const std::vector<const ObjectParts::Entry*>& ObjectParts::Of(const MatchObjectDefinition& kind) {
    // An empty list is stored too, so a kind without parts is tested only once.
    const auto [found, isNew] = ofKinds->try_emplace(&kind);
    if (isNew)
        for (const auto& [name, entry] : all)
            if (entry.ofKind && entry.ofKind(kind)) found->second.push_back(&entry);
    return found->second;
}
std::vector<const ObjectParts::Entry*> ObjectParts::Of(const SaveData_DrawnObject& record) {
    std::vector<const Entry*> found;
    for (const auto& [name, entry] : all)
        if (entry.inRecord && entry.inRecord(record)) found.push_back(&entry);
    return found;
}
