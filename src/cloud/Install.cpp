#include "cloud/Install.h"
#include "cloud/Accounts.h"
#include "cloud/RestoreUtils.h"
#include "cloud/ServerManager.h"

void InstallCloud() {
    RestoreUtils::Install();
    ServerManager::Install();
    InstallAccounts();
}
