#pragma once
#include "engine/Log.h"
#include "foundation/EnumNames.h"
#include <deque>
#include <unordered_map>

// A table by key that keeps the order in which keys came. A key added twice is told and overwritten, and reading never
// fails: a missing key gives the value of the default key, if one was set, else the empty value.
template <class Key, class Value> class UberDictionary {
public:
    using Entry = std::pair<const Key, Value>;

    void Add(const Key& key, Value value) {
        if (ContainsKey(key)) Log::Error("key repeat error!!!!key:" + TextOf(key));
        Set(key, std::move(value));
    }
    // The same for whoever means to replace.
    Value& Set(const Key& key, Value value) {
        if (Value* known = Find(key)) return *known = std::move(value);
        // What comes after a removal takes the place that was left last.
        std::size_t place = entries.size();
        if (freed.empty())
            entries.emplace_back();
        else {
            place = freed.back();
            freed.pop_back();
        }
        places.emplace(key, place);
        return entries[place].emplace(key, std::move(value)).second;
    }
    bool Remove(const Key& key) {
        const auto found = places.find(key);
        if (found == places.end()) return false;
        entries[found->second].reset();
        freed.push_back(found->second);
        places.erase(found);
        return true;
    }
    void Clear() {
        entries.clear();
        freed.clear();
        places.clear();
    }

    Value* Find(const Key& key) {
        const auto found = places.find(key);
        return found == places.end() ? nullptr : &entries[found->second]->second;
    }
    const Value* Find(const Key& key) const { return const_cast<UberDictionary*>(this)->Find(key); }
    bool ContainsKey(const Key& key) const { return places.contains(key); }
    Value operator[](const Key& key) const {
        const Value* found = Find(key);
        if (!found && defaultKey) found = Find(*defaultKey);
        return found ? *found : Value();
    }
    void SetDefaultKey(Key key) { defaultKey = std::move(key); }
    std::size_t Count() const { return places.size(); }
    bool IsNullOrEmpty() const { return places.empty(); }

    // for (auto& [key, value] : table); nothing may be added or removed meanwhile.
    template <class Place> struct Walk {
        Place place, end;
        auto& operator*() const { return **place; }
        Walk& operator++() {
            ++place;
            return Skip();
        }
        Walk& Skip() {
            while (place != end && !*place) ++place;
            return *this;
        }
        bool operator==(const Walk& other) const { return place == other.place; }
    };
    auto begin() { return Walk{entries.begin(), entries.end()}.Skip(); }
    auto end() { return Walk{entries.end(), entries.end()}; }
    auto begin() const { return Walk{entries.begin(), entries.end()}.Skip(); }
    auto end() const { return Walk{entries.end(), entries.end()}; }

private:
    static std::string TextOf(const Key& key) {
        if constexpr (std::is_enum_v<Key>) {
            const std::string_view name = EnumNames<Key>::Of(key);
            return name.empty() ? Text::Of(std::int64_t(key)) : std::string(name);
        } else if constexpr (requires { Text::Of(key); })
            return Text::Of(key);
        else
            return key->ToString();
    }
    std::deque<std::optional<Entry>> entries; // values keep their place in memory
    std::vector<std::size_t> freed;
    std::unordered_map<Key, std::size_t> places;
    std::optional<Key> defaultKey;
};
