#pragma once

// What others ask the player for, and what he gets for it.
void InstallOrders();
