#include "simulation/commands/TimeStampedSimCommand.h"

#include "runtime/text/Format.h"
#include "serialization/Markup.h"

namespace Qz::DeferredSim {

QZ_SERIALIZED_RECORD(SimCommandBatch, ClientSendTimestamp, Commands, SessionID, SequenceID)

void TimeStampedSimCommand::Describe(DescriptionOf<TimeStampedSimCommand>& type) {
    using Serialization::SerializedField;
    type.Mark(Serialization::SerializedType());
    type.Constructor<>();
    type.Field("_time", &TimeStampedSimCommand::_time).Mark(SerializedField());
    type.Field("_command", &TimeStampedSimCommand::_command).Mark(SerializedField());
    type.Field("_stateHash0", &TimeStampedSimCommand::_stateHash0).Mark(SerializedField());
    type.Field("_stateHash1", &TimeStampedSimCommand::_stateHash1).Mark(SerializedField());
    type.Field("_dccHash", &TimeStampedSimCommand::_dccHash).Mark(SerializedField());
    type.Property("Time", &TimeStampedSimCommand::Time);
    type.Property("Command", &TimeStampedSimCommand::Command);
    type.Property("StateHashBefore", &TimeStampedSimCommand::StateHashBefore);
    type.Property("StateHashAfter", &TimeStampedSimCommand::StateHashAfter);
    type.Property("DccHash", &TimeStampedSimCommand::DccHash);
}

bool TimeStampedSimCommand::Equals(const Object& other) const {
    const auto* stamped = dynamic_cast<const TimeStampedSimCommand*>(&other);
    return stamped && _time == stamped->_time && _command == stamped->_command;
}

std::string TimeStampedSimCommand::ToString() const {
    return Format("{0} @ {1} ({2})", _command, _time, _time.Ticks());
}

} // namespace Qz::DeferredSim
