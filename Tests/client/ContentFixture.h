#pragma once
// Content for a test, compiled as the game's own.
#include "content/compiler/ContentTypes.h"
#include "content/compiler/ProtoDataCompiler.h"
#include "content/compiler/ProtoSources.h"
#include "expressions/ExpressionTypes.h"
#include "game/MetaTypes.h"
#include "runtime/types/Types.h"
#include "simulation/DeferredSimTypes.h"

namespace Brackwen::Client {

inline Ref<Sim::Proto::ProtoDataRoot> CompileContent(std::string_view json) {
    static const bool isRegistered = [] {
        Express::RegisterExpressionTypes();
        RegisterDeferredSimTypes();
        Sim::Proto::RegisterContentTypes();
        Sim::RegisterMetaTypes();
        return true;
    }();
    static_cast<void>(isRegistered);
    const Sim::Proto::ProtoTypeRegistry types(Types::In("BrackwenSim"));
    Sim::Proto::ProtoRawData raw;
    AddSource("content", JsonValue::Parse(json).As<JsonObject>(), types, raw);
    return Sim::Proto::ProtoDataCompiler({}, types).Compile(raw);
}

} // namespace Brackwen::Client
