#include "screens/frame/FrameUpdates.h"

#include "client/fixtures/ClientFixtures.h"

using Qz::DeferredClient::Testing::Log;
using testing::ElementsAre;

namespace Brackwen::Client {

namespace {

class LoggingSystem final : public Object, public IPerFrameUpdate {
public:
    LoggingSystem(std::string name, int32_t priority, Log& log)
        : _name(std::move(name)), _priority(priority), _log(log) {}
    int32_t Priority() const override { return _priority; }
    void Update(float) override {
        _log.push_back(_name);
        if (onUpdate) onUpdate();
    }
    std::function<void()> onUpdate;

private:
    std::string _name;
    int32_t _priority;
    Log& _log;
};

struct FrameUpdatesTest : testing::Test {
    Log log;
    Ref<FrameUpdates> updates = New<FrameUpdates>();
    Ref<LoggingSystem> low = New<LoggingSystem>("low", 0, log), high = New<LoggingSystem>("high", 10, log),
                       late = New<LoggingSystem>("late", 5, log);
    FrameUpdatesTest() {
        updates->RegisterForUpdate(low);
        updates->RegisterForUpdate(high);
    }
    Log Frame() {
        updates->Update(0);
        return std::exchange(log, {});
    }
};

} // namespace

TEST_F(FrameUpdatesTest, RegistrationsAndRemovalsDuringAFrameApplyToTheNext) {
    high->onUpdate = [&] {
        updates->RegisterForUpdate(late);
        updates->RemoveFromUpdate(low);
    };
    EXPECT_THAT(Frame(), ElementsAre("high", "low"));
    EXPECT_THAT(Frame(), ElementsAre("high", "late"));
}

TEST_F(FrameUpdatesTest, OnlyTheLastRegistrationOrRemovalCounts) {
    updates->RegisterForUpdate(late);
    updates->RemoveFromUpdate(late);
    updates->RemoveFromUpdate(low);
    updates->RegisterForUpdate(low);
    EXPECT_THAT(Frame(), ElementsAre("high", "low"));
    updates->RemoveFromUpdate(low);
    updates->RegisterForUpdate(low);
    EXPECT_THAT(Frame(), ElementsAre("high", "low"))
        << "a system that is removed and registered again must be updated only once";
}

TEST_F(FrameUpdatesTest, UpdatesOtherSystemsAfterAnExceptionButNotAfterStop) {
    high->onUpdate = [] { throw InvalidOperationException("broken"); };
    EXPECT_THROW(updates->Update(0), InvalidOperationException);
    EXPECT_THAT(std::exchange(log, {}), ElementsAre("high", "low"));
    high->onUpdate = [&] { updates->Stop(); };
    EXPECT_THAT(Frame(), ElementsAre("high"));
    EXPECT_THAT(Frame(), ElementsAre());
}

} // namespace Brackwen::Client
