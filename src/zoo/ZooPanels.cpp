/*
 * Registers the zoo's windows as templates and connects the occasions that open some of them. Most
 * of the small tips at the top only fill a message with texts and an OK button; the one about nuts
 * can also lead on to the market. The windows keep no zoo state of their own: what they need, such
 * as the opening level or the new animals, they ask of ZooSystem. InstallZooPanels() ties it
 * together, so that entering an area, a tap on a habitat, a request from the fog or a developer's
 * command ends in a window.
 */
#include "zoo/ZooPanels.h"
#include "board/DrawnObject.h"
#include "engine/Moments.h"
#include "engine/Text.h"
#include "fog/ZooFog.h"
#include "foundation/DevTools.h"
#include "foundation/Game.h"
#include "foundation/Terms.h"
#include "objects/TapCalls.h"
#include "purchases/market/UIPanel_Market.h"
#include "ui/InfoTips.h"
#include "ui/MessagePanel.h"
#include "ui/Popups.h"
#include "zoo/NewAnimals.h"
#include "zoo/UIPanel_Animal.h"
#include "zoo/UIPanel_Animal_Habitat.h"
#include "zoo/UIPanel_ZooHabitat.h"
#include "zoo/ZooSystem.h"

namespace {
class UIPanel_Tip_Nut : public PictureTip {
public:
    void InitPanel() override {
        Tell(Say("window.zoo.collectfood.title"), {{"Z_PR_A1", Say("window.zoo.collectfood.tips1")},
                                                   {"Z_PR_A4", Say("window.zoo.collectfood.tips3")},
                                                   {"Z_PR_A5", Say("window.zoo.collectfood.tips4")}});
        // HasZooNuts is answered in ZooSystem::Install: the zoo's market must be open and Z_PR_A4
        // discovered. Until both hold, the tip explains the food and offers no way to the market.
        if (!MarketManager::HasZooNuts()) return;
        // On the window's lower edge.
        Container()
            .Add<PushButton>("btn", {{0, -300}, {380, 96}}, Look::Leaf, Say("window.zoo.collectfood.tips2"))
            .onClick = [this] {
            // The tip closes itself first, so the market doesn't open with this window still in
            // front of it.
            CloseBtnClickedEvent();
            MarketManager::Instance().LeadToGift();
            UIPanel_Market::Open({.tab = TabType::Zoo, .item = "Z_SK_PR_Free"});
        };
    }
};
class UIPanel_Tip_AnimalFeed : public MessagePanel {
public:
    void InitPanel() override {
        AddMessage({.title = Say("screen.main.gifts"),
                    .text = Say("window.zoo.feeding.title"),
                    .look = Look::Leaf,
                    .picture = "BOX_Feed"});
        AddAnswer("btn", Look::Leaf, Say("common.button.ok"));
    }
};
// What the zoo is about. Nothing opens it yet.
class UIPanel_Tip_Animal : public MessagePanel {
public:
    void InitPanel() override {
        AddMessage({.title = Say("zoo.title"), .text = Say("zoo.message"), .look = Look::Leaf, .picture = "CR_E4"});
        AddAnswer("btn", Look::Leaf, Say("common.button.ok"));
    }
};

// Who lives there, while the gate is still closed.
class UIPanel_Tip_ZooLock : public MessagePanel {
public:
    void InitPanel() override {
        constexpr const char* animals[] = {"CR_F3", "CR_G2", "CR_D3"};
        constexpr float side = 210, words = 56;
        // AddMessage gives back the room that .more reserved, here 210 + 56 = 266 high. The level
        // label cuts its 56 from the bottom, which shrinks room, so the columns made afterwards
        // have the full 210 for the pictures. Columns before the label would overlap it.
        Rect room = AddMessage({.title = Say("zoo.title.unlocktips1"),
                                .text = Say("zoo.title.unlocktips2"),
                                .look = Look::Leaf,
                                .more = side + words});
        Container().Add<Label>("_lbl_Level", room.CutBottom(words),
                               "<sprite name=icon_Lock>" + Say("common.message.level", ZooSystem::OpenLevel),
                               Skin::Dark(Skin::Value));
        const auto places = room.Columns(int(std::size(animals)));
        for (std::size_t i = 0; i < std::size(animals); ++i)
            Container().Add<Thing>(animals[i], places[i].Middle(side, side), animals[i]);
        AddAnswer("btn", Look::Leaf, Say("common.button.ok"));
    }
};

// When he begins to play, at home; not when he comes back from them.
void ShowNewAnimalTips() {
    // The flag is set by the first call, wherever that happens, because exchange runs before the
    // area is looked at. If a run begins in the zoo, a later return home shows nothing until the
    // next run.
    static PerRun<bool> isPlaying;
    if (std::exchange(*isPlaying, true) || !Game::InAHomeArea()) return;
    // The list is made when the question is put, not on entry, so it knows what has been shown by
    // then. False means that no window was opened. The callback given to Open carries its own copy
    // of the names, as the local list is gone by the time it is called.
    Popups::Ask("animals at the market", [] {
        const std::vector<std::string> animals = ZooSystem::WillShowAnimals();
        if (animals.empty()) return false;
        UIPanel_ShowNewAnimal::Open([animals] { ZooSystem::RememberShown(animals); }, animals);
        return true;
    });
}
} // namespace

void InstallZooPanels() {
    Templates::Add<UIPanel_Animal>();
    Templates::Add<UIPanel_Animal_Habitat>();
    Templates::Add<UIPanel_ZooHabitat>();
    UIPanel_TipNewAnimal::Install();
    Templates::Add<UIPanel_ShowNewAnimal>();
    Templates::Add<UIPanel_Tip_Nut>();
    Templates::Add<UIPanel_Tip_AnimalFeed>();
    Templates::Add<UIPanel_Tip_Animal>();
    Templates::Add<UIPanel_Tip_ZooLock>();
    Moments::Enter("area entry", "area tasks", ShowNewAnimalTips);
    // A habitat opens its window only if an animal is known to live in it; for any other object
    // with this call the tap does nothing.
    TapCalls::Add("CustomCall_HabitatTapped", [](DrawnObject& home) {
        if (const auto* animal = UIPanel_Animal_Habitat::WhoLivesIn(home.GetPrefabName()))
            UIPanel_Animal_Habitat::Open(*animal);
    });
    ZooFog::OnAskedForAnimal->Connect(
        [](const MatchObjectDefinition& animal) { UIPanel_Animal_Habitat::Open(animal); });
    DevTools::AddCommand("guests", "the player hears of new animals: CR_G1,CR_F1", [](const std::string& names) {
        std::vector<const MatchObjectDefinition*> animals;
        for (const std::string_view name : Text::Split(names, ','))
            animals.push_back(MatchObjectDefinition::GetDefinition(std::string(name)));
        UIPanel_TipNewAnimal::Open(std::move(animals));
    });
    ZooFog::ShowHabitat.Answer(UIPanel_ZooHabitat::Open);
}
