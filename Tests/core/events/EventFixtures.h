#pragma once
// Fixtures for event tests: two payloads, a publisher, and a subscriber that records its calls.
#include "core/events/Publish.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <functional>

namespace Qz::Core::Testing {

struct Scored {
    int32_t points;
};
struct Named {
    std::string name;
    std::string ToString() const { return "named " + name; }
};

class Player : public Object, public IEventPublisher {
public:
    explicit Player(Ref<DirectEventDispatcher> dispatcher_ = {}) : dispatcher(std::move(dispatcher_)) {}
    Ref<DirectEventDispatcher> EventDispatcher() const override { return dispatcher; }

    Ref<DirectEventDispatcher> dispatcher;
};

using Log = std::vector<std::string>;

class RecordingSubscriber : public Object, public IEventSubscriber {
public:
    RecordingSubscriber(Log& log_, std::string name_, int64_t order_ = 0)
        : log(log_), name(std::move(name_)), order(order_) {}
    int64_t DispatchOrder() const override { return order; }
    void OnEvent(const Ref<DirectEventDispatcher>&, const Ref<Event>& evt) override {
        log.push_back(name);
        if (const auto reaction = std::exchange(onNext, {})) reaction(evt);
    }

    Log& log;
    std::string name;
    int64_t order;
    std::function<void(const Ref<Event>&)> onNext; // called for the next event only
};

} // namespace Qz::Core::Testing
