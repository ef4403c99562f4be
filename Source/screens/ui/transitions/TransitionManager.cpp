#include "screens/ui/transitions/TransitionManager.h"

#include "core/logging/QzLogger.h"
#include "engine/ui/DescribeComponent.h"

namespace Brackwen::Client {

using enum TransitionState;

QZ_COMPONENT(DialogTransitionOffsetter, Component, Offset)
QZ_COMPONENT(TransitionManager, Component)

const TransitionManager::Request TransitionManager::cOpen{
    &DialogTransitionBase::HandleOpen, &DialogTransitionBase::TransitionOpen, lifecycle_revealing, revealed};
const TransitionManager::Request TransitionManager::cReshow{
    &DialogTransitionBase::HandleReshow, &DialogTransitionBase::TransitionReshow, stack_revealing, revealed};
const TransitionManager::Request TransitionManager::cHide{
    &DialogTransitionBase::HandleHide, &DialogTransitionBase::TransitionHide, stack_hiding, stack_hidden};
const TransitionManager::Request TransitionManager::cClose{
    &DialogTransitionBase::HandleClose, &DialogTransitionBase::TransitionClose, lifecycle_closing, lifecycle_closed};

void TransitionManager::RegisterChildTransition(DialogTransitionBase& transition,
                                                const DialogTransitionOffsetter* offsetter) {
    const Object* key = offsetter ? &offsetter->Owner() : &transition.Owner();
    auto element = std::ranges::find(_elements, key, &Element::key);
    if (element == _elements.end()) element = _elements.insert(element, {key, offsetter ? offsetter->Offset : 0, {}});
    element->transitions.emplace_back(&transition);
}

// A run doesn't wait for a transition that is destroyed.
void TransitionManager::UnregisterChildTransition(DialogTransitionBase& transition) {
    for (Element& element : _elements)
        std::erase_if(element.transitions, [&](const auto& each) { return each.Get() == &transition; });
    std::erase_if(_elements, [](const Element& element) { return element.transitions.empty(); });
    if (IsActive() && std::ranges::find(_awaited, &transition) != _awaited.end()) SingleTransitionCompleted(transition);
}

void TransitionManager::Initialize() {
    for (const Element& element : std::vector(_elements))
        for (const auto& transition : element.transitions) {
            if (!transition) continue;
            try {
                transition->Initialize();
            } catch (...) {
                QzLogger::LogError("TransitionManager",
                                   "Transition Manager Transition Initialize Failed on GameObject {0} - Transition {1}",
                                   Owner().Name, transition->GetType().Name());
                throw;
            }
        }
}

bool TransitionManager::Reveal(Done done) {
    Initialize();
    if (_current == lifecycle_revealing || _current == revealed || _current == stack_revealing) {
        if (done) done();
        return false;
    }
    Run(_current == lifecycle_hidden ? cOpen : cReshow, std::move(done));
    return true;
}

bool TransitionManager::StackHide(Done done) {
    Initialize();
    if (_current == stack_hiding || _current == stack_hidden) return false;
    Run(cHide, std::move(done));
    return true;
}

bool TransitionManager::Close(Done done) {
    Initialize();
    if (_current == lifecycle_closing || _current == lifecycle_closed) return false;
    Run(cClose, std::move(done));
    return true;
}

void TransitionManager::Run(const Request& request, Done done) {
    _desired = request.end;
    _desiredDone = std::move(done);
    if (!_awaited.empty()) return;
    _current = request.during;
    _end = request.end;
    _currentDone = _desiredDone;

    // All transitions are added to `_awaited` before the first one starts, because it may end immediately.
    struct Starting {
        Ref<DialogTransitionBase> transition;
        float delay;
    };
    std::vector<Starting> starting;
    for (const Element& element : _elements) {
        float delay = 0;
        for (const auto& transition : element.transitions) {
            if (transition && (*transition).*request.handles) starting.push_back({transition.Lock(), delay});
            delay += element.offset;
        }
    }
    if (starting.empty()) return Complete();
    for (const Starting& each : starting) _awaited.push_back(each.transition.Get());
    const uint64_t run = ++_runNumber;
    for (const Starting& each : starting) {
        if (run != _runNumber) return; // a transition has led to an immediate change or to the next request
        StartTransition(*each.transition, request, each.delay);
    }
}

void TransitionManager::StartTransition(DialogTransitionBase& transition, const Request& request, float delay) {
    const auto start = [manager = Handle<TransitionManager>(this), &request, target = Handle(&transition)] {
        if (!target) return;
        ((*target).*request.start)([manager](DialogTransitionBase& completed) {
            if (manager) manager->SingleTransitionCompleted(completed);
        });
    };
    if (delay <= 0) return start();
    _delayed.push_back(
        GetWorld().Animations.Start({.target = &transition, .seconds = delay, .isUnscaled = true, .done = start}));
}

void TransitionManager::SingleTransitionCompleted(DialogTransitionBase& transition) {
    if (std::erase(_awaited, &transition) == 0) {
        QzLogger::LogError("TransitionManager",
                           "SingleTransitionCompleted failed to remove awaited transition: {0}, {1}",
                           transition.Owner().Name, transition.GetType().Name());
        return;
    }
    if (_awaited.empty()) Complete();
}

void TransitionManager::Complete() {
    const Ref<TransitionManager> keepAlive = RefTo(this);
    _delayed.clear();
    _current = _end;
    if (const Done done = std::exchange(_currentDone, nullptr)) done();
    if (IsDestroyed() || !_awaited.empty() || _current == _desired) return;
    if (_desired == revealed)
        Reveal(std::move(_desiredDone));
    else if (_desired == stack_hidden)
        StackHide(std::move(_desiredDone));
    else if (_desired == lifecycle_closed)
        Close(std::move(_desiredDone));
}

void TransitionManager::Jump(TransitionState state, void (DialogTransitionBase::*jump)()) {
    Initialize();
    ++_runNumber;
    for (const TweenId delayed : std::exchange(_delayed, {})) GetWorld().Animations.Stop(delayed);
    _currentDone = _desiredDone = nullptr;
    _awaited.clear();
    _current = _desired = _end = state;
    for (const Element& element : std::vector(_elements))
        for (const auto& transition : element.transitions)
            if (transition) ((*transition).*jump)();
}

} // namespace Brackwen::Client
