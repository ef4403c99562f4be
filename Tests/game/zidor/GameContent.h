#pragma once
// The game's own content, from Data/content, and a room for tests (content/hall.json).
#include "content/compiler/ProtoDataRoot.h"
#include "content/compiler/ProtoIDGen.h"
#include "game/EnvConfig.h"

namespace Brackwen::Sim::MetaTest {

// The compiled content, and what the compiler and the reading of the files had to say.
struct CompiledFolder {
    Ref<ProtoDataRoot> root; // null if there are errors
    std::string messages;
};
const CompiledFolder& GameContentFolder();
// What its expressions know as "Env".
const Ref<GlobalContexts::Env>& GameEnvironment();
CompiledFolder CompileGameContentWith(std::string_view more); // with what the text adds

// By its path.
template<class T> Ref<T> GameContent(const std::string& path) {
    return GameContentFolder().root->GetByID<T>(ProtoIDGen::FromPath(path));
}

} // namespace Brackwen::Sim::MetaTest
