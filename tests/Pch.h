#pragma once
#include "engine/Pch.h"
#include <gmock/gmock.h>
#include <gtest/gtest.h>
