#pragma once
// Computes the id of a content path. Ids are stored, so they are the same in every process and never change.
//
//     int32_t id = ProtoIDGen::FromPath("zidor_rooms.london");
//     ProtoIDGen category("zidor_rooms");
//     category.AppendNode("london").Hash() == id
#include "core/hashing/FNVHasher.h"
#include "runtime/Exception.h"

namespace Brackwen::Sim::Proto {

class ProtoIDGen {
public:
    ProtoIDGen() = default; // the empty path; it has an id, too
    explicit ProtoIDGen(std::string path) : _protoPath(std::move(path)) { _hasher.Combine(_protoPath); }

    // Computes the id of a path at compile time. A path that isn't ASCII, or whose id would be 0, doesn't compile.
    static consteval int32_t Of(std::string_view path) {
        Qz::Core::Hashing::FNVHasher hasher;
        for (char letter : path) {
            if (letter & 0x80) throw "A path in the code is plain ASCII.";
            hasher.Combine(int32_t{letter});
        }
        if (hasher.Hash() == 0) throw "0 is the id of no content.";
        return hasher.Hash();
    }
    static int32_t FromPath(std::string path) { return ProtoIDGen(std::move(path)).Hash(); }

    int32_t Hash() const; // throws InvalidOperationException if the id would be 0
    const std::string& Path() const noexcept { return _protoPath; }

    ProtoIDGen AppendNode(std::string_view nodeName) const;
    ProtoIDGen Append(std::string_view partialPath) const;

private:
    std::string _protoPath;
    Qz::Core::Hashing::FNVHasher _hasher;
};

} // namespace Brackwen::Sim::Proto
