#include "session/RollingOfferManager.h"

#include "game/liveevents/EventScheduler.h"
#include "game/liveevents/ProtoScheduledEvent.h"

namespace Brackwen::Client {

std::string RollingOfferIdOf(const Sim::Meta::ScheduledEvent& event) {
    const std::string path = event.Proto()->ProtoPath();
    return path.substr(path.rfind('.') + 1) + "_" + event.EventId();
}

Task<> RollingOfferManager::GetRollingOfferUserAttribute() {
    const Ref<MetaSimulation> player = _player->Sim();
    const Ref<IMetaServerSession> session = _sessions->Session();
    if (!player || !session) co_return;
    for (const auto& event : player->EventScheduler()->GetAllActiveRollingOfferScheduledEvent()) {
        const std::string id = RollingOfferIdOf(*event);
        const std::optional<RollingOfferUserAttribute> fromServer = co_await session->GetRollingOfferUserAttribute(id);
        if (!fromServer) continue;
        SeasonCompleted = fromServer->SeasonCompleted;
        LastSeasonCompleted = fromServer->LastSeasonCompleted;
        const RollingOfferUserAttribute* stored = GetRollingOfferAttribute(id);
        const bool isServerBehind = // the player's latest steps may not have reached the server yet
            stored && stored->RollingOfferEconEQModifier.size() > fromServer->RollingOfferEconEQModifier.size();
        if (fromServer->StartTime > 0 && !isServerBehind) SetRollingOfferAttribute(*fromServer, id);
    }
}

} // namespace Brackwen::Client
