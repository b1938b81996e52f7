#include "ui/Install.h"
#include "engine/Moments.h"
#include "foundation/DevTools.h"
#include "foundation/Game.h"
#include "foundation/Terms.h"
#include "foundation/TimerSystem.h"
#include "persistence/Commit.h"
#include "persistence/Prefs.h"
#include "ui/AudioManager.h"
#include "ui/DevPages.h"
#include "ui/InfoTips.h"
#include "ui/LanguageManager.h"
#include "ui/Messages.h"
#include "ui/MusicManager.h"
#include "ui/NotEnough.h"
#include "ui/Popups.h"
#include "ui/ServiceDialog.h"
#include "ui/UIManager.h"
#include "ui/UIPanel_ChooseLanguage.h"

namespace {
PerRun<LocalStore::Found> toldOf;
PerRun<const char*> toTell; // of the saved game; a term

// He has to answer: it may be about all that he has. On the way to an area there is nobody to read it.
void TellPlayer() {
    if (!*toTell || Game::State() != GameStateID::InLevel) return;
    UIPanel_EasyPopup::Open({.title = Say("screen.save.title"), .content = Say(std::exchange(*toTell, nullptr))});
}
// The player knows when his game isn't kept as he thinks, and goes on playing.
void TellOfSaving() {
    AutoCommit::OnNotSaved->Connect([](const std::string&) {
        const LocalStore& store = LocalStore::Instance();
        *toTell = store.IsDiskFull() ? "screen.save.fails" : "screen.save.refused";
        if (store.Error().empty()) *toTell = "screen.save.stuck";
        TellPlayer();
    });
    Moments::Enter("area entry", "saved game", [] {
        const LocalStore::Found found = LocalStore::Instance().WhatWasFound();
        if (std::exchange(*toldOf, found) != found)
            *toTell = found == LocalStore::Found::Copy ? "screen.save.copy" : "screen.save.lost";
        TellPlayer();
    });
}
} // namespace

void InstallUI() {
    Moments::Enter("load", "language", LanguageManager::SelectStartupLanguage);
    AudioManager::Install();
    MusicManager::Install();
    TellOfSaving();
    ServiceDialog::Install(); // first: its keys come before those of the panels
    UIManager::Instance();
    TimerSystem::Instance().RefreshOnNextDay.Connect([] { UIManager::OnWorldChanged->Raise(); });
    Popups::Install();
    NotEnough::Install();
    InstallMessages();
    InstallInfoTips();
    Templates::Add<UIPanel_DevPages>();
    Templates::Add<UIPanel_ChooseLanguage>();
    DevTools::AddCommand("language", "the game speaks it: de", [](const std::string& code) {
        const auto& all = LanguageManager::LocalizedLanguageNameToCode();
        const auto found = std::ranges::find(all, code, &LanguageManager::Language::code);
        if (found == all.end()) throw std::invalid_argument("there is no language \"" + code + "\"");
        LanguageManager::PlayerSelectedNewLanguage(found->name);
    });
    DevTools::AddState("panels", [] {
        Json::List names; // the one in front first
        for (const auto& panel : UIManager::OpenPanels()) names.push_back(panel->GetObject().Name());
        return names;
    });
}
