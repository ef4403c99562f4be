#pragma once
// How often a test kills the game in the middle of its work. QZ_KILLS=100 makes it a long run.
//
//     for (int32_t kills = 0; kills < KillCount(6); ++kills) …
#include <cstdint>
#include <cstdlib>

namespace Brackwen::Client::Testing {

inline int32_t KillCount(int32_t usual) {
    const char* const wanted = std::getenv("QZ_KILLS");
    return wanted ? std::atoi(wanted) : usual;
}

} // namespace Brackwen::Client::Testing
