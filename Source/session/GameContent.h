#pragma once
// Loads the files that the content program (Programs/content) has installed: the compiled content, and the versions in
// which earlier builds of the game stored their types. ReadGameContent also loads newer content that was downloaded.
//
//     const StreamingAssets files(installed);
//     RegisterStoredTypes(files);                   // must be called first
//     content->SetLoadedData(ReadGameContent(files.LoadStreamingAssetBytes(cContentFile), environment));
#include "content/compiler/ProtoDataStore.h"
#include "game/EnvConfig.h"
#include "screens/assets/StreamingAssets.h"

namespace Brackwen::Client {

inline constexpr std::string_view cContentFile = "protoData_app.bytes";
inline constexpr std::string_view cContentVersionFile = "protoData_app.bytes.version"; // static hash of the content

void RegisterStoredTypes(const StreamingAssets& files); // only the first call has an effect

// Expressions in the content can refer to `environment`. Content from another build takes longer to load.
Ref<ProtoDataRoot> ReadGameContent(std::vector<uint8_t> compiled, const Ref<Sim::GlobalContexts::Env>& environment,
                                   bool isOfThisBuild = true);

} // namespace Brackwen::Client
