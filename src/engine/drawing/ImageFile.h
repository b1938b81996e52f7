#pragma once
#include "engine/drawing/Raster.h"
#include <optional>
#include <string>

// A picture as files hold it: PNG, JPEG or WebP. None for anything else, and for one that is too large.
std::optional<Raster> ReadImage(std::string bytes);
