#pragma once

// An easing function, how a motion spends its time: from 0 to 1, in and out.
using Ease = float (*)(float);

float Linear(float t);
float InQuad(float t);
float OutQuad(float t);
float InOutQuad(float t);
float InSine(float t);
float InOutSine(float t);
float InBack(float t);
float OutBack(float t);
float OutBounce(float t);
float OutElastic(float t);
// Out by the whole amount and back in a fading swing: it ends where it began.
float Punch(float t);

// By the number under which content keeps them: 0 to 20 in, out and in-out of quad, cubic, quart, quint, sine, expo,
// circ; 21 linear; 22 spring; 23 bounce, 26 back, 29 elastic (in, out, in-out each); 32 punch. Others are 1.
Ease EaseByNumber(int number);
