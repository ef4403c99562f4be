#pragma once
// The game's own content from Data/content, with an additional room for tests (content/hall.json).
#include "content/compiler/ProtoDataRoot.h"
#include "content/compiler/ProtoIDGen.h"
#include "game/EnvConfig.h"

namespace Brackwen::Sim::MetaTest {

// Compiled content and all messages that were logged while reading and compiling it.
struct CompileResult {
    Ref<ProtoDataRoot> root; // null if compilation failed
    std::string messages;
};
const CompileResult& CompiledGameContent();
// Returns the object that expressions in the content access as "Env".
const Ref<GlobalContexts::Env>& GameEnvironment();
CompileResult CompileGameContentWith(std::string_view more); // adds the JSON in `more`

// Returns an object of the game's content by its path, such as "zidor_rooms.hall".
template<class T> Ref<T> GameContent(const std::string& path) {
    return CompiledGameContent().root->GetByID<T>(ProtoIDGen::FromPath(path));
}

} // namespace Brackwen::Sim::MetaTest
