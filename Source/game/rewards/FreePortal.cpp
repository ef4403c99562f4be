#include "game/rewards/FreePortal.h"

#include "core/logging/QzLogger.h"
#include "game/HardCodedProtoIDs.h"
#include "game/MetaSimulation.h"
#include "game/loot/Reward.h"
#include "game/resources/ResourceInventory.h"
#include "game/settings/ProtoMiscellaneous.h"
#include "game/telemetry/SourceSinkEvents.h"

namespace Brackwen::Sim::Meta {

void FreePortal::Describe(DescriptionOf<FreePortal>& type) {
    using Self = FreePortal;
    type.Base<SimObject>().Implements<ISimTimerCallbackHandler>().Mark(Serialization::SerializedType());
    type.Constructor<>();
    QZ_EACH(QZ_SERIALIZED_FIELD, _timerId, _hasGrantedInitial)
    QZ_EACH(QZ_PROPERTY, HasToken, TimeRemaining, GrantTime)
}

Ref<FreePortalConfiguration> FreePortal::Configuration() const {
    const auto misc = Sim()->ProtoResolver()->GetOrDefaultByID<ProtoMiscellaneous>(HardCodedProtoIDs::Misc);
    return misc ? misc->FreePortaConfig : nullptr;
}

bool FreePortal::HasToken() const {
    const Ref<FreePortalConfiguration> portal = Configuration();
    const auto tokens = portal ? MetaSim()->Resources()->Find(portal->FreePortalToken.ProtoID()) : nullptr;
    return tokens && tokens->StackCount() > 0;
}

SimTime FreePortal::GrantTime() const { return _timerId ? _timerId->DueTime : Sim()->Now(); }

void FreePortal::StartSession() {
    QzLogger::LogVerbose(LogChannel, "Starting new session.");
    const Ref<FreePortalConfiguration> portal = Configuration();
    if (!portal || HasToken() || _timerId) return;
    if (_hasGrantedInitial) return GrantToken();
    QzLogger::LogVerbose(LogChannel, "Started timer for initial grant, initial delay {0}", portal->InitialDelay);
    StartGrantTimer(portal->InitialDelay);
}

void FreePortal::StartGrantTimer(SimTimeSpan interval) {
    _timerId = Sim()->ScheduleTimer(Sim()->Now() + interval, RefTo(this));
    QzLogger::LogVerbose(LogChannel, "Grant timer started with timerID: {0}", *_timerId);
}

void FreePortal::OnDueTimer(const SimTimerID&, const AdvanceTarget&) {
    _timerId.reset();
    if (!_hasGrantedInitial) GrantToken(); // later tokens are only granted at the start of a session
}

void FreePortal::GrantToken() {
    const Ref<FreePortalConfiguration> portal = Configuration();
    if (!portal) return;
    _hasGrantedInitial = true;
    Publish(SetSourceSinkFieldsEvent{.Cat01 = "free_portal", .Push = true});
    ClaimLoot(*MetaSim(), {{.Type = LootType::Resource,
                            .Proto = portal->FreePortalToken.Cast<ProtoIdentifiable>(),
                            .Amount = FixedPointNumber(portal->Amount)}});
    Publish(PopSourceSinkFieldsEvent());
    QzLogger::LogVerbose(LogChannel, "Token granted");
    if (portal->Interval > TimeSpan()) StartGrantTimer(portal->Interval);
}

} // namespace Brackwen::Sim::Meta
