#pragma once
// Helpers for one-line assertions about the elements of a range, or about the exception that a call throws.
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

// Returns the message of the exception that `action` throws, or "none" if it doesn't throw.
template<class Action> std::string FailureOf(const Action& action) {
    try {
        action();
    } catch (const Exception& failure) {
        return failure.Message();
    }
    return "none";
}

} // namespace Qz
