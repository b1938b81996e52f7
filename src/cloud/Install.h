#pragma once

// The saved game in the cloud, the account that it belongs to, and letters.
void InstallCloud();
