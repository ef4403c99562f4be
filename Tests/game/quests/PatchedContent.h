#pragma once
// The content as it is after a patch: with more, and with some of it in another form. It isn't validated.
#include "content/compiler/ProtoDataCompiler.h"
#include "content/compiler/ProtoSources.h"
#include "runtime/types/Types.h"

#include <gtest/gtest.h>

namespace Brackwen::Sim::MetaTest {

inline Ref<ProtoDataRoot> WithPatch(const Ref<ProtoDataRoot>& content, std::string_view json) {
    const ProtoTypeRegistry types(Types::In("BrackwenSim"));
    ProtoRawData raw;
    AddSource("patch", JsonValue::Parse(json).As<JsonObject>(), types, raw);
    auto patched = ProtoDataRoot::LoadFromBinary(content->SaveToBinary(), New<Express::ContextResolver>());
    ProtoChanges changes(*patched);
    EXPECT_TRUE(ProtoDataCompiler({}, types).CompileAndAdd(raw, *patched, changes));
    return patched;
}

// Content that is in use has the patch while this object exists.
class RunningPatch {
public:
    RunningPatch(ProtoDataRoot& content, std::string_view json) : _changes(content) {
        const ProtoTypeRegistry types(Types::In("BrackwenSim"));
        ProtoRawData raw;
        AddSource("patch", JsonValue::Parse(json).As<JsonObject>(), types, raw);
        EXPECT_TRUE(ProtoDataCompiler({}, types).CompileAndAdd(raw, content, _changes));
    }
    ~RunningPatch() { _changes.Undo(); }
    RunningPatch(const RunningPatch&) = delete;

private:
    ProtoChanges _changes;
};

} // namespace Brackwen::Sim::MetaTest
