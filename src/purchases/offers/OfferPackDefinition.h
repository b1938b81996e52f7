#pragma once
#include "definitions/Catalogue.h"
#include "definitions/Conditions.h"

// A pack that is offered when something has happened: what must hold before, how long it stays, and what it holds.
struct OfferPackDefinition {
    std::string Uid;
    std::string Field; // "main", "main_zoo" or "event": where it is offered; anything else: everywhere
    std::string KeyName, KeyMain, OfferIcon, Hero;
    std::string SaleDef_Type, SaleDef_Value; // "Value" 3, "More" 110
    int Limit = 0;                           // so often it can be bought; 0: as often as he likes
    int Duration = 0;                        // seconds; 0: for ever
    std::vector<GiftReward> Rewards;
    bool isDeleted = false; // it begins no more; whoever has it keeps it
    bool isGone = false;    // as if it had never been in the sheet

    std::span<const Conditions::Pair> GetConditions() const;
    bool HasCondition(std::string_view name, std::string_view target) const;
    // What the store sells.
    PremiumCurrencyPackDefinition PremiumPackDefinition() const;

    // The server changes some of it for a while.
    void TryOverrideData(const Json& changes);

    static constexpr SheetInfo Sheet{.name = "Offers", .required = false};
    const std::string& Key() const { return Uid; }
    void Read(const SheetRow& cell);
    static void AfterLoad();

private:
    struct Column;
    static const Column columns[];
    std::string PayID, GooglePlayID;
    std::array<Conditions::Pair, 4> conditions;
};

// The document "offerpack": packs that are changed or taken out, from one day to another.
class OfferOverride : public Singleton<OfferOverride> {
public:
    static void Parse(const Json& document);
    static void Apply();

private:
    Json document;
};
