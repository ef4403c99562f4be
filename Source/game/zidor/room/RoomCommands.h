#pragma once
// Commands that change the state of a room. The room's host applies a command, records the time and the result in it,
// and broadcasts it. The clients then apply it to their own copies of the room.
//
//     const auto call = New<RoomCommands::CallZidor>();
//     call->QzID = 42;
//     call->Zidor = pattern;
//     room->HandleCommand(*call);                                  // call->Event shows whether the call was accepted
#include "game/zidor/room/RoomState.h"
#include "simulation/time/SimTime.h"

#include <functional>

namespace Vintrel::Sim::ZidorSim::RoomCommands {

class Command : public Object {
public:
    static void Describe(DescriptionOf<Command>& type);

    SimTime CommandTime; // when the command was issued
    SimTime HandledTime; // when the host handled the command
    int64_t QzID = 0;    // the player who issued the command
    int32_t RemainingBingos = -1;
    Ref<ZidorRoomSim> Room; // the receiver's copy of the room; not serialized
};

class Join final : public Command {
public:
    static void Describe(DescriptionOf<Join>& type);

    int32_t CardCount = 0;
    std::string PlayerName;
    PlayersUpdatedEvent Event; // not serialized: each copy of the room fills in its own event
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

// Sends the host's state to copies of the room that are out of sync.
class Refresh final : public Command {
public:
    static void Describe(DescriptionOf<Refresh>& type);

    Ref<class StateData> StateData;
};

// Maps the exact class of a command to the function that handles it.
//
//     static const Handlers<ZidorRoomSim> sHandlers{On(&ZidorRoomSim::HandleJoin), …};
template<class TSelf> using Handlers = Dictionary<const Type*, std::function<void(TSelf&, Command&)>>;

template<class TSelf, class TCommand>
std::pair<const Type* const, std::function<void(TSelf&, Command&)>> On(void (TSelf::*handle)(TCommand&)) {
    return {&TypeOf<TCommand>(),
            [handle](TSelf& self, Command& command) { (self.*handle)(static_cast<TCommand&>(command)); }};
}

} // namespace Vintrel::Sim::ZidorSim::RoomCommands
