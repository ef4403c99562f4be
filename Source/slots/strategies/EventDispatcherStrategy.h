#pragma once
// Sends events whose data is a list of words.
//
//     "wait Events DispatchEvent ShowLamps Left Right"         ShowLamps, with Words{"Left", "Right"}
//
// On other strategies, DispatchEvent sends a single string or no data: see AViewStrategy.h.
#include "slots/strategies/AViewStrategy.h"

namespace ZodaDerira2::Strategies {

class EventDispatcherStrategy final : public AViewStrategy {
public:
    static void Describe(DescriptionOf<EventDispatcherStrategy>& type);

private:
    Routine DispatchWords(Words words);
};

} // namespace ZodaDerira2::Strategies
