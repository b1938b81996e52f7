#pragma once
#include "play/driver/RingSolver.h"
