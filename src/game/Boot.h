#pragma once

// Makes what a run of the game consists of, in the current GameRun with its RunSettings filled in. The loading itself
// goes on over the next frames, until Game::State() is InLevel, or Error.
void Boot();
