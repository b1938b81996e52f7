#include "books/Install.h"

void InstallBooks() {}
