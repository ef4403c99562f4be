#include "screens/frame/ThrottlingWorkloadTree.h"

#include <gmock/gmock.h>

#include <functional>

namespace Qz::DeferredClient {
namespace {

using enum WorkloadStatus;
using Node = ThrottlingWorkloadTree::Node;
using testing::ElementsAre;

using Log = std::vector<std::string>;

// A workload that logs each call, runs `work`, and returns `status`. Reentrant calls are logged with an apostrophe.
class Scripted final : public Object, public IFramePumpedWorkload {
public:
    Scripted(Log& log, std::string name, WorkloadStatus status_ = NoOutstandingWork)
        : status(status_), _log(log), _name(std::move(name)) {}

    WorkloadStatus Status() const override { return status; }
    WorkloadStatus PerformFrameWork(TimeSpan) override { return Perform(_name); }
    WorkloadStatus PerformReentrantFrameWork(TimeSpan) override { return Perform(_name + "'"); }

    WorkloadStatus status;
    std::function<void()> work;

private:
    WorkloadStatus Perform(const std::string& call) {
        _log.push_back(call);
        if (work) work();
        return status;
    }

    Log& _log;
    std::string _name;
};

class WorkloadTreeTest : public testing::Test {
protected:
    Ref<Scripted> Make(std::string name, WorkloadStatus status = NoOutstandingWork) {
        return New<Scripted>(log, std::move(name), status);
    }
    // Runs one frame and returns the logged calls.
    Log Frame(const Ref<ThrottlingWorkloadTree>& tree) {
        log.clear();
        tree->PerformFrameWork(TimeSpan::FromMilliseconds(16));
        return std::move(log);
    }

    Log log;
};

TEST(WorkloadStatusTest, BlockingWorkOutweighsConsistentWork) {
    const WorkloadStatus combined[3][3] = {{NoOutstandingWork, BlockingWork, ConsistentWork},
                                           {BlockingWork, BlockingWork, BlockingWork},
                                           {ConsistentWork, BlockingWork, ConsistentWork}};
    for (int a = 0; a < 3; ++a)
        for (int b = 0; b < 3; ++b)
            EXPECT_EQ(CombineWith(WorkloadStatus(a), WorkloadStatus(b)), combined[a][b]) << a << " with " << b;
    try {
        CombineWith(WorkloadStatus(3), BlockingWork);
        ADD_FAILURE() << "CombineWith() must reject 3, because it isn't a WorkloadStatus";
    } catch (const ArgumentException& failure) {
        EXPECT_EQ(failure.ParamName(), "status");
    }
}

// The tree has the same structure as the client's. The meta command publishes two events, and the second one starts an
// animation of two frames.
TEST_F(WorkloadTreeTest, NewWorkHigherInTheTreeRunsFirst) {
    const auto presentation = Make("presentation"), playback = Make("playback");
    const auto metaCommands = Make("meta", BlockingWork), bingoCommands = Make("bingo", BlockingWork);
    const auto passive = Make("passive", ConsistentWork);
    const auto tree = New<ThrottlingWorkloadTree>(
        Node{{presentation}, {Node{{playback}, {Node{{metaCommands, bingoCommands}, {Node{{passive}}}}}}}});

    int events = 0, animationFrames = 0;
    metaCommands->work = [&] {
        if (metaCommands->status != BlockingWork) return;
        events = 2;
        playback->status = BlockingWork;
        metaCommands->status = NoOutstandingWork;
    };
    bingoCommands->work = [&] { bingoCommands->status = NoOutstandingWork; };
    playback->work = [&] {
        if (--events == 0) {
            animationFrames = 2;
            presentation->status = BlockingWork;
            playback->status = NoOutstandingWork;
        }
    };
    presentation->work = [&] {
        if (--animationFrames == 0) presentation->status = NoOutstandingWork;
    };

    EXPECT_THAT(Frame(tree), ElementsAre("meta", "playback'"));
    EXPECT_EQ(tree->Status(), BlockingWork);
    EXPECT_THAT(Frame(tree), ElementsAre("playback", "presentation'"));
    EXPECT_THAT(Frame(tree), ElementsAre("presentation", "meta", "bingo", "passive"));
    EXPECT_THAT(Frame(tree), ElementsAre("passive"));
    EXPECT_EQ(tree->Status(), ConsistentWork);
    passive->status = NoOutstandingWork;
    EXPECT_THAT(Frame(tree), ElementsAre());
    EXPECT_EQ(tree->Status(), NoOutstandingWork);
}

TEST_F(WorkloadTreeTest, ReentersTheTreeAtTheHighestBlockingNode) {
    const auto top = Make("top"), left = Make("left", ConsistentWork), leaf = Make("leaf", ConsistentWork);
    const auto right = Make("right", ConsistentWork);
    const auto tree = New<ThrottlingWorkloadTree>(Node{{top}, {Node{{left}, {Node{{leaf}}}}, Node{{right}}}});
    top->work = [&] { top->status = NoOutstandingWork; };
    left->work = [&] { left->status = ConsistentWork; };
    leaf->work = [&, isFirst = true]() mutable {
        if (std::exchange(isFirst, false)) top->status = left->status = BlockingWork;
    };
    EXPECT_THAT(Frame(tree), ElementsAre("left", "leaf", "top'", "left'", "leaf'", "right'"));

    // If `left` blocks, only `left` and its descendants are called reentrantly.
    leaf->work = [&, isFirst = true]() mutable {
        if (std::exchange(isFirst, false)) left->status = BlockingWork;
    };
    EXPECT_THAT(Frame(tree), ElementsAre("left", "leaf", "left'", "leaf'", "right"));
}

TEST_F(WorkloadTreeTest, EmptyNodesRunTheirChildrenButReportNoWork) {
    const auto leaf = Make("leaf", BlockingWork);
    const auto tree = New<ThrottlingWorkloadTree>(Node{{}, {Node{{leaf}}}});
    EXPECT_THAT(Frame(tree), ElementsAre("leaf"));
    EXPECT_EQ(tree->Status(), NoOutstandingWork);
}

TEST_F(WorkloadTreeTest, ExceptionsOnlyEndTheCurrentFrame) {
    const auto failing = Make("failing", ConsistentWork), next = Make("next", ConsistentWork);
    const auto tree = New<ThrottlingWorkloadTree>(Node{{failing, next}});
    failing->work = [] { throw FormatException(); };
    EXPECT_THROW(Frame(tree), FormatException);
    EXPECT_THAT(log, ElementsAre("failing"));
    failing->work = {};
    EXPECT_THAT(Frame(tree), ElementsAre("failing", "next"));
}

TEST_F(WorkloadTreeTest, CompositesRunAllTheirWorkloads) {
    const auto first = Make("first", BlockingWork), second = Make("second", ConsistentWork);
    const auto composite = New<CompositeFramePumpedWorkload>(Workloads{first, second});
    EXPECT_EQ(composite->PerformFrameWork({}), BlockingWork);
    first->work = [&] { first->status = NoOutstandingWork; };
    EXPECT_EQ(composite->PerformReentrantFrameWork({}), ConsistentWork);
    EXPECT_THAT(log, ElementsAre("first", "second", "first'", "second'"));
    EXPECT_EQ(composite->Status(), ConsistentWork);
}

} // namespace
} // namespace Qz::DeferredClient
