#pragma once

// The album of all chains and neighbours, the one of the zoo, and the button that opens the one for this area.
void InstallAlbums();
