#pragma once
// The types of segmentation by name, and its commands.

namespace Brackwen::Sim {

void RegisterSegmentationTypes();

} // namespace Brackwen::Sim
