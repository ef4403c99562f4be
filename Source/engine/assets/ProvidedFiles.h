#pragma once
// Files from other sources, such as downloads. Each has the name that it would have in the game's data folder.
//
//     files.Provide("UI/Harbour", [bundle] { return bundle->Has() ? std::optional(bundle->Load()) : std::nullopt; });
//     if (const std::optional<std::string> content = files.Read("UI/Harbour")) …
#include <functional>
#include <optional>
#include <string>
#include <unordered_map>
#include <vector>

namespace Qz::Engine {

class ProvidedFiles {
public:
    using Source = std::function<std::optional<std::string>()>; // returns an empty optional if the file isn't available

    void Provide(const std::string& name, Source source) { _sources[name] = std::move(source); }
    bool Contains(const std::string& name) const { return _sources.contains(name); }
    std::optional<std::string> Read(const std::string& name) const {
        const auto found = _sources.find(name);
        return found == _sources.end() ? std::nullopt : found->second();
    }
    std::vector<std::string> NamesBelow(const std::string& folder) const {
        std::vector<std::string> names;
        for (const auto& [name, source] : _sources)
            if (name.starts_with(folder + '/')) names.push_back(name);
        return names;
    }

private:
    std::unordered_map<std::string, Source> _sources;
};

} // namespace Qz::Engine
