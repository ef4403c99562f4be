#pragma once
// The versions of the content that the server's players use: the compiled file, by its hash ("static"), and the patches
// on it ("dynamic").
//
//     ContentVersions versions(environment, [&] { return sim->DynamicDataHash; });
//     versions.SetStatic(compiledFile, "1a2b");                         // the default; players move on to it in time
//     versions.Add("1a2b", "c3d4", configs, {{"f00d", "whales"}});      // a patch, with the segments of its files
//     versions.Store->Use("1a2b", "c3d4");                              // from here on, for the player of this call
//
// Only the newest file can be patched. Versions of older files stay until they are removed.
#include "content/compiler/ProtoDataStore.h"
#include "game/EnvConfig.h"
#include "server/versions/PatchFlow.h"

namespace Brackwen::Server {

// The compiler settings for patches: which names their expressions may use, and that these are checked. The client uses
// the same settings.
Proto::ProtoDataCompilerConfig CompilerOfPatches();

class ContentVersions {
public:
    using Segments = DCC::Shared::DCCSegmentTracker::Texts;

    using GetDynamicHash = DCC::Shared::DCCSegmentTracker_Multi::GetDynamicHash;

    // Content sees the environment as `Env`. `ofPlayer` returns the hash of the current player's patch.
    ContentVersions(Ref<GlobalContexts::Env> environment, GetDynamicHash ofPlayer);

    const std::string& StaticHash() const noexcept { return _staticHash; }
    void SetStatic(std::vector<uint8_t> compiledFile, std::string staticHash);
    void Add(const std::string& staticHash, const std::string& dynamicHash, DCC::Shared::HashToConfigs configs,
             Segments fileHashToSegments);

    const Ref<ProtoDataStore_Multi> Store = New<ProtoDataStore_Multi>();
    // Which content was made for which segment, by patch.
    const Ref<DCC::Shared::DCCSegmentTracker_Multi> Trackers;

private:
    Ref<ProtoDataRoot> Load() const; // a new one each time, because patches change it

    const Ref<Express::ContextResolver> _contexts = New<Express::ContextResolver>();
    const Proto::ProtoTypeRegistry _types;
    const Ref<DCC::Shared::DCCParser> _parser;
    std::vector<uint8_t> _compiledFile;
    std::string _staticHash;
};

} // namespace Brackwen::Server
