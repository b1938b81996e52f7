#pragma once
#include "engine/Hook.h"
#include "persistence/DateText.h"
#include "persistence/Stream.h"
#include "purchases/offers/OfferPackDefinition.h"

// Which packs are offered just now. Each begins when its conditions hold, shows itself, and hangs on the main screen
// until its time is over or it was bought as often as it can be; then it doesn't come again.
class OfferPackManager : public Singleton<OfferPackManager> {
public:
    static void Install();

    // Whatever may have let one begin. The name of what the player has made just now, if that is it.
    static void CheckOffer(const std::string& made = {});
    static bool IsRunning(const OfferPackDefinition& offer);
    // Its panel, if there is such an offer. Closed without buying, it goes on with the call.
    static bool Open(const std::string& id, std::function<void()> closed = {});
    // Some are shown elsewhere first.
    inline static const Hook<bool(const std::string& id)> MayBegin{[](const std::string&) { return true; }};

    struct OfferPackCollection {
        std::string id;
        int times = 0; // it was bought
        DateTime endTime;
        int sinceTimes = 0; // since it began
    };
    template <class Archive> void Fields(Archive& archive) {
        const int version = archive.Version(5);
        if (version < 1)
            throw StreamError("Unsupported save format (" + std::to_string(version) +
                              ") when loading: OfferPackManager");
        int count = int(collections.size());
        archive(count);
        if constexpr (Archive::Reads) collections.clear();
        for (int i = 0; i < count; ++i) {
            if constexpr (Archive::Reads) collections.emplace_back();
            OfferPackCollection& one = collections[std::size_t(i)];
            archive(one.id, one.times);
            SaveAsSeconds(archive, one.endTime);
            if (version > 1) archive(one.sinceTimes);
        }
        if (version > 1) archive.Array(curentOffer);
        if (version > 2) {
            std::array<bool, Marks> isSet{};
            for (int i = 0; i < Marks; ++i) isSet[i] = weekly[i] != DateTime();
            for (bool& one : isSet) archive(one);
            for (int i = 0; i < Marks; ++i)
                if (isSet[i]) SaveAsSeconds(archive, weekly[i]);
        }
        if (version > 4) archive(CompleteHero0DialogIcon);
    }

    // ---- Nothing uses it yet
    // Takes them out altogether: from the sheet, from those that run, and from what is remembered of them.
    static void DeletePack(const std::vector<std::string>& ids);

private:
    // When the two packs of the week were bought and seen last: 500 comes once a week, 330 on its other days.
    enum Mark : std::uint8_t { Bought500, Bought330, Seen500, Seen330, Marks };
    static void AddConditions();
    static void AddIcons();
    static void ShowAll();
    static void Ask(const std::string& id, std::string_view turn = "offers");
    static bool Give(class PaidPack& pack);
    OfferPackCollection* Find(const std::string& id);
    bool IsWeekly(const std::string& rhythm) const;
    void MarkWeekly(const OfferPackDefinition& offer, bool isBought);
    static DateTime LatestEnd(const OfferPackDefinition& offer);
    static bool IsCanBuy(const OfferPackDefinition& offer, const OfferPackCollection& collection);
    void Begin(const OfferPackDefinition& offer);
    void EndThoseThatAreOver();

    std::vector<OfferPackCollection> collections; // of all that ever began
    std::vector<std::string> curentOffer;         // that aren't over
    std::array<DateTime, Marks> weekly;
    std::string CompleteHero0DialogIcon = "NPC_C"; // who comes next
};
