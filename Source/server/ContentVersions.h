#pragma once
// The versions of the content that the server's players use. A version consists of a compiled file and an optional
// patch. They are identified by their hashes, called "static" and "dynamic".
//
//     ContentVersions versions(environment, [&] { return sim->DynamicDataHash; });
//     versions.SetStatic(compiledFile, "1a2b");                         // the newest file, for all new sessions
//     versions.Add("1a2b", "c3d4", configs, {{"f00d", "whales"}});      // a patch, with the segments of its files
//     versions.Store->Use("1a2b", "c3d4");                              // selects the version for the current player
//
// Only the newest file can be patched. Versions of older files remain available until they are removed.
#include "content/compiler/ProtoDataStore.h"
#include "game/EnvConfig.h"
#include "server/versions/PatchFlow.h"

namespace Brackwen::Server {

// Returns the compiler settings for patches. Patches are validated, and their expressions can only use certain names.
// The client uses the same settings.
Proto::ProtoDataCompilerConfig GetPatchCompilerConfig();

class ContentVersions {
public:
    using Segments = DCC::Shared::DCCSegmentTracker::Texts;

    using GetDynamicHash = DCC::Shared::DCCSegmentTracker_Multi::GetDynamicHash;

    // The content can access `environment` as `Env`. `getDynamicHash` returns the hash of the current player's patch.
    ContentVersions(Ref<GlobalContexts::Env> environment, GetDynamicHash getDynamicHash);

    const std::string& StaticHash() const noexcept { return _staticHash; }
    void SetStatic(std::vector<uint8_t> compiledFile, std::string staticHash);
    void Add(const std::string& staticHash, const std::string& dynamicHash, DCC::Shared::HashToConfigs configs,
             Segments fileHashToSegments);

    const Ref<ProtoDataStore_Multi> Store = New<ProtoDataStore_Multi>();
    // Records for each patch which content was made for which segment.
    const Ref<DCC::Shared::DCCSegmentTracker_Multi> Trackers;

private:
    Ref<ProtoDataRoot> Load() const; // returns a new root each time, because patches change it

    const Ref<Express::ContextResolver> _contexts = New<Express::ContextResolver>();
    const Proto::ProtoTypeRegistry _types;
    const Ref<DCC::Shared::DCCParser> _parser;
    std::vector<uint8_t> _compiledFile;
    std::string _staticHash;
};

} // namespace Brackwen::Server
