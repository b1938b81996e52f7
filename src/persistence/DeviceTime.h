#pragma once

// What time it is where no server says it. The device's clock is believed when the device starts; from then on real
// seconds count, also while the game is closed. So whoever sets the clock meanwhile gains and loses nothing.
//
// At that start it can be right if it shows the last time that the game knows, or up to a week more. Else the player is
// asked before his garden opens. If he says that it is wrong, the garden's time goes on from there, by real seconds,
// and while the device is off by as much as its clock does, until that shows a time that can be.
class DeviceTime {
public:
    static void Install();

    // Whether he has to be asked, once no server has answered. He may never be, or a server be faster.
    static bool IsInDoubt();
    static void Answer(bool isRight);
};
