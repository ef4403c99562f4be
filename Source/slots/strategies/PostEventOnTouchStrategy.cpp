#include "slots/strategies/PostEventOnTouchStrategy.h"

#include "engine/ui/Screen.h"

namespace ZodaDerira2::Strategies {

QZ_STRATEGY(PostEventOnTouchStrategy, AViewStrategy, (PostEvent), (Enable, SetPostEvent, Reset))

void PostEventOnTouchStrategy::Update() {
    const Screen* screen = Screen::Find(Owner());
    const bool isTouched = screen && std::ranges::any_of(screen->Input.Fingers(), &PointerEvent::isDown);
    const bool wasTouched = std::exchange(_isTouched, isTouched);
    if (!isTouched || wasTouched || !std::exchange(_isEnabled, false)) return;
    if (!PostEvent.empty()) DispatchEvent(PostEvent);
}

Routine PostEventOnTouchStrategy::Enable(Words words) {
    if (!Word(words, 0).empty()) _isEnabled = Word(words, 0, false);
    co_await NextFrame();
}

Routine PostEventOnTouchStrategy::SetPostEvent(Words words) {
    if (!Word(words, 0).empty()) PostEvent = words[0];
    co_await NextFrame();
}

Routine PostEventOnTouchStrategy::Reset() {
    PostEvent = _originalPostEvent;
    co_await NextFrame();
}

} // namespace ZodaDerira2::Strategies
