#pragma once
// Content for tests, compiled from JSON and then saved and loaded as in the game.
#include "content/compiler/ContentTypes.h"
#include "content/compiler/ProtoDataCompiler.h"
#include "content/compiler/ProtoIDGen.h"
#include "content/compiler/ProtoSources.h"
#include "expressions/ExpressionTypes.h"
#include "runtime/types/Types.h"

#include <gmock/gmock.h>

namespace Brackwen::Sim::Proto {

struct CompiledContent {
    Ref<ProtoDataRoot> root; // null if compilation failed
    std::string errors;

    // Compiles `json` with the given content classes. Calls with the same `library` must pass the same classes.
    CompiledContent(std::string_view library, std::initializer_list<const Type*> classes, std::string_view json) {
        Express::RegisterExpressionTypes();
        RegisterContentTypes();
        Types::Register(library, classes);
        const ProtoTypeRegistry types(Types::In(library));
        ProtoRawData raw;
        AddSource("a", JsonValue::Parse(json).As<JsonObject>(), types, raw);
        testing::internal::CaptureStdout();
        const Ref<ProtoDataRoot> compiled = ProtoDataCompiler({}, types).Compile(raw);
        errors = testing::internal::GetCapturedStdout();
        if (compiled) root = ProtoDataRoot::LoadFromBinary(compiled->SaveToBinary(), New<Express::ContextResolver>());
    }

    template<class T> Ref<T> Find(const std::string& path) const {
        return root->GetByID<T>(ProtoIDGen::FromPath(path));
    }
};

} // namespace Brackwen::Sim::Proto
