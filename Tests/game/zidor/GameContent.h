#pragma once
// The game's own content, from Data/content, and a room for tests (content/hall.json).
#include "content/compiler/ProtoDataRoot.h"
#include "content/compiler/ProtoIDGen.h"
#include "game/EnvConfig.h"

namespace Brackwen::Sim::MetaTest {

// The compiled content, and everything that was logged while it was read and compiled.
struct CompiledFolder {
    Ref<ProtoDataRoot> root; // null if there are errors
    std::string messages;
};
const CompiledFolder& GameContentFolder();
// The object that the content's expressions know as "Env".
const Ref<GlobalContexts::Env>& GameEnvironment();
CompiledFolder CompileGameContentWith(std::string_view more); // with the JSON in `more` added

// Returns an object of the game's content by its path, such as "zidor_rooms.hall".
template<class T> Ref<T> GameContent(const std::string& path) {
    return GameContentFolder().root->GetByID<T>(ProtoIDGen::FromPath(path));
}

} // namespace Brackwen::Sim::MetaTest
