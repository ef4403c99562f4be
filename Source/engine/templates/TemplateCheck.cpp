#include "engine/templates/TemplateCheck.h"

#include <filesystem>
#include <set>

namespace Qz::Engine {

std::vector<std::string> CheckTemplates(Templates& templates) {
    std::set<std::string> paths;
    for (const auto& file : std::filesystem::recursive_directory_iterator(templates.Folder()))
        if (file.path().extension() == ".json")
            paths.insert(file.path().lexically_relative(templates.Folder()).replace_extension().generic_string());
    std::vector<std::string> faults;
    for (const std::string& path : paths) {
        try {
            templates.Get(path);
        } catch (const Exception& e) {
            faults.push_back(e.Message());
        }
    }
    return faults;
}

} // namespace Qz::Engine
