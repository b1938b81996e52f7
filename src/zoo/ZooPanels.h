#pragma once

// The windows of the zoo: who lives there, who is new, who may go, and what explains it all.
void InstallZooPanels();
