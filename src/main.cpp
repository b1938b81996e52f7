/*
 * Hands the arguments after the program's own name to Shell::Main and returns its result as the
 * exit code.
 */
#include "game/Shell.h"

int main(int count, char** words) {
    return Shell::Main({words + 1, words + count});
}
