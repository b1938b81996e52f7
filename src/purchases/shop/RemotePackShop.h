#pragma once

// Packs that stand in the shop for some days, and come again perhaps: the server lists them.
namespace RemotePackShop {
void Install();
}
