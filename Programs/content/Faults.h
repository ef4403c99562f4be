#pragma once
// What is wrong with sources that compile all the same, and that players would meet: a template or a picture that the
// game lacks, which screens may name, too, and a translation that isn't shown. Once the table has all texts
// (core/localization/LocalizedString.h):
//
//     for (const std::string& fault : FindFaults("Data/content")) …        // "Data/content/loc_de.txt:12: …"
#include <string>
#include <vector>

namespace Brackwen {

std::vector<std::string> FindFaults(const std::string& sources);

} // namespace Brackwen
