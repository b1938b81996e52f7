#pragma once

// What was gained flies to its counter.
void InstallMotion();
