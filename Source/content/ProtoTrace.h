#pragma once
// Collects the content objects that the current thread serializes or deserializes while the trace exists. Objects that
// are only referenced aren't included.
//
//     ProtoTrace trace;
//     writer.Serialize(room);
//     trace.Take()                                  // the room, and the requirements and texts that are part of it
#include "content/ProtoIdentifiable.h"

namespace Qz::DeferredSim {

class ProtoTrace {
public:
    ProtoTrace() noexcept;
    ~ProtoTrace();
    ProtoTrace(const ProtoTrace&) = delete;

    std::vector<Ref<ProtoIdentifiable>> Take() { return std::exchange(_protos, {}); }

private:
    friend class ProtoIdentifiable;

    std::vector<Ref<ProtoIdentifiable>> _protos;
    ProtoTrace* _outer;
};

} // namespace Qz::DeferredSim
