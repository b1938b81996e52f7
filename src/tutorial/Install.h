#pragma once

// The lessons, and what they hold back.
void InstallTutorial();
