#pragma once

// What happens at a tap in a line or two.
void InstallSimpleTaps();
