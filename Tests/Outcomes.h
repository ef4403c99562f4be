#pragma once
// Turns the elements of a range, or what a call throws, into a value that can be compared in one line.
//
//     EXPECT_THAT(Listed(bits.SetBitIndices()), ElementsAre(0, 5));
//     EXPECT_EQ(FailureOf([] { JsonValue::Parse("{"); }), "…");
#include "runtime/Exception.h"

#include <string>
#include <vector>

namespace Qz {

template<class Range> std::vector<int> Listed(const Range& range) {
    std::vector<int> listed;
    for (int each : range) listed.push_back(each);
    return listed;
}

// Returns the message, or "none" if nothing is thrown.
template<class Action> std::string FailureOf(const Action& action) {
    try {
        action();
    } catch (const Exception& failure) {
        return failure.Message();
    }
    return "none";
}

} // namespace Qz
