#pragma once

// For whoever tries an activity that waits here; nothing uses it yet: call it where that one is listed, in Install.cpp.
//
// Pages among those for testers: "SignIn", "TaskPass" and "CycleGift" show how far it is, and do what its panel would.
void AddActivityPages();
