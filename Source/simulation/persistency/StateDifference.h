#pragma once
// Finds the differences between two stored states of a player, for cases in which client and server disagree.
//
//     std::string difference = FindDifference(clientState, serverState);
//
//     town: EndToEnd.Town
//         -_purse
//             -_coins
//                 -390
//                 -391
//
// The result lists each document that differs between the states, and each value that differs in it. Both states must
// have been written by the same build.
#include <string>
#include <string_view>

namespace Qz::DeferredSim {

std::string FindDifference(std::string_view state, std::string_view other); // empty if the states are equal

} // namespace Qz::DeferredSim
