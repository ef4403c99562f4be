#include "game/zidor/round/ZidorSimBuilder.h"

#include "content/IProtoResolver.h"
#include "core/random/LCGRandom.h"
#include "game/EventDomains.h"
#include "game/zidor/content/ProtoScriptedZidorGame.h"

namespace Vintrel::Sim::ZidorSim {

Ref<ElapsedTimeSimTimePolicy> ZidorSimBuilder::NewPolicy() const {
    return New<ElapsedTimeSimTimePolicy>(_stopwatch, TicksPerFrame, cMinUpdateInterval.ticks / TicksPerFrame);
}

Ref<ZidorRoomSim> ZidorSimBuilder::CreateRoom(const ZidorSimDTO& dto,
                                              const Ref<ProtoScriptedZidorGame>& scriptedGame) const {
    // The room gets its own seed, so that the balls don't reveal the player's other random numbers.
    return New<ZidorRoomSim>(SimEventDomains::ZidorRoomSim()->Dispatcher(), dto.Proto, _content, NewPolicy(),
                             LCGRandom::CreateSeed(dto.SimSeed), scriptedGame);
}

Ref<ZidorSim> ZidorSimBuilder::CreateNew(const ZidorSimDTO& dto, const Ref<ProtoScriptedZidorGame>& scriptedGame,
                                         Ref<ZidorRoomSim> room) const {
    if (!room) room = CreateRoom(dto, scriptedGame);
    const auto sim =
        New<ZidorSim>(SimEventDomains::ZidorSim()->Dispatcher(), _content, NewPolicy(), dto, room, scriptedGame);
    sim->CoordinateTime(room->CommandTime()); // the player may join late
    return sim;
}

Ref<Serialization::TypeHandler::Cache> ZidorSimBuilder::CreateMessageCache() const {
    auto cache = Serialization::TypeHandler::Cache::Global()->CreateCache();
    TryRegisterLoad(*cache, _content);
    const auto createAs = [&]<class T>(const Ref<Core::EventDomain>& domain) {
        cache->GetHandler(TypeOf<T>()).hooks.create = [content = _content, policy = NewPolicy(),
                                                       dispatcher = domain->Dispatcher()](const Type&) -> Ref<Object> {
            return New<T>(dispatcher, content, policy);
        };
    };
    createAs.template operator()<ZidorSim>(SimEventDomains::ZidorSim());
    createAs.template operator()<ZidorRoomSim>(SimEventDomains::ZidorRoomSim());
    return cache;
}

} // namespace Vintrel::Sim::ZidorSim
