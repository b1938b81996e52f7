#pragma once

// What is told in the zoo: on the first day, and when the first blue crate is opened, which also opens its market.
void InstallZooStories();
