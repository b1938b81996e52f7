#pragma once

class DrawnObject;

// What the player was given: bought, won or sent. It lands where he looks, if there is room. What he can't see from
// there is shown to him as soon as nothing is in the way: the view goes where most of it is, and an arrow stands there.
class Arrivals {
public:
    static void LookFor(DrawnObject& thing);
    static void Forget(); // he looks after his things himself
    static void Install();
};
