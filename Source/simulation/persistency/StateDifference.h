#pragma once
// Finds out where two stored states of a player differ, when client and server don't agree.
//
//     std::string difference = FindDifference(clientState, serverState);
//
//     town: EndToEnd.Town
//         -_purse
//             -_coins
//                 -390
//                 -391
//
// It names each document that isn't the same in both states, and in it every value that differs. Both states must have
// been written by the same build.
#include <string>
#include <string_view>

namespace Qz::DeferredSim {

std::string FindDifference(std::string_view state, std::string_view other); // empty if there is none

} // namespace Qz::DeferredSim
