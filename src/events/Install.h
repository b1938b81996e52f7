#pragma once

// The events of the week, and the neighbours who are visited in them.
void InstallEvents();
