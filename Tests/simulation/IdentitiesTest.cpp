#include "runtime/types/Equality.h"
#include "simulation/SimInstanceID.h"
#include "simulation/SimTimerID.h"

using namespace Qz;
using namespace Qz::DeferredSim;

TEST(Identities, PersistenceIDsAreDerivedFromNames) {
    const PersistenceID root("meta_sim"), child = root.MakeChild(3), named = root.MakeChild("shop");
    EXPECT_EQ(root.ID(), 0x01531F6600000000); // IDs are stored and sent over the network, so they must never change
    EXPECT_EQ(PersistenceID("").ID(), 0x811C9DC500000000);
    EXPECT_EQ(child.ID(), root.ID() | 0x40000003);
    EXPECT_EQ(PersistenceID::GetFlags(named.ID()), PersistenceID::Flags::ChildNamed);
    EXPECT_EQ(named.Name(), "meta_sim/shop");
    EXPECT_EQ(named.MakeChild(3), child); // MakeChild on a child returns a child of the root
    EXPECT_TRUE(root.IsRootID() && !child.IsRootID() && !named.IsRootID());

    EXPECT_EQ(child.ToString(), std::to_string(child.ID()) + "(meta_sim)[3]");
    EXPECT_EQ(root.ToString(), std::to_string(root.ID()) + "(meta_sim)");
    EXPECT_EQ(PersistenceID(0xC0000000, "x").ToString(), "<unknownID>");

    const SimID sim("meta_sim"), sameNumber(PersistenceID(root.ID(), "another name"));
    EXPECT_EQ(sim, sameNumber);
    EXPECT_EQ(sim.GetHashCode(), sameNumber.GetHashCode());
}

TEST(Identities, TimerIDsAreOrderedByDueTimeThenOwner) {
    const auto timer = [](uint32_t handler, uint32_t number, int64_t frame) {
        return SimTimerID{handler, number, SimTime::FromFrame(frame)};
    };
    const SimTimerID ordered[] = {timer(0x80000001, 0, 1), timer(0, 5, 2), timer(1, 0, 2), timer(1, 1, 2),
                                  timer(0x80000000, 0, 2)};
    for (size_t i = 1; i < std::size(ordered); ++i) EXPECT_LT(ordered[i - 1], ordered[i]) << i;
    EXPECT_EQ(timer(1, 0, 5).Remaining(SimTime::FromFrame(2)), SimTimeSpan::FromFrames(3));
    EXPECT_EQ(timer(1, 0, 5).Remaining(SimTime::FromFrame(7)), SimTimeSpan::Zero);
    EXPECT_EQ(timer(1, 2, 5).ToString(), "SimTimer<1:2@Frame: 5>");
}
