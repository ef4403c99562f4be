#include "game/telemetry/LinkIdManager.h"

#include "game/MetaSimulation.h"

namespace Brackwen::Sim {

static constexpr TimeSpan cMoment = TimeSpan::FromMilliseconds(250);

const PersistenceID& LinkIdManager::PID() {
    static const PersistenceID sPID("link_id_manager");
    return sPID;
}

void LinkIdManager::Describe(DescriptionOf<LinkIdManager>& type) {
    using Self = LinkIdManager;
    type.Mark(Serialization::SerializedType());
    type.Constructor<>();
    QZ_EACH(QZ_SERIALIZED_FIELD, _linkId, _timestamp, _isLocked)
}

int64_t LinkIdManager::GetLinkIdAsLong(const MetaSimulation& sim) {
    const SimTime now = sim.Now();
    const bool isSameMoment = _timestamp != SimTime::Zero && now - _timestamp < cMoment && _timestamp - now < cMoment;
    if (!_isLocked && !isSameMoment) Generate(sim);
    return _linkId;
}

void LinkIdManager::LockLinkId(const MetaSimulation& sim) {
    _isLocked = true;
    Generate(sim);
}

void LinkIdManager::UnlockLinkId() {
    _isLocked = false;
    _timestamp = SimTime::Zero;
}

void LinkIdManager::Generate(const MetaSimulation& sim) {
    _timestamp = sim.Now();
    _linkId = (_timestamp.ToDateTime() - DateTime::UnixEpoch).ticks / TimeSpan::FromMilliseconds(1).ticks;
}

} // namespace Brackwen::Sim
