#pragma once
// The commands of a room. The room's host applies a command, notes its time and its result, and sends it on to
// everybody. They apply it to their own copies of the room.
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
    Ref<ZidorRoomSim> Room; // the receiver's copy of the room, to which it applies. Isn't sent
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

// Sends the host's state to copies of the room that no longer match it.
class Refresh final : public Command {
public:
    static void Describe(DescriptionOf<Refresh>& type);

    Ref<class StateData> StateData;
};

// Functions that handle commands, by the exact class of the command.
//
//     static const Handlers<ZidorRoomSim> sHandlers{On(&ZidorRoomSim::HandleJoin), …};
template<class TSelf> using Handlers = Dictionary<const Type*, std::function<void(TSelf&, Command&)>>;

template<class TSelf, class TCommand>
std::pair<const Type* const, std::function<void(TSelf&, Command&)>> On(void (TSelf::*handle)(TCommand&)) {
    return {&TypeOf<TCommand>(),
            [handle](TSelf& self, Command& command) { (self.*handle)(static_cast<TCommand&>(command)); }};
}

} // namespace Vintrel::Sim::ZidorSim::RoomCommands
