#pragma once

// What was built is looked at before anything covers it. Who comes back is led to what was finished meanwhile: to the
// greatest of it.
class Homecoming {
public:
    static void Install();
};
