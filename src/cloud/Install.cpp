#include "cloud/Install.h"
#include "cloud/RestoreUtils.h"

void InstallCloud() {
    RestoreUtils::Install();
}
