#pragma once
// What is done in a room. The room's host applies a command, writes down when and what came of it, and sends it on to
// everybody, who does the same to his copy of the room.
//
//     const auto call = New<RoomCommands::CallZidor>();
//     call->QzID = 42;
//     call->Zidor = pattern;
//     room->HandleCommand(*call);                                  // call->Event tells whether it counted
#include "game/zidor/room/RoomState.h"
#include "simulation/time/SimTime.h"

#include <functional>

namespace Vintrel::Sim::ZidorSim::RoomCommands {

class Command : public Object {
public:
    static void Describe(DescriptionOf<Command>& type);

    SimTime CommandTime; // when it was issued
    SimTime HandledTime; // when the host handled it
    int64_t QzID = 0;    // the player whose command it is
    int32_t RemainingBingos = -1;
    Ref<ZidorRoomSim> Room; // the copy that is to follow it, where it was received. Isn't sent
};

class Join final : public Command {
public:
    static void Describe(DescriptionOf<Join>& type);

    int32_t CardCount = 0;
    std::string PlayerName;
    PlayersUpdatedEvent Event; // events aren't sent: each room fills in its own
};

class Leave final : public Command {
public:
    static void Describe(DescriptionOf<Leave>& type);

    PlayersUpdatedEvent Event;
};

class CallZidor final : public Command {
public:
    static void Describe(DescriptionOf<CallZidor>& type);

    int32_t CardIndex = 0;
    ProtoRef<ProtoZidorPattern> Zidor;
    PlayerCalledZidorEvent Event;
};

class CallJackpot final : public Command {
public:
    static void Describe(DescriptionOf<CallJackpot>& type);

    int32_t CardIndex = 0;
    ProtoRef<ProtoZidorPattern> Zidor;
    PlayerCalledJackpotEvent Event;
};

// Brings a follower back on track.
class Refresh final : public Command {
public:
    static void Describe(DescriptionOf<Refresh>& type);

    Ref<class StateData> StateData;
};

// What somebody does about each class of commands: exactly of that class.
//
//     static const Handlers<ZidorRoomSim> sHandlers{On(&ZidorRoomSim::HandleJoin), …};
template<class TSelf> using Handlers = Dictionary<const Type*, std::function<void(TSelf&, Command&)>>;

template<class TSelf, class TCommand>
std::pair<const Type* const, std::function<void(TSelf&, Command&)>> On(void (TSelf::*handle)(TCommand&)) {
    return {&TypeOf<TCommand>(),
            [handle](TSelf& self, Command& command) { (self.*handle)(static_cast<TCommand&>(command)); }};
}

} // namespace Vintrel::Sim::ZidorSim::RoomCommands
