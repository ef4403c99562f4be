#pragma once
// Conversions between the simulation's values and the engine's.
//
//     object.SetWorldPosition(ToVec3(intent->Origin));
//     object.Place.turn = ToVec3(turn);                     // degrees, about x, then y, then z
//     {"type": "RoomSign", "_room": {"_protoPath": "zidor_rooms.harbour"}}        // a field that names content
//
// No program uses this header yet.
#include "content/Names.h"
#include "content/compiler/ProtoIDGen.h"
#include "core/vectors/Vector3.h"
#include "engine/math/Vectors.h"

namespace Brackwen::Client {

inline Engine::Vec3 ToVec3(const Vector3<float>& vector) { return {vector.x, vector.y, vector.z}; }

struct EngineSerializedProtoID {
    static void Describe(DescriptionOf<EngineSerializedProtoID>& type) {
        type.Field("_protoPath", &EngineSerializedProtoID::_protoPath);
    }
    std::string _protoPath;
    bool IsUnset() const { return _protoPath.empty(); }
    int32_t ProtoID() const { return IsUnset() ? 0 : ProtoIDGen::FromPath(_protoPath); }
};

} // namespace Brackwen::Client
