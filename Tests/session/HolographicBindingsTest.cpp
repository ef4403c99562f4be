#include "session/commands/HolographicBindings.h"

#include "core/events/EventRecorder.h"
#include "core/events/Subscriber.h"
#include "core/utilities/QzBindable.h"
#include "screens/binding/models/PrimitiveModel.h"

#include <gmock/gmock.h>

namespace Brackwen::Client {
namespace {

using testing::ElementsAre;

struct Coins final : Object, IEventPublisher {
    Ref<DirectEventDispatcher> EventDispatcher() const override { return dispatcher; }
    const Ref<DirectEventDispatcher> dispatcher = New<DirectEventDispatcher>();
    QzBindable<int32_t> amount;
    WeakEvent<> onSpent;
};

TEST(HolographicBindingsTest, ShowEachValueWhenItsEventIsPlayedBack) {
    const auto coins = New<Coins>();
    const auto token = New<WeakToken>();
    auto model = New<IntModel>();
    static std::vector<int32_t> sSeen;
    sSeen.clear();
    SetupHolographicBinding(coins->amount, coins, model, token, [](int32_t amount) { return amount * 10; });
    SetupHolographicBinding(
        coins->amount, coins, [](int32_t amount) { sSeen.push_back(amount); }, token);
    SetupHolographicBinding(
        coins->onSpent, coins, [] { sSeen.push_back(-1); }, token);

    const auto recorder = New<EventRecorder>(coins->dispatcher);
    recorder->StartRecording();
    coins->amount.SetValue(5);
    coins->amount.SetValue(7);
    coins->onSpent.Invoke();
    token->Invoke();
    coins->amount.SetValue(9);
    EXPECT_THAT(sSeen, ElementsAre());
    EXPECT_EQ(model->Value(), 0);

    const auto presentation = New<DirectEventDispatcher>();
    Subscriber subscriber;
    subscriber.SubscribeGlobal(presentation, [](const HolographicEvent& event) { event.Invoke(); });
    std::vector<int32_t> shown;
    for (const Ref<Event>& event : recorder->StopRecording().RetrieveEvents()) {
        presentation->Publish(event);
        shown.push_back(model->Value());
    }
    EXPECT_THAT(shown, ElementsAre(50, 50, 70, 70, 70));
    EXPECT_THAT(sSeen, ElementsAre(5, 7, -1));
}

} // namespace
} // namespace Brackwen::Client
