#include "session/GameContent.h"

#include "expressions/members/ContextResolver.h"
#include "serialization/registration/RegisterTypes.h"
#include "server/ServerTypes.h"

namespace Brackwen::Client {

void RegisterStoredTypes(const StreamingAssets& files) {
    [[maybe_unused]] static const bool sIsDone = [&] {
        Server::RegisterServerTypes(); // needed offline, where the client runs the server itself
        // serialization.json must exist: without it, everything would be stored with the wrong versions.
        Serialization::TypeRegistry::SetShippedFiles([files](std::string_view name) {
            const bool mayBeMissing = name != "serialization.json";
            return mayBeMissing && !files.Has(name) ? std::nullopt : std::optional(files.LoadStreamingAssetText(name));
        });
        Serialization::TypeRegistry::RunOnceInitialization();
        return true;
    }();
}

Ref<ProtoDataRoot> ReadGameContent(std::vector<uint8_t> compiled, const Ref<Sim::GlobalContexts::Env>& environment,
                                   bool isOfThisBuild) {
    using enum Sim::Proto::LoadType;
    const auto contexts = New<Express::ContextResolver>();
    contexts->SetCustomCreateInstance<Sim::GlobalContexts::Env>([environment] { return environment; });
    const auto content =
        ProtoDataRoot::LoadFromBinary(std::move(compiled), contexts, isOfThisBuild ? Direct : Deferred);
    if (!isOfThisBuild) content->GetAllProtos(); // detects corrupt content now instead of during the game
    return content;
}

} // namespace Brackwen::Client
