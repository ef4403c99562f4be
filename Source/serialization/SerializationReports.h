#pragma once
// A report for people who wonder what a stored value consists of and where its size comes from.
//
//     std::cout << SerializationUtil::CreateDataTree("player.bytes");   // or a file with base64 text
//
//     Qz.Game.Player: 316
//         -cards Qz.Game.Card[]: 84
//             -[0] Qz.Game.Card: 60
//                 …
//         -Level System.Int32: 32
//             -Value: 9
//
// The largest parts come first. Blocks are counted in bytes, numbers in bits and strings in characters; a part that has
// no size of its own is left out. If a file has several values, the report shows the first. No program uses this header
// yet.
#include "serialization/binary/Reader.h"

namespace Qz::Serialization::SerializationUtil {

std::string CreateDataTree(const std::string& path);
std::string CreateDataTree(Reader& reader);

} // namespace Qz::Serialization::SerializationUtil
