#pragma once

class DrawnObject;

// What a tap on a thing asks that only lies there: to take it up, to trade it.
void InstallTapQuestions();

// ---- Nothing uses these yet

// Whether it may go for good; nothing for what has to stay.
void TouchRemove(DrawnObject& thing);
// A button over the thing that does what a tap does, also where a lesson would refuse that one.
void AskToConfirmTap(DrawnObject& thing);
