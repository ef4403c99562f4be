#include "game/downloads/DownloadContext.h"

#include "runtime/time/ManualClock.h"

#include <gmock/gmock.h>

namespace Brackwen::Sim::Proto {
namespace {

using testing::ElementsAre;

struct Status : Object, IDownloadStatus {
    explicit Status(DownloadState state, int32_t requests = 0, int64_t bytes = 0)
        : state(state), requests(requests), bytes(bytes) {}
    DownloadState State() const override { return state; }
    int64_t TotalRemoteBytes() const override { return 0; }
    int64_t TotalLocalBytes() const override { return 0; }
    int64_t RemoteBytesRemaining() const override { return bytes; }
    int64_t LocalBytesRemaining() const override { return 0; }
    int32_t UnpackRequestsRemaining() const override { return requests; }

    DownloadState state;
    int32_t requests;
    int64_t bytes;
};

struct DownloadContextTest : testing::Test {
    std::vector<bool> Ask(const Ref<NextDownloadUpdate>& update, int32_t times) const {
        std::vector<bool> answers;
        while (times-- > 0) answers.push_back(update->ShouldUpdate(*context));
        return answers;
    }

    ManualClock clock;
    const Ref<DownloadContext> context = New<DownloadContext>(clock);
};

TEST_F(DownloadContextTest, RecordsTheRequestsAtTheStartOfEachState) {
    using enum DownloadState;
    for (const auto& [state, requests] : {std::pair(None, 9), {RemoteDownload, 3}, {RemoteDownload, 5}, {Unpacking, 4}})
        context->SetStatus(New<Status>(state, requests));
    EXPECT_THAT(context->UnpackRequestsAtStateStart(),
                ElementsAre(std::pair(RemoteDownload, 3), std::pair(Unpacking, 4)));
    EXPECT_EQ(context->MaxUnpackRequests(), 9);
    EXPECT_EQ(context->UnpackRequestsRemaining(), 4);
}

TEST_F(DownloadContextTest, UpdatesWaitForFramesTimeOrBytes) {
    EXPECT_THAT(Ask(context->DelayFrames(3), 4), ElementsAre(false, false, true, true));
    EXPECT_THAT(Ask(context->DelayFrames(0), 1), ElementsAre(true));

    // First() doesn't query `second`, because Immediately() is already due. The delay of `second` therefore starts
    // below.
    const auto second = context->DelayFrames(2);
    EXPECT_THAT(Ask(context->First({context->Immediately(), second}), 3), ElementsAre(true, true, true));
    EXPECT_THAT(Ask(second, 2), ElementsAre(false, true));

    const auto last = context->Last({context->DelayFrames(2), context->DelaySeconds(1)});
    EXPECT_THAT(Ask(last, 3), ElementsAre(false, false, false));
    clock.Advance(TimeSpan::FromMilliseconds(999));
    EXPECT_THAT(Ask(last, 1), ElementsAre(false));
    clock.Advance(TimeSpan::FromMilliseconds(1));
    EXPECT_THAT(Ask(last, 2), ElementsAre(true, true));

    const auto noBytes = context->WaitRemoteBytesRemaining(-5);
    context->SetStatus(New<Status>(DownloadState::RemoteDownload, 0, 1));
    EXPECT_THAT(Ask(noBytes, 1), ElementsAre(false));
    context->SetStatus(New<Status>(DownloadState::RemoteDownload, 0, 0));
    EXPECT_THAT(Ask(noBytes, 1), ElementsAre(true));
}

} // namespace
} // namespace Brackwen::Sim::Proto
