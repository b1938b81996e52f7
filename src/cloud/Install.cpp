#include "cloud/Install.h"

void InstallCloud() {}
