#pragma once
// Heavy headers that nearly every test uses.
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <string>
#include <vector>
