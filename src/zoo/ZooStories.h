#pragma once

// What is told in the zoo: on the first day, and when the first fine box is opened, which also opens its market.
void InstallZooStories();
