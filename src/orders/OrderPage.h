#pragma once
#include "objects/TimedJob.h"

class NPCObject;
class OrderDefinition;
class QZBinaryReader;
class QZBinaryWriter;

enum class OrderStateID : std::uint8_t { Init, Make, Finished, Delete };

// What a neighbour at home asks for. The player has the goods for it in his warehouse, or pays gems for what is
// missing; then it is made, and handed out in front of the neighbour's house.
class OrderPage : public Living {
public:
    static constexpr int OrderPage_MaxNUmber = 6, FilmMinutes = 5;
    const std::string orderPrefabName, producerName;
    TimedJob make;

    OrderStateID State() const { return state; }
    const OrderDefinition* GetOrderDefinition() const;
    // None while he isn't there.
    Ref<NPCObject> GetProducter() const;

    bool IsPricesFull() const;
    bool IsReady() const;             // it is finished, or could be made now
    int GetLessPricesCrystal() const; // gems in place of the goods that are missing
    // False: something is missing still, or can't be paid.
    bool ToProduct(bool useGems);
    // The dish, beside its neighbour or close to another one, where the player looks. None: there is no room for it,
    // and it stays finished.
    Ref<DrawnObject> Receive(bool followIt, const Ref<DrawnObject>& closeTo = {});
    // For each order once a film takes some of the time.
    bool MayShorten() const;
    void SkipMinutes();

    // ---- All of them

    static std::vector<Ref<OrderPage>> OrderPages(); // by their neighbours
    static Ref<OrderPage> FindOrder(const NPCObject& npc);
    // What the player can do for them: "✓" fetch one, "!" have one made.
    static std::string Waiting();
    static std::optional<DateTime> NextEnd(); // of those that are being made
    // When nothing that the player has is enough for any order, the wind may bring him seeds.
    static void TryCreateBallon(WorldPoint at);

    // What the season knows nothing of any more is forgotten, unless it is being made; and what the game no longer has.
    // If that was paid for, it is done now.
    static void CheckOrderPagesFromData();
    static void Install();
    OrderPage(std::string order, std::string producer);

private:
    using List = std::vector<std::unique_ptr<OrderPage>>;
    static List& All();
    static void Save(QZBinaryWriter& writer);
    static void Load(QZBinaryReader& reader);
    static void ManagerUpdate();
    static void IncOrderPages();
    static std::vector<const OrderDefinition*> GetUnlockOrderDefinitions();
    void OnFinished();
    void Delete();
    OrderStateID state = OrderStateID::Init;
};
