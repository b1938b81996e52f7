/*
 * Installs the cloud parts one after another, with RestoreUtils and ServerManager ahead of the
 * accounts, whose callbacks use both.
 */
#include "cloud/Install.h"
#include "cloud/Accounts.h"
#include "cloud/LetterBox.h"
#include "cloud/QZCamp.h"
#include "cloud/RestoreUtils.h"
#include "cloud/ServerManager.h"
#include "cloud/Snap_Message.h"

void InstallCloud() {
    RestoreUtils::Install();
    ServerManager::Install();
    InstallAccounts();
    LetterBox::Install();
    Snap_Message::Install();
    QZCamp::Install();
}
