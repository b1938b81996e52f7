/*
 * Sells the premium lands and opens those that are bought. Install ties the functions here to the
 * hooks of the lands, to the toast, to the sellers and to the entry of an area. A purchase runs
 * from Offer through the panel to Billing, and comes back in Paid, which records the land and then
 * opens it. ShopSaveManager holds what is bought; the other functions ask it or the map and keep
 * no state of their own.
 */
#include "purchases/PremiumLands.h"
#include "board/Board.h"
#include "board/CameraManager.h"
#include "bridge/QZAnalyticsHelper.h"
#include "definitions/Currencies.h"
#include "definitions/FogDefinition.h"
#include "definitions/GoalManager.h"
#include "definitions/Remote.h"
#include "engine/Moments.h"
#include "engine/Sequence.h"
#include "fog/Component_FogArea.h"
#include "fog/PremiumLand.h"
#include "fog/PremiumLandFogManager.h"
#include "foundation/Game.h"
#include "foundation/Terms.h"
#include "motion/ParticleManager.h"
#include "purchases/Billing.h"
#include "purchases/PackSeller.h"
#include "purchases/ShopSaveManager.h"
#include "purchases/StorePrices.h"
#include "purchases/UIPanel_UnlockArea.h"
#include "ui/Toast.h"
#include "ui/UIManager.h"

namespace {
using Product = PremiumCurrencyPackDefinition;
constexpr int Count = 4; // in each area that has them

// Of the area that is played. What was bought while the player was elsewhere opens when he comes.
void OpenBought() {
    if (!Game::InAHomeArea() && !Game::InAnZooArea()) return;
    // Numbers begin at 1, as 0 means that an area is no premium land. Lands that were opened
    // earlier are opened again at each call.
    for (int number = 1; number <= Count; ++number)
        if (ShopSaveManager::Instance().IsBought(PremiumLand::Of(number).pack)) PremiumLand::Open(number);
}

// "window.island2.title", "window.zoopremiumland2.title"
std::string MessageOf(const Product& land) {
    // For the zoo both steps are needed: "window.zoopremiumland2.title" becomes
    // "window.zoo.island2.message".
    const std::string term = Text::Replace(land.Name, ".title", ".message");
    return Say(Text::Replace(term, ".zoopremiumland", ".zoo.island"));
}
FogGroupID FogOver(const PremiumLand& land) {
    // Compared by pack and not by number, because Celebrate knows nothing but the pack. NONE if no
    // fog on this map belongs to it.
    for (const Ref<Component_FogArea>& area : Component_FogArea::All())
        if (area->PremiumLand() && PremiumLand::Of(area->PremiumLand()).pack == land.pack) return area->Group();
    return FogGroupID::NONE;
}
// "Lv. 6", or a word where no level is asked for.
std::string WaitsFor(FogGroupID group) {
    // The levels are looked up for the home area alone; elsewhere the general words appear.
    const auto* row = Game::InAHomeArea() ? MainFogDefinition::GetDefinition(group) : nullptr;
    return row && row->Level > 0 ? Say("Script/ObjectLevelLabel_WithNumber_Short", std::to_string(row->Level))
                                 : Say("Obj/DuzarUdir/tips12");
}
bool Offer(const PremiumLand& land, bool isReady) {
    const Product* pack = Product::GetPackBySaveID(land.pack);
    // False is kept for a land without a row in the catalogue. A player who can't buy yet gets the
    // locked notice, and the answer is still true.
    if (!pack) return false;
    if (!Game::CanMakePurchase()) {
        Currencies::OnLocked->Raise();
        return true;
    }
    UIManager::OpenUIPanel<UIPanel_UnlockArea>({.title = Say(pack->Name),
                                                .text = MessageOf(*pack),
                                                .land = FogOver(land),
                                                .waitsFor = isReady ? "" : WaitsFor(FogOver(land)),
                                                .pack = *pack,
                                                .buy =
                                                    [pack] {
                                                        // Asked again at the tap, as the land may have
                                                        // become his while the panel was open; a second
                                                        // payment would bring gems instead of land.
                                                        if (!ShopSaveManager::Instance().IsBought(pack->SaveID))
                                                            Billing::TryMakePurchase(*pack);
                                                    }},
                                               UILayer::Popup);
    return true;
}
// Its name stands over it when the clouds have gone.
void Celebrate(const Product& land) {
    const Ref<Component_FogArea> area = Component_FogArea::Of(FogOver(PremiumLand{.pack = land.SaveID}));
    // No fog for it here, as when the player is in another area: then there is nothing to show.
    if (!area) return;
    constexpr float untilClear = 1.5f;
    const WorldPoint at = area->Position2D();
    CameraManager::Instance().SwoopTo(at);
    // Place and name are copied and the wait belongs to the board, since the fog area may be gone
    // when it ends.
    Tweens::After(*Board::Current(), untilClear,
                  [at, name = Say(land.Name)] { ParticleManager::Celebrate(at, name, ParticleManager::Bought); });
}
bool Paid(PaidPack& land) {
    // Paid a second time, for example from another device: the land can't be given twice, so he
    // gets gems.
    if (ShopSaveManager::Instance().IsBought(land.SaveID)) return land.GiveGems();
    // Recorded before OpenBought, which opens just what is recorded as bought. The mark follows at
    // once, as Give() isn't called here, and an order whose land is saved must count as delivered
    // even if a later step fails.
    ShopSaveManager::Instance().BuyLand(land.SaveID);
    land.isHandedOut = true;
    if (land.SaveID == "premium_land_4") QZAnalyticsHelper::AdjustEventTrack("land4_unlocked", {{"type", "bill"}});
    Celebrate(land);
    OpenBought();
    return true;
}
// Of the area that is played.
Ref<Component_FogArea> Cheapest() {
    if (!Game::CanMakePurchase() || (!Game::InAHomeArea() && !Game::InAnZooArea())) return {};
    Ref<Component_FogArea> best;
    float least = 0;
    for (const Ref<Component_FogArea>& area : Component_FogArea::All()) {
        const int number = area->PremiumLand();
        const Goal* goal = GoalManager::OfFog(area->Group());
        // Passes over fog that is no premium land, is already leaving or is covered, and land
        // whose goal is missing or not yet reached.
        if (!number || area->IsGoing() || PremiumLandFogManager::IsCovered(*area) || !goal ||
            !goal->TimesUpToStandard())
            continue;
        const Product* pack = Product::GetPackBySaveID(PremiumLand::Of(number).pack);
        // The least price counts only once there is a best; its first 0 would refuse every pack.
        // At equal prices the earlier one stays.
        if (!pack || (best && pack->Cost >= least)) continue;
        best = area;
        least = pack->Cost;
    }
    return best;
}
} // namespace

void PremiumLands::TrySearchAreaToPopup() {
    const Ref<Component_FogArea> land = Cheapest();
    if (!land) return;
    constexpr float near = 4, seconds = 0.3f;
    CameraManager::Instance().SwoopTo(land->Position2D());
    Tweens::New(*land).Append(*land, seconds, [from = CameraManager::Zoom()](Component_FogArea&, float t) {
        CameraManager::SetZoom(std::lerp(from, near, t));
    });
    // The tap waits 0.4 seconds, a little longer than the zoom of 0.3, so that the camera is close
    // when the land reacts.
    Tweens::After(*land, 0.4f, [land] { land->Tapped(); });
}

std::string PremiumLands::PremiumLand4ShowPrice() {
    constexpr const char* usual = "152"; // of the store
    const Json& info = RemoteConfig::Document("level_home_four");
    const std::string value = info["value"].ToText();
    // For another type the value is an amount and not a product: "300" is shown as 300. Without a
    // type it counts as a product of the store.
    if (info.GetString("type", "bill") != "bill") return Text::Of(ConvertExtensions::Int(value));
    const Product* land = Product::GetPackBySaveID("premium_land_4");
    // The catalogue's row goes first; the configured product serves when there is none.
    return StorePrices::GetBillingIdPrice(land ? *land : Product{.OrvelID = value.empty() ? usual : value});
}

void PremiumLands::Install() {
    Templates::Add<UIPanel_UnlockArea>();
    PremiumLand::PriceOf.Answer([](const PremiumLand& land) {
        const Product* pack = Product::GetPackBySaveID(land.pack);
        // No price is told as long as the player can't buy.
        return pack && Game::CanMakePurchase() ? StorePrices::GetBillingIdPrice(*pack) : std::string();
    });
    Toast::HasLandToBuy.Answer([] { return bool(Cheapest()); });
    // Both beginnings are needed, since "zoo_premium_land" doesn't begin with "premium_land".
    PackSeller::Add("premium land", {.owns =
                                         [](const Product& pack) {
                                             return pack.SaveID.starts_with("premium_land") ||
                                                    pack.SaveID.starts_with("zoo_premium_land");
                                         },
                                     .paid = Paid});
    PremiumLand::Offer.Answer(Offer);
    PremiumLand::IsBought.Answer(
        [](const PremiumLand& land) { return ShopSaveManager::Instance().IsBought(land.pack); });
    // Opens at the next entry what was paid for while another area was played.
    Moments::Enter("area entry", "area tasks", OpenBought);
}
