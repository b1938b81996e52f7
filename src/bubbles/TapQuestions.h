#pragma once

// What a tap on a thing asks that only lies there: to take it up, to trade it.
void InstallTapQuestions();
