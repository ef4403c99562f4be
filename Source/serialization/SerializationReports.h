#pragma once
// Creates a readable report of a serialized value: its parts and their sizes.
//
//     std::cout << SerializationUtil::CreateDataTree("player.bytes");   // ".bytes": binary; otherwise base64 text
//
//     Qz.Game.Player: 316
//         -cards Qz.Game.Card[]: 84
//             -[0] Qz.Game.Card: 60
//                 …
//         -Level System.Int32: 32
//             -Value: 9
//
// Parts are sorted by size, the largest first. The size of a block is in bytes, of a number in bits, and of a string in
// characters. Parts without a size of their own are omitted. If the data contains several values, only the first is
// reported. No program uses this header yet.
#include "serialization/binary/Reader.h"

namespace Qz::Serialization::SerializationUtil {

std::string CreateDataTree(const std::string& path);
std::string CreateDataTree(Reader& reader);

} // namespace Qz::Serialization::SerializationUtil
