#pragma once

// Makes the screen ready for panels, and enters what the user interface brings itself.
void InstallUI();
