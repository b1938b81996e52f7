#pragma once

// What stands over things of the board and can be touched: clocks, questions, what becomes of a thing.
void InstallBubbles();
