#include "ui/Install.h"
#include "engine/Moments.h"
#include "foundation/Terms.h"
#include "persistence/Commit.h"
#include "persistence/Prefs.h"
#include "ui/AudioManager.h"
#include "ui/ChainsPage.h"
#include "ui/DevPages.h"
#include "ui/ErrorCorner.h"
#include "ui/LanguageManager.h"
#include "ui/Messages.h"
#include "ui/MessagesPage.h"
#include "ui/MoneyPage.h"
#include "ui/MusicManager.h"
#include "ui/NotEnough.h"
#include "ui/PartsPage.h"
#include "ui/RemotePage.h"
#include "ui/ServiceDialog.h"
#include "ui/ServicesPage.h"
#include "ui/SoundPage.h"
#include "ui/TimePage.h"
#include "ui/Toast.h"
#include "ui/UIManager.h"
#include "ui/UIPanel_ChooseLanguage.h"
#include "ui/WordsPage.h"

namespace {
PerRun<bool> toldWhatWasFound;

// The player knows when his game isn't kept as he thinks, and goes on playing.
void TellOfSaving() {
    AutoCommit::OnNotSaved->Connect([](const std::string&) {
        const bool unread = PlayerDataPrefs::Instance().HaveErrorNotSave();
        Toast::ShowScreenTipFlyTip(ScriptLocalization::Get(unread ? "screen.save.lost" : "screen.save.fails"));
    });
    Moments::Enter("area entry", "saved game", [] {
        if (PlayerDataPrefs::Instance().HaveErrorNotSave()) Commit(); // tells it now
        const LocalStore::Found found = LocalStore::Instance().WhatWasFound();
        if (found == LocalStore::Found::Whole || std::exchange(*toldWhatWasFound, true)) return;
        const char* term = found == LocalStore::Found::Copy ? "screen.save.copy" : "screen.save.lost";
        Toast::ShowScreenTipFlyTip(ScriptLocalization::Get(term));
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
    ErrorCorner::Install();
    NotEnough::Install();
    InstallMessages();
    Templates::Add<UIPanel_DevPages>();
    DevPages::Add("Parts", BuildPartsPage);
    DevPages::Add("Shop", BuildShopPage);
    DevPages::Add("Messages", BuildMessagesPage);
    DevPages::Add("Time", BuildTimePage);
    DevPages::Add("Words", BuildWordsPage);
    DevPages::Add("Sound", BuildSoundPage);
    DevPages::Add("Remote", BuildRemotePage);
    Templates::Add<UIPanel_ChooseLanguage>();
    DevPages::Add("Chains", BuildChainsPage);
    DevPages::Add("Chests", BuildChestsPage);
    DevPages::Add("Money", BuildMoneyPage);
    DevPages::Add("Services", BuildServicesPage);
}
