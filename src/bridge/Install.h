#pragma once

// Starts the services of the device, and tells them how the game goes on.
void InstallBridge();
