#pragma once
#include "board/ObjectPart.h"
#include "engine/Hook.h"

enum class NPCStateID : std::int32_t { Idle, Work, Relax };

// A neighbour at home: asks for something, waits for it, is content for a while, and thinks of something else. What it
// is that he asks for is up to whoever keeps the orders.
class NPCObject : public ObjectPart {
public:
    NPCStateID NPCState() const { return state; }
    // Relax: he is content, and idle again by himself after a while.
    void SetNPCState(NPCStateID to);

    enum class OrderLook : std::uint8_t { Wanted, CanMake, Making, Finished };
    struct Order {
        std::string what; // a thing
        OrderLook look = OrderLook::Wanted;
    };
    inline static const Hook<std::optional<Order>(const NPCObject&)> OrderOf{
        [](const NPCObject&) { return std::optional<Order>(); }};
    // He was tapped, and isn't resting.
    inline static PerRun<Signal<NPCObject&>> OnAsked;
    // One of a neighbour's pictures, "NPC_A", "NPC_A_Dialog" or "NPC_A_Icon", in the clothes that he wears now.
    inline static const Hook<std::string(const std::string& picture)> SkinOf{
        [](const std::string& picture) { return picture; }};
    void PutOnSkin();

    // ---- Finding them, at home
    static Ref<NPCObject> TryGetNPC(const std::string& name);
    static std::string GetNpcRandomList(); // the name of any; "NPC_A" when there is none
    // The one who is to be found next; none when all are there.
    static const MatchObjectDefinition* GetRecentCollectNpcDefinition();

    static bool IsOf(const MatchObjectDefinition& kind);
    void Start() override;
    bool Tapped() override;
    void UpdateObject() override;
    bool KeepsAwake() const override { return state == NPCStateID::Relax; }

private:
    NPCStateID state = NPCStateID::Idle;
    float relax = 0; // seconds of play
};
