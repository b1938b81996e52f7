#include "devtools/Install.h"
#include "devtools/ErrorCorner.h"
#include "devtools/Pages.h"
#include "ui/DevPages.h"

void InstallDevTools() {
    ErrorCorner::Install();
    DevPages::Add("Parts", BuildPartsPage);
    DevPages::Add("Shop", BuildShopPage);
    DevPages::Add("Track", BuildTrackPage);
    DevPages::Add("Jobs", BuildJobsPage);
    DevPages::Add("Moving", BuildMovingPage);
    DevPages::Add("Lively", BuildLivelyPage);
    DevPages::Add("Messages", BuildMessagesPage);
    DevPages::Add("Time", BuildTimePage);
    DevPages::Add("Words", BuildWordsPage);
    DevPages::Add("Sound", BuildSoundPage);
    DevPages::Add("Remote", BuildRemotePage);
    DevPages::Add("Chains", BuildChainsPage);
    DevPages::Add("Chests", BuildChestsPage);
    DevPages::Add("Money", BuildMoneyPage);
    DevPages::Add("Store", BuildStorePage);
    DevPages::Add("Services", BuildServicesPage);
}
