#include "core/events/Subscriber.h"
#include "core/logging/BufferedChannelLogger.h"
#include "simulation/telemetry/TelemetryReceivers.h"
#include "simulation/telemetry/TelemetryType.h"

using namespace Qz;
using namespace Qz::DeferredSim;
using testing::ElementsAre;

namespace {

// Makes `receiver` forward its events to a recorder that adds them to `reached`. Returns `receiver`.
template<class T> Ref<T> AppendRecorder(std::vector<Ref<TelemetryEvent>>& reached, const Ref<T>& receiver) {
    auto end = New<DelegateTelemetryReceiver>();
    end->AddOnTelemetryEvent([&reached](const Ref<TelemetryEvent>& evt) { reached.push_back(evt); });
    end->SetNextReceiver(NullTelemetryReceiver::Singleton());
    receiver->SetNextReceiver(end);
    return receiver;
}

} // namespace

TEST(Telemetry, TypesKeepTheirNamesAndNumbers) {
    EXPECT_EQ(static_cast<int32_t>(TelemetryType::ZidorGameEnd), 30);
    EXPECT_EQ(TextOf(static_cast<TelemetryType>(53)), "DebugLog");
    EXPECT_EQ(static_cast<int32_t>(TelemetryType::StartupTimeoutWarning), 71);
}

TEST(Telemetry, EventBuildsItsJsonOnce) {
    auto evt = New<TelemetryEvent>(TelemetryType::LevelUp);
    evt->Categories = {{"a", 1}};
    evt->SetAdditionalDetails({{"b", 2}});
    EXPECT_THROW(evt->SetAdditionalDetails({{"b", 3}}), ArgumentException);
    EXPECT_EQ(evt->ToJson(), (JsonObject{{"a", 1}, {"json", "{\"b\":2}"}}));
    evt->AdditionalDetails.Set("c", 3);
    EXPECT_EQ(evt->ToJson()["json"], "{\"b\":2}");
    EXPECT_EQ(New<TelemetryEvent>(*evt)->ToJson()["json"], "{\"b\":2,\"c\":3}");
}

TEST(Telemetry, FiltersByType) {
    const auto log = New<TelemetryEvent>(TelemetryType::DebugLog),
               jackpot = New<TelemetryEvent>(TelemetryType::Jackpot);
    for (auto mode : {TypeFilterTelemetryReceiver::Modes::Block, TypeFilterTelemetryReceiver::Modes::Pass}) {
        std::vector<Ref<TelemetryEvent>> reached;
        auto filter = AppendRecorder(reached, New<TypeFilterTelemetryReceiver>());
        filter->Mode = mode;
        filter->AddToFilterSet("DebugLog");
        filter->HandleEvent(log);
        filter->HandleEvent(jackpot);
        EXPECT_THAT(reached, ElementsAre(mode == TypeFilterTelemetryReceiver::Modes::Pass ? log : jackpot));
    }
}

TEST(Telemetry, ForkedCopyIsDecoratedSeparately) {
    std::vector<Ref<TelemetryEvent>> reached, forked;
    auto decorator = AppendRecorder(forked, New<DetailDecoratingTelemetryReceiver>());
    decorator->AddDecorator("Jackpot", [](JsonObject& details) { details.Set("first", 1); });
    decorator->AddDecorator("Jackpot", [](JsonObject& details) { details.Set("second", details["first"]); });
    decorator->AddDecorator("DebugLog", [](JsonObject& details) { details.Set("wrong", 1); });
    auto fork = AppendRecorder(reached, New<ForkingTelemetryReceiver>(decorator));
    fork->HandleEvent(New<TelemetryEvent>(TelemetryType::Jackpot));
    ASSERT_TRUE(reached.size() == 1 && forked.size() == 1);
    EXPECT_TRUE(reached[0]->AdditionalDetails.IsEmpty());
    EXPECT_EQ(forked[0]->AdditionalDetails, (JsonObject{{"first", 1}, {"second", 1}}));
}

TEST(Telemetry, EventsAreLoggedAndPublished) {
    auto logger = New<Utils::BufferedChannelLogger>(Utils::LoggingLevel::Verbose);
    auto chain = New<LoggingTelemetryReceiver>(logger);
    auto dispatcher = New<Core::DirectEventDispatcher>();
    chain->SetNextReceiver(New<EventDispatchingTelemetryReceiver>(dispatcher, "stats"));
    Core::Subscriber subscriber;
    std::vector<std::string> published;
    subscriber.SubscribeGlobal(dispatcher, [&](const PublishTelemetryEvent& evt) {
        published.push_back(evt.Stream + TextOf(evt.TelemetryEvent->EventType));
    });
    auto evt = New<TelemetryEvent>(TelemetryType::Chat);
    evt->InputParams.Set("n", 1);
    chain->HandleEvent(evt);
    EXPECT_THAT(published, ElementsAre("statsChat"));
    logger->Foreach([](const Utils::BufferedChannelLogger::Entry& entry) {
        EXPECT_EQ(entry.Message, "Telemetry event - t: Chat, st: {\"n\":1}, details: {}");
    });
}
