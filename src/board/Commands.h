#pragma once

// What testers do on the board, and ask of it.
void InstallBoardCommands();
