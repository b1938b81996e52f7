#pragma once
#include "definitions/Remote.h"
#include "foundation/PartOf.h"
#include "foundation/Terms.h"
#include "persistence/DateText.h"
#include "purchases/Offer.h"
#include "purchases/OfferPanel.h"

// The moment for some of them: the player, at just that level, picks up what lay under an obstacle.
void CallWhenClearing(int level, void (*call)());

// A gift that comes once, when the player has got so far. The server describes all of them in one document: whether
// they are there, for how long, what they cost and are worth. A gift that it doesn't describe isn't offered. Whoever
// has paid for one gets it as soon as it is described again.
//     static constexpr const char* Member = "BigEnergy_Pack"; // of the document
//     bool HoldsAll() const;                                  // that is to be in it
template <class T> class ServedGift : public Offer<T> {
public:
    int Limit() const {
        return Served().GetBool("open") && IsServed() && static_cast<const T*>(this)->HoldsAll() ? 1 : 0;
    }
    double Seconds() const { return Served().GetFloat("time_hour") * 3600.; }

protected:
    static Json Served() { return PartOf(RemoteConfig::Document("DuzarUdir_Pack"), T::Member); }
    static bool IsServed() {
        return Served().GetInt("payID") > 0 && Served().GetString("Pack_id").starts_with(T::row.pack);
    }
    static PremiumCurrencyPackDefinition PackWith(std::vector<RewardItem> goods) {
        return {.SaveID = Served().GetString("Pack_id"),
                .OrvelID = Text::Of(Served().GetInt("payID")),
                .Cost = Served().GetFloat("price"),
                .BundleItems = std::move(goods)};
    }
    OfferLook LookOf(const char* title, const char* text = nullptr) const {
        return {.title = Say(title),
                .text = text ? Say(text) : "",
                .hero = T::row.picture,
                .scenery = T::row.scenery,
                .value = ValueStar::Times(Served().GetFloat("value")),
                .valueWords = ValueStar::Words(),
                .time = this->Time()};
    }
    // As their streams keep it: whether it has begun, and until when.
    template <class Archive> void SaveTime(Archive& archive) {
        bool hasBegun = this->end != DateTime();
        archive(hasBegun);
        SaveAsText(archive, this->end);
        HadBegun(hasBegun);
    }
    // One whose end can't be read is long over, and doesn't begin anew.
    void HadBegun(bool hadBegun) {
        if (hadBegun && this->end == DateTime()) this->end = DateTime::FromUnixSeconds(0);
    }
};
