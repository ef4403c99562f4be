#include "serialization/ShippedMetadata.h"

#include "content/compiler/ContentTypes.h"
#include "expressions/ExpressionTypes.h"
#include "game/MetaSimulation.h"
#include "game/MetaTypes.h"
#include "game/downloads/DCCTypes.h"
#include "game/loot/LootTypes.h"
#include "runtime/types/Types.h"
#include "simulation/DeferredSimTypes.h"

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
