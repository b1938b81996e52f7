#pragma once

// For moments in which the land lies behind something that is no panel; nothing uses it yet.
//
// The land is blurred, and the main screen stays as it is.
struct GaussianBlurEffect {
    static void SetBlurValue(bool on);
};
