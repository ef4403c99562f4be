#pragma once
// A command that the client applied, with its time and the simulation's state hashes before and after it. The client
// sends such commands in batches. The server replays them and compares the hashes.
//
//     auto stamped = New<TimeStampedSimCommand>(now, command, hashBefore, hashAfter);
//     SimCommandBatch batch{clock.UtcNow(), {stamped}, sessionID, number};
//     std::string sent = SerializationUtil::SerializeToBase64(batch);
//
// Two time-stamped commands are equal if they have the same time and refer to the same command object. They are ordered
// by time.
#include "runtime/types/Array.h"
#include "simulation/commands/ISimCommand.h"
#include "simulation/time/SimTime.h"

namespace Qz::DeferredSim {

class TimeStampedSimCommand final : public Object {
public:
    TimeStampedSimCommand() = default;
    TimeStampedSimCommand(SimTime time, Ref<ISimCommand> command, int32_t stateHashBefore, int32_t stateHashAfter)
        : _time(time), _command(std::move(command)), _stateHash0(stateHashBefore), _stateHash1(stateHashAfter) {}
    static void Describe(DescriptionOf<TimeStampedSimCommand>& type);

    SimTime Time() const noexcept { return _time; }
    const Ref<ISimCommand>& Command() const noexcept { return _command; }
    int32_t StateHashBefore() const noexcept { return _stateHash0; } // 0 if not computed
    int32_t StateHashAfter() const noexcept { return _stateHash1; }  // 0 if not computed
    const std::string& DccHash() const noexcept { return _dccHash; } // content patch hash; never set by this build

    int32_t CompareTo(const TimeStampedSimCommand& other) const { return _time.CompareTo(other._time); }
    bool Equals(const Object& other) const override;
    int32_t GetHashCode() const override { return _time.GetHashCode(); }
    std::string ToString() const override;

private:
    SimTime _time;
    Ref<ISimCommand> _command;
    int32_t _stateHash0 = 0;
    int32_t _stateHash1 = 0;
    std::string _dccHash;
};

struct SimCommandBatch {
    DateTime ClientSendTimestamp; // UTC
    Array<Ref<TimeStampedSimCommand>> Commands;
    std::string SessionID;
    int32_t SequenceID = 0; // consecutive number of the client's batches

    static void Describe(DescriptionOf<SimCommandBatch>& type);
};

} // namespace Qz::DeferredSim
