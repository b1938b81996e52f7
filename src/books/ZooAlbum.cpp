/*
 * Works out which animals of the zoo can be brought together and starts their merge; it also sells
 * new ones. GroupOf turns the number of a kind into the size of its next merge, and Merge hands
 * that size to a routine on the current board. The routine takes time, so it asks for itself who
 * can come, once at its start and once after the camera's flight.
 */
#include "books/ZooAlbum.h"
#include "board/Board.h"
#include "board/CameraManager.h"
#include "board/DrawnObject.h"
#include "board/PossibleMerge.h"
#include "definitions/DiscoveryChain.h"
#include "definitions/EconTypes.h"
#include "definitions/MatchObjectDefinition.h"
#include "definitions/Rewards.h"
#include "engine/Routine.h"
#include "foundation/Game.h"
#include "hud/MainScreen.h"
#include "motion/Effects.h"
#include "persistence/Commit.h"
#include "persistence/Prefs.h"
#include "zoo/ZooSystem.h"

using ZooAlbum::Kind;

namespace {
constexpr const char* OnlyInFivesKey = "ignore3to1";
constexpr float CameraSpeed = 0.05f;

// Those that can go now: nobody holds them, and they are on no way.
std::vector<Ref<DrawnObject>> WhoCanCome(Kind animal) {
    std::vector<Ref<DrawnObject>> all = ZooSystem::GetAnimalObjectCountInScene(*animal);
    std::erase_if(all, [](const Ref<DrawnObject>& one) { return !PossibleMerge::MayMerge(*one); });
    return all;
}
// The last of the first count animals leads: with five it is the one at index 4. While the camera
// flies the player can hold or merge some of them, so the group is gathered anew after the wait
// instead of being kept.
Routine BringTogether(Kind animal, std::size_t count) {
    std::vector<Ref<DrawnObject>> group = WhoCanCome(animal);
    if (group.size() < count) co_return;
    const Ref<DrawnObject> leader = group[count - 1];
    CameraManager::Instance().SwoopTo(leader->Position2D(), {}, CameraSpeed);
    co_await Seconds{0.5f};
    group = WhoCanCome(animal);
    // Erasing the leader also tells whether he can still come. Of the others count - 1 stay, four
    // for a merge of five, since he must not be in the list that he merges with.
    if (group.size() < count || std::erase(group, leader) == 0) co_return;
    group.resize(count - 1);
    leader->MergeWith(group);
}
} // namespace

std::vector<Kind> ZooAlbum::Families() {
    std::vector<Kind> all;
    for (const Kind animal : ZooSystem::GetAllAnimalIgnorePack())
        if (ZooSystem::IsMinLevel(*animal)) all.push_back(animal);
    // In descending order true comes before false, so the met come first, and the rarer first
    // among both; equals keep their order.
    std::ranges::stable_sort(all, std::greater{}, [](Kind animal) {
        return std::pair(IsMet(animal), ZooSystem::GetRarilityByAnimal(*animal));
    });
    return all;
}
bool ZooAlbum::IsMet(Kind animal) {
    return DiscoveryChain::IsDiscoveredBreed(animal->EnglishChainName());
}
int ZooAlbum::CountOf(Kind family) {
    int all = 0;
    for (const Kind animal : DiscoveryChain::GetChainListByKeyChain(family->EnglishChainName()))
        all += ZooSystem::GetAnimalCountInScene(*animal);
    return all;
}

int ZooAlbum::GroupOf(Kind animal) {
    // Seven give 5; four give 3, or 0 when only fives may go. The grown up count as none, whatever
    // their number.
    const int count = ZooSystem::IsMaxLevel(*animal) ? 0 : ZooSystem::GetAnimalCountInScene(*animal);
    return count >= 5 ? 5 : count >= 3 && !OnlyInFives() ? 3 : 0;
}
bool ZooAlbum::HasGroup(Kind family) {
    return IsMet(family) && std::ranges::any_of(DiscoveryChain::GetChainListByKeyChain(family->EnglishChainName()),
                                                [](Kind animal) { return GroupOf(animal) > 0; });
}
bool ZooAlbum::HasGroup() {
    return std::ranges::any_of(ZooSystem::GetAllAnimalIgnorePack(),
                               [](Kind animal) { return GroupOf(animal) > 0 && IsMet(animal); });
}
bool ZooAlbum::OnlyInFives() {
    return LocalCachePrefs::Instance().GetBool(OnlyInFivesKey);
}
void ZooAlbum::SetOnlyInFives(bool on) {
    LocalCachePrefs::Instance().SetBool(OnlyInFivesKey, on);
    AutoCommit::Soon();
    MainScreen::Refresh();
}

void ZooAlbum::Merge(Kind animal) {
    const int count = GroupOf(animal);
    if (const Ref<Board> board = Board::Current(); board && count > 0)
        board->StartRoutine(BringTogether(animal, std::size_t(count)));
}
bool ZooAlbum::Buy(Kind animal) {
    if (!animal->ExchangePrice || !animal->ExchangePrice.Charge(EnumEconSpendType::BUY_ITEM, animal)) return false;
    if (!Game::InAnZooArea())
        Rewards::Owe({animal->PrefabName, 1, RewardTargetType::Zoo});
    else if (const auto bought = DrawnObject::CreateInFreeCell(
                 animal->PrefabName, {.particles = ParticleSystemConfig::DrawnObjectCreatePos})) {
        bought->MainInitialization(); // it counts at once
        CameraManager::Instance().SwoopTo(bought->TargetMetaCell().Center(), {}, CameraSpeed);
    }
    // Only after both the payment and the animal, or the debt of one, so that they are saved
    // together.
    Commit();
    MainScreen::Refresh();
    return true;
}
