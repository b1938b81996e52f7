#pragma once

// What time it is where no server says it. The device's clock is believed when the device starts; from then on real
// seconds count, also while the game is closed. So whoever sets the clock meanwhile gains and loses nothing.
//
// It may be wrong at that start: behind, as after an empty battery, or ahead. It is taken for right within a week of
// the last time that the game knows. One that is further ahead is shown, but isn't certain; in place of one that is
// behind the last time goes on. Both last until it is put right, or has stood for a day;
// a week, if it shows a time before the game came to the device.
class DeviceTime {
public:
    static void Install();
};
