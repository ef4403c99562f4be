#pragma once
// Creates the simulations for rounds of bingo, and deserializes those that a room's host has sent.
//
//     const auto builder = New<ZidorSimBuilder>(content, stopwatch);
//     Ref<ZidorSim> alone = builder->CreateNew(*dto);                       // with its own room
//     alone->RoomSim()->InitiateCommands = true;                            // this copy of the room is authoritative
//
//     Ref<ZidorRoomSim> room = builder->CreateRoom(*dto);                   // at a host, shared by all players
//     Ref<ZidorSim> ann = builder->CreateNew(*dto, {}, room);
//
// Use the builder on the thread that runs the simulations, because they publish on that thread's dispatchers.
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

    // Returns a cache for deserializing messages and results from rooms. Deserialized simulations use this builder's
    // content and stopwatch.
    Ref<Serialization::TypeHandler::Cache> CreateMessageCache() const;

private:
    Ref<ElapsedTimeSimTimePolicy> NewPolicy() const;

    Ref<IProtoResolver> _content;
    Ref<IElapsedTimeProvider> _stopwatch;
};

} // namespace Vintrel::Sim::ZidorSim
