#pragma once
// Finds faults that the content compiler accepts but players would notice: references to missing templates or images,
// and translations that can't be shown. Call FindFaults() after all texts have been added to the text table
// (core/localization/LocalizedString.h):
//
//     for (const std::string& fault : FindFaults("Data/content")) …        // "Data/content/loc_de.txt:12: …"
#include <string>
#include <vector>

namespace Brackwen {

std::vector<std::string> FindFaults(const std::string& sources);

} // namespace Brackwen
