#include "serialization/ShippedMetadata.h"

TEST(ShippedMetadata, KnowsTheLowerLayers) { Qz::Serialization::ExpectRecorded({"Qz.", "System."}); }
