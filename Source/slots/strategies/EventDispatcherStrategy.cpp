#include "slots/strategies/EventDispatcherStrategy.h"

namespace ZodaDerira2::Strategies {

void EventDispatcherStrategy::Describe(DescriptionOf<EventDispatcherStrategy>& type) {
    type.Base<AViewStrategy>();
    type.Constructor<>();
    type.Method("DispatchEvent", &AViewStrategy::CallWithWords<&EventDispatcherStrategy::DispatchWords>, {"words"});
}

Routine EventDispatcherStrategy::DispatchWords(Words words) {
    DispatchEvent(Word(words, 0), words.empty() ? Words() : Words(words.begin() + 1, words.end()));
    co_await NextFrame();
}

} // namespace ZodaDerira2::Strategies
