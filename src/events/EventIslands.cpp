/*
 * Describes the event islands to the travel window and answers what the board and the building
 * sites ask about the event in play. Find turns an event into a card with its name, look, level
 * and end, or into nothing when there is no event to show. LookOf picks ground, things and clouds,
 * and the introduction to weekly events takes its clouds from there too. The answers look up the
 * event each time they are asked, so they follow when one event gives way to the next.
 */
#include "events/EventIslands.h"
#include "board/Board.h"
#include "board/GroundLook.h"
#include "events/QZEventManager.h"
#include "hud/UIPanel_Travel.h"
#include "objects/BuildSite.h"
#include "purchases/market/MarketManager.h"

namespace {
// An island that isn't there yet can be seen from afar.
std::optional<UIPanel_Travel::AreaInfo> Find(EventTypeID type) {
    // For a neighbour the next event counts, so the card can show an island before it opens; the
    // other kind shows just what its type has now.
    const QZEventDefinition* event =
        type == EventTypeID::Type_NpcEvnet ? QZEventManager::GetNextNpcEvent() : QZEventManager::Of(type);
    // Who may know of neighbours, but not go yet, hears of the first one at any time.
    if (!event && type == EventTypeID::Type_NpcEvnet && QZEventManager::AreNpcEventNoticeForPlayer())
        return UIPanel_Travel::AreaInfo{.levelId = "Level_Event_NPC_Cousin",
                                        .title = "window.navigation.islandcard.cousin.title",
                                        .desc = "window.navigation.islandcard.cousin.description",
                                        .look = {"Cell_Sand", {"EN2_A6", "EN2_A4", "NPC_S_Figure"}},
                                        .owed = RewardTargetType::NpcEvent,
                                        .level = QZEventManager::Instance().npcEventLevel};
    if (!event) return {};
    // Gifts are looked up under one name for neighbours' islands and another for the rest. They
    // change the sign on the card and nothing else.
    const bool hasGift = MarketManager::Instance().HasGiftIn(event->npcEvent ? "Event_NPC" : "Event");
    return UIPanel_Travel::AreaInfo{.levelId = event->level,
                                    .title = event->name,
                                    .desc = event->description,
                                    .look = LookOf(*event),
                                    .owed = event->npcEvent ? RewardTargetType::NpcEvent : RewardTargetType::Level,
                                    .level = event->npcEvent ? QZEventManager::Instance().npcEventLevel
                                                             : QZEventManager::OPEN_EVENT_LEVEL,
                                    .when = event->when,
                                    .sign = hasGift ? "icon_Market" : ""};
}
} // namespace

AreaLook LookOf(const QZEventDefinition& event) {
    // The tile set maps ordinary cells to those of the event. What stands in for grass gives the
    // island its ground; without an entry it stays grass.
    const auto ground = event.tileSet.find("Cell_Grass");
    // A copy, since the order is changed and the definition must stay as it is: A, B, C becomes B,
    // A, C.
    std::vector<std::string> things = event.noticeIcons;
    if (things.size() > 1) std::swap(things[0], things[1]); // the greatest in the middle
    // Who invites stands there himself.
    if (!event.roles.empty()) std::ranges::replace(things, event.bannerIcon, event.roles.front());
    AreaLook look{ground == event.tileSet.end() ? "Cell_Grass" : ground->second, things};
    // A ground without a row in the table keeps the clouds that the look has by default.
    if (const GroundLook* row = Table<GroundLook>::Find(look.ground)) look.clouds = row->clouds;
    return look;
}

void InstallEventIslands() {
    Board::LandSeeds->push_back([] {
        const QZEventDefinition* event = QZEventManager::Here();
        return event ? event->GetEventFindCellStart() : std::vector<std::pair<int, int>>();
    });
    BuildSite::EventPrice.Answer([](const MatchObjectDefinition& site) {
        const QZEventDefinition* event = QZEventManager::Here();
        // Away from an event there is no answer at all, which differs from a price of nothing.
        return event ? std::optional(event->GetBuildPrice(site)) : std::nullopt;
    });
    // The type is captured by value because the function is called long after this loop has ended.
    for (const EventTypeID type : {EventTypeID::Type1_ResourceCollection, EventTypeID::Type_NpcEvnet})
        UIPanel_Travel::AddArea([type] { return Find(type); });
}
