#pragma once
// The options in the editor for segmentation trees (SegmentationManager.h): the player fields that a tree can test, and
// the tactics with their settings.
#include "content/IProtoResolver.h"
#include "runtime/json/JsonValue.h"

namespace Brackwen::Server {

// Returns {"tactics": {…}, "fields": {…}}. Throws if the content has no segmentation.
Qz::JsonObject DescribeSegmentation(Qz::DeferredSim::IProtoResolver& content);

} // namespace Brackwen::Server
