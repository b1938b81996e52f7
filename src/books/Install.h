#pragma once

// The books: every chain and every neighbour the player has met, and the animals of his zoo.
void InstallBooks();
