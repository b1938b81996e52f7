#pragma once

class DrawnObject;

// What a tap on a thing asks that only lies there: to take it up, to trade it.
void InstallTapQuestions();

// Whether it may go for good; nothing for what has to stay.
void TouchRemove(DrawnObject& thing);
