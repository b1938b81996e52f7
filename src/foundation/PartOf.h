#pragma once
#include "engine/Json.h"

// A part of a server's document. It may also stand there as a text that holds it; one that can't be read is none.
Json PartOf(const Json& document, std::string_view name);
