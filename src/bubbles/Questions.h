#pragma once

// What a tap on a thing with work in it asks: to build, to clear the way, to wait or not to wait.
void InstallQuestions();
