#pragma once
// Finds faults that the compiler accepts, but players would notice: templates and pictures that content or screens name
// but the game lacks, and translations that aren't shown. Call it after all texts were added to the text table
// (core/localization/LocalizedString.h):
//
//     for (const std::string& fault : FindFaults("Data/content")) …        // "Data/content/loc_de.txt:12: …"
#include <string>
#include <vector>

namespace Brackwen {

std::vector<std::string> FindFaults(const std::string& sources);

} // namespace Brackwen
