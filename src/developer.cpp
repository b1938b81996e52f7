#include "devtools/Install.h"
#include "game/Shell.h"

// The game with the tools of those who make and test it. "./play --developer" starts it.
int main(int count, char** words) {
    return Shell::Main({words + 1, words + count}, InstallDevTools);
}
