#pragma once
// Reads what the game's content program (Programs/content) has installed: the compiled content, and the versions in
// which earlier builds of the game stored their types. ReadGameContent also reads newer content that was downloaded.
//
//     const StreamingAssets files(installed);
//     RegisterStoredTypes(files);                   // call it first, or players can't continue after an update
//     content->SetLoadedData(ReadGameContent(files.LoadStreamingAssetBytes(cContentFile), environment));
#include "content/compiler/ProtoDataStore.h"
#include "game/EnvConfig.h"
#include "screens/assets/StreamingAssets.h"

namespace Brackwen::Client {

inline constexpr std::string_view cContentFile = "protoData_app.bytes";
inline constexpr std::string_view cContentVersionFile = "protoData_app.bytes.version"; // contains its static hash

void RegisterStoredTypes(const StreamingAssets& files); // once per process

// Expressions in the content can use the environment. Content of another build of the game takes longer to load.
Ref<ProtoDataRoot> ReadGameContent(std::vector<uint8_t> compiled, const Ref<Sim::GlobalContexts::Env>& environment,
                                   bool isOfThisBuild = true);

} // namespace Brackwen::Client
