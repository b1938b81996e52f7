#pragma once

// What is told in the zoo: on the first day, and when its market opens.
void InstallZooStories();
