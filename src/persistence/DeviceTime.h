#pragma once

// What time it is where no server says it. The device's clock is believed when the device starts; from then on real
// seconds count, also while the game is closed. So whoever sets the clock meanwhile gains and loses nothing.
//
// It may be wrong at that start: behind, as after an empty battery, or more than a week ahead of the last time that the
// game knows. Then that goes on: by real seconds, and while the device is off by as much as its clock does. So a wrong
// clock neither ends anything nor brings it sooner, however often it is set and put right. That lasts until it shows a
// time that can be, a server has told the right one, or nobody has put it right for long.
class DeviceTime {
public:
    static void Install();
};
