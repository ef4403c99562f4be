#pragma once
// Applies patches to the game's content in tests. A patch can add or replace entries, and isn't validated.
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

// Patches the given content in place, and reverts the patch on destruction.
class TemporaryPatch {
public:
    TemporaryPatch(ProtoDataRoot& content, std::string_view json) : _changes(content) {
        const ProtoTypeRegistry types(Types::In("BrackwenSim"));
        ProtoRawData raw;
        AddSource("patch", JsonValue::Parse(json).As<JsonObject>(), types, raw);
        EXPECT_TRUE(ProtoDataCompiler({}, types).CompileAndAdd(raw, content, _changes));
    }
    ~TemporaryPatch() { _changes.Undo(); }
    TemporaryPatch(const TemporaryPatch&) = delete;

private:
    ProtoChanges _changes;
};

} // namespace Brackwen::Sim::MetaTest
