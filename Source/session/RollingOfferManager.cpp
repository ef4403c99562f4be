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
        const std::optional<RollingOfferUserAttribute> known = co_await session->GetRollingOfferUserAttribute(id);
        if (!known) continue;
        SeasonCompleted = known->SeasonCompleted;
        LastSeasonCompleted = known->LastSeasonCompleted;
        const RollingOfferUserAttribute* here = GetRollingOfferAttribute(id);
        const bool isBehind = // steps that the player has just taken may still be on the way to the server
            here && here->RollingOfferEconEQModifier.size() > known->RollingOfferEconEQModifier.size();
        if (known->StartTime > 0 && !isBehind) SetRollingOfferAttribute(*known, id);
    }
}

} // namespace Brackwen::Client
