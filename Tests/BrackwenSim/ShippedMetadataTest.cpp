#include "serialization/ShippedMetadata.h"

#include "BrackwenSim/DCC/DCCTypes.h"
#include "BrackwenSim/content/ContentTypes.h"
#include "BrackwenSim/loot/LootTypes.h"
#include "BrackwenSim/meta/MetaSimulation.h"
#include "BrackwenSim/meta/MetaTypes.h"
#include "QzDeferredSim/DeferredSimTypes.h"
#include "expressions/ExpressionTypes.h"
#include "runtime/types/Types.h"

#include <gtest/gtest.h>

TEST(ShippedMetadata, KnowsTheGame) {
    Qz::Express::RegisterExpressionTypes();
    Qz::DeferredSim::RegisterDeferredSimTypes();
    Brackwen::Sim::Proto::RegisterContentTypes();
    Brackwen::Sim::RegisterLootTypes();
    Brackwen::Sim::RegisterMetaTypes();
    DCC::Shared::RegisterDCCTypes();
    Qz::Serialization::ExpectRecorded({""});
    for (const Qz::Type* type : Qz::Types::All())
        EXPECT_EQ(Qz::Types::Find(type->Namespace()), nullptr) << type->FullName() << " lies in a class: Inside<…>()";
    // Damaged states of players are recovered by this name.
    EXPECT_EQ(Qz::TypeOf<Brackwen::Sim::MetaSimulation>().FullName(), "Brackwen.Sim.Meta.MetaSimulation");
}
