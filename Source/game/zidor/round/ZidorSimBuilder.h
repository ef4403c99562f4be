#pragma once
// Makes rounds of bingo, and reads those that were sent.
//
//     const auto builder = New<ZidorSimBuilder>(content, stopwatch);
//     Ref<ZidorSim> alone = builder->CreateNew(*dto);                       // with a room of its own
//     alone->RoomSim()->InitiateCommands = true;                            // nobody else decides in this room
//
//     Ref<ZidorRoomSim> room = builder->CreateRoom(*dto);                   // at a host, for all players
//     Ref<ZidorSim> ann = builder->CreateNew(*dto, {}, room);
//
// Use it on the thread that runs the simulations: they publish on that thread's dispatchers.
#include "game/zidor/round/ZidorSim.h"

namespace Vintrel::Sim::ZidorSim {

class ZidorSimBuilder final : public Object {
public:
    // A frame is one tick of a TimeSpan. Updates are at least a tenth of a second apart, unless a timer is due earlier.
    static constexpr int64_t TicksPerFrame = 1;
    static constexpr TimeSpan cMinUpdateInterval = TimeSpan::FromMilliseconds(100);

    ZidorSimBuilder(Ref<IProtoResolver> content, Ref<IElapsedTimeProvider> stopwatch)
        : _content(std::move(content)), _stopwatch(std::move(stopwatch)) {}

    Ref<ZidorSim> CreateNew(const ZidorSimDTO& dto, const Ref<ProtoScriptedZidorGame>& scriptedGame = {},
                            Ref<ZidorRoomSim> room = {}) const;
    Ref<ZidorRoomSim> CreateRoom(const ZidorSimDTO& dto, const Ref<ProtoScriptedZidorGame>& scriptedGame = {}) const;

    // For reading messages from rooms, and their results: simulations in them use this content, stopwatch and thread.
    Ref<Serialization::TypeHandler::Cache> CreateMessageCache() const;

private:
    Ref<ElapsedTimeSimTimePolicy> NewPolicy() const;

    Ref<IProtoResolver> _content;
    Ref<IElapsedTimeProvider> _stopwatch;
};

} // namespace Vintrel::Sim::ZidorSim
