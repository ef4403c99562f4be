/*
 * Ends a walk whose tables and references nest a thousand deep, naming the table reached then.
 */
#include "BrackwenSim/loot/RandomTableCursor.h"

#include "runtime/text/Format.h"

namespace Brackwen::Sim::Proto {

void RaiseEndlessTable(const ProtoObject& table) {
    throw InvalidOperationException(Format("Random table '{0}' leads back to itself without end.", table.ProtoPath()));
}

} // namespace Brackwen::Sim::Proto
