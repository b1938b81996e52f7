#pragma once
#include "engine/Run.h"

struct Silence {
    Silence() { Log::SetSilent(true); }
    ~Silence() { Log::SetSilent(false); }
};

// A run whose errors are expected: counted, not printed.
struct QuietRun : private Silence, public GameRun {};
