#include "serialization/ShippedMetadata.h"

TEST(ShippedMetadata, ContainsAllTypesOfTheLowerLayers) {
    Qz::Serialization::ExpectTypesAreRecorded({"Qz.", "System."});
}
