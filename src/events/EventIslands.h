#pragma once
#include "levels/AreaView.h"

class QZEventDefinition;

// The islands of events: where their land begins, what is built there costs, and how the player gets there.
void InstallEventIslands();
// As a gull sees it.
AreaLook LookOf(const QZEventDefinition& event);
