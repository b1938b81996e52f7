#pragma once

// The sheets: enters the loading of every table.
void InstallDefinitions();
