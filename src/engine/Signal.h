#pragma once
#include "engine/Guard.h"
#include "engine/Ref.h"
#include <algorithm>
#include <functional>
#include <memory>
#include <vector>

// An event: whoever connected hears of it, in the order of connection, from the list as it was when raised.
template <class... Args> class Signal {
public:
    using Handler = std::function<void(Args...)>;
    // Heard as long as the signal lives.
    int Connect(Handler handler) { return Add({++lastId, {}, false, std::move(handler)}); }
    // Heard as long as the owner lives.
    int Connect(Living& owner, Handler handler) {
        return Add({++lastId, Ref<Living>(owner), true, std::move(handler)});
    }
    void Disconnect(int id) {
        auto fresh = Copy();
        std::erase_if(*fresh, [&](const Entry& e) { return e.id == id; });
        entries = std::move(fresh);
    }
    void Raise(Args... args) const {
        auto heard = entries; // keeps list and handlers, even when a handler ends this signal
        if (!heard) return;
        for (const Entry& e : *heard)
            if (!e.owned || e.owner) try {
                    e.handler(args...);
                } catch (...) {
                    ReportError(e.handler.target_type(), "Signal");
                }
    }
    std::size_t Size() const { return entries ? entries->size() : 0; }
    // Whether anybody is there who would hear.
    bool Heard() const {
        return entries && std::ranges::any_of(*entries, [](const Entry& e) { return !e.Forgotten(); });
    }

private:
    struct Entry {
        int id;
        Ref<Living> owner;
        bool owned;
        Handler handler;
        bool Forgotten() const { return owned && !owner; }
    };
    using List = std::vector<Entry>;
    std::shared_ptr<List> Copy() const {
        auto fresh = std::make_shared<List>();
        if (!entries) return fresh;
        fresh->reserve(entries->size() + 1);
        for (const Entry& e : *entries)
            if (!e.Forgotten()) fresh->push_back(e);
        return fresh;
    }
    int Add(Entry entry) {
        const int id = entry.id;
        const bool raising = entries.use_count() > 1;
        if (!entries || raising)
            entries = Copy();
        else if (entries->size() == entries->capacity())
            std::erase_if(*entries, [](const Entry& e) { return e.Forgotten(); });
        entries->push_back(std::move(entry));
        return id;
    }
    std::shared_ptr<List> entries;
    int lastId = 0;
};
