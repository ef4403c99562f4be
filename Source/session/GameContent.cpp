#include "session/GameContent.h"

#include "expressions/members/ContextResolver.h"
#include "serialization/registration/RegisterTypes.h"
#include "server/ServerTypes.h"

namespace Brackwen::Client {

void RegisterStoredTypes(const StreamingAssets& files) {
    [[maybe_unused]] static const bool sIsDone = [&] {
        Server::RegisterServerTypes(); // when offline, the client runs its own server
        // Without serialization.json everything would be stored under wrong versions, so it must exist.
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
    if (!isOfThisBuild) content->GetAllProtos(); // loads all of it now, so that damage can't show during the game
    return content;
}

} // namespace Brackwen::Client
