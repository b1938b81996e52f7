#pragma once
#include "engine/Pch.h"
#include "engine/Registry.h"

class DrawnObject;
class MatchObjectDefinition;
struct SaveData_DrawnObject;
struct Tint;

// What a thing on the board can do beyond standing, being dragged and merging: a plant grows, a castle eats, a chest
// carries its treasure. It is a component of the thing, with Awake, Start and OnDestroy like any other; for the rest
// the thing asks it, and for nothing while it sleeps:
//
//     class Nest : public ObjectPart { // lays an egg a minute
//         void UpdateObject() override { ... }
//         bool KeepsAwake() const override { return eggs < 3; }
//         bool Tapped() override { ... }
//     };
//     ObjectParts::Enter<Nest>("nest", [](const MatchObjectDefinition& kind) { return kind.Template == "NS_A"; });
//
//     if (const Ref<Nest> nest = thing.Part<Nest>()) ...
//     for (const auto& nest : DrawnObject::GetAllParts<Nest>()) ...
class ObjectPart : public Component {
public:
    DrawnObject& Thing() const { return *thing; }

    // ---- What happens to the thing
    virtual bool Tapped() { return false; } // true: it took the tap, and no part after it hears of it
    virtual void Dragged(bool on) {}        // the finger begins to drag it, or lets go
    virtual void Placed() {}                // it came to rest on the place that it occupies now
    virtual void Removed() {}               // it left the board, for its DeathReason(); not when the level ends

    // ---- Its part of a frame. A thing at rest sleeps as soon as no part keeps it awake. A tap that was taken, a new
    // part, a change of its state and Thing().WakeUp() wake it.
    virtual void UpdateObject() {}
    virtual bool KeepsAwake() const { return false; }

    // ---- What the thing, or the board, wants to know
    virtual void Tinge(Tint& tint) const {} // what colours it, until the next RefreshLook()
    virtual bool MaySelect() const { return true; }
    virtual bool MayMerge() const { return true; } // others with it, where it stands: a house or a rock says no
    virtual bool ShouldSave() const { return true; }
    virtual bool IsNail() const { return false; } // closes off the land behind it
    // What is made of something that is dropped onto it, other than merging: a castle eats, a building collects.
    virtual bool CanBeFedWith(const DrawnObject& food) const { return false; }
    virtual void BeFedWith(DrawnObject& food) {}
    // Whom it could help when dropped onto them; they shine while it is dragged.
    virtual std::vector<Ref<DrawnObject>> FindBoostTargets() const { return {}; }

    // ---- Its share of what is saved. ApplyRecord comes before Start, and takes the share out: whatever is left of a
    // record is kept, and saved again as it came, for the part that will know it.
    virtual void FillRecord(SaveData_DrawnObject& record) const {}
    virtual void ApplyRecord(SaveData_DrawnObject& record) {}

private:
    friend class DrawnObject;
    Ref<DrawnObject> thing;
    std::string_view name;
};

// All parts that there are. Each folder enters its own when the game starts, and every thing asks its parts in the
// order in which they were entered.
class ObjectParts {
public:
    using OfKind = std::function<bool(const MatchObjectDefinition&)>;
    using InRecord = std::function<bool(const SaveData_DrawnObject&)>;

    // Things of the kinds for which the first test holds are made with it; one that comes from a record gets it if the
    // second holds. Any other gets it by thing.Add<T>().
    template <class T> static void Enter(std::string name, OfKind ofKind = {}, InRecord inRecord = {}) {
        static_assert(std::is_same_v<decltype(&T::Update), void (Component::*)()>, "its frame is UpdateObject");
        Enter({std::move(name), &typeid(T), std::move(ofKind), std::move(inRecord),
               [](Object& thing) -> ObjectPart& { return thing.Add<T>(); }});
    }

private:
    friend class DrawnObject;
    struct Entry {
        std::string name;
        const std::type_info* type;
        OfKind ofKind;
        InRecord inRecord;
        ObjectPart& (*make)(Object&);
        int place = 0;
    };
    inline static const Registry<Entry> all{"parts of things"};
    // Decided once for each kind, as there are thousands of things.
    inline static const PerRun<std::unordered_map<const MatchObjectDefinition*, std::vector<const Entry*>>> ofKinds;
    static void Enter(Entry entry);
    static const Entry& Of(const std::type_info& type);
    static const std::vector<const Entry*>& Of(const MatchObjectDefinition& kind);
    static std::vector<const Entry*> Of(const SaveData_DrawnObject& record);
};
