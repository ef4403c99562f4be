#include "content/JsonReading.h"
#include "content/compiler/ProtoSources.h"
#include "core/logging/QzLogger.h"
#include "runtime/text/Strings.h"

#include <algorithm>

namespace Brackwen::Sim::Proto {

namespace {

class Imports {
public:
    explicit Imports(ProtoRawData& raw) {
        for (const auto& [instance, file] : raw.InstanceRawData()) Gather(instance, *file);
        for (const auto& [name, category] : raw.CategoryRawData())
            for (const auto& [entry, file] : category.Entries) Gather({name, entry}, *file);
    }
    HashSet<std::string> ResolveAll() {
        for (auto& [path, entry] : _entries) Resolve(path, entry);
        return std::move(_incomplete);
    }

private:
    struct Entry {
        JsonObject* object;
        bool isResolved = false;
    };

    void Gather(const InstanceIdentifier& name, ProtoSourceFile& file) {
        JsonValue& value = file.GetInstance(name);
        if (value.Is<JsonObject>()) _entries[name.ToString()] = {&value.Edit<JsonObject>()};
    }

    void Resolve(const std::string& path, Entry& entry) {
        if (entry.isResolved) return;
        if (const std::string* parentPath = (*entry.object)[JsonReading::cImportKey].TryAs<std::string>()) {
            Entry* parent = _entries.Find(*parentPath);
            if (!parent) {
                QzLogger::LogError("ProtoData", "Unable to find parent import '{0}' for '{1}'", *parentPath, path);
                _incomplete.Add(path);
            } else {
                if (std::ranges::find(_resolving, path) != _resolving.end())
                    return QzLogger::LogError("ProtoData", "Circular import detected for {0} along resolution set: {1}",
                                              path, Join(_resolving, ", "));
                _resolving.push_back(path);
                Resolve(*parentPath, *parent);
                Merge(*entry.object, *parent->object);
                if (_incomplete.Contains(*parentPath)) _incomplete.Add(path);
                _resolving.pop_back();
            }
        }
        entry.isResolved = true;
    }

    static void Merge(JsonObject& destination, const JsonObject& source) {
        for (const auto& [key, value] : source) {
            if (key == JsonReading::cTemplateKey || key == JsonReading::cImportKey) continue;
            const JsonValue* own = destination.Find(key);
            if (!own)
                destination.Set(key, value);
            else if (own->Is<JsonObject>() && value.Is<JsonObject>())
                Merge(destination.Edit(key).Edit<JsonObject>(), value.As<JsonObject>());
        }
    }

    Dictionary<std::string, Entry> _entries;
    std::vector<std::string> _resolving;
    HashSet<std::string> _incomplete;
};

} // namespace

HashSet<std::string> ResolveImports(ProtoRawData& raw) { return Imports(raw).ResolveAll(); }

} // namespace Brackwen::Sim::Proto
