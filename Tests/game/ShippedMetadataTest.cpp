#include "serialization/ShippedMetadata.h"

#include "game/MetaSimulation.h"
#include "game/MetaTypes.h"
#include "runtime/types/Types.h"

#include <gtest/gtest.h>

TEST(ShippedMetadata, ContainsAllTypesOfTheGame) {
    Brackwen::Sim::RegisterMetaTypes();
    Qz::Serialization::ExpectTypesAreRecorded({""});
    for (const Qz::Type* type : Qz::Types::All())
        EXPECT_EQ(Qz::Types::Find(type->Namespace()), nullptr)
            << type->FullName() << " is nested in a class, so its description needs Inside<…>()";
}
