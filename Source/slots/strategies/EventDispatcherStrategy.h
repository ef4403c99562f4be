#pragma once
// Sends events with a list of words.
//
//     "wait Events DispatchEvent ShowLamps Left Right"         ShowLamps, with Words{"Left", "Right"}
//
// Other strategies send one string, or nothing: see AViewStrategy.h.
#include "slots/strategies/AViewStrategy.h"

namespace ZodaDerira2::Strategies {

class EventDispatcherStrategy final : public AViewStrategy {
public:
    static void Describe(DescriptionOf<EventDispatcherStrategy>& type);

private:
    Routine DispatchWords(Words words);
};

} // namespace ZodaDerira2::Strategies
