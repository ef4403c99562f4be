// Finds and loads configuration files, and resolves the inheritance and the references between them.
#include "core/config/Merge.h"
#include "core/config/QzConfig.h"
#include "core/config/References.h"
#include "core/config/Switches.h"
#include "runtime/Exception.h"
#include "runtime/io/Files.h"
#include "runtime/text/Strings.h"

#include <algorithm>
#include <filesystem>

namespace Qz::Core::Config {

static constexpr std::string_view cExternKey = "__extern__", cParentKey = "__parent__";
static constexpr int cMaxDepth = 64; // maximum number of documents in a chain of external references

// A document that is being loaded. `outer` is the document that refers to it, or null.
struct QzConfig::Loading {
    const std::string& path;
    const ConfigOptions& options;
    const Loading* outer;
};

static std::string DirectoryOf(const std::string& path) { return std::filesystem::path(path).parent_path(); }

static std::string MakeAbsolute(std::string path) {
    std::ranges::replace(path, '\\', '/');
    return std::filesystem::absolute(path).lexically_normal();
}

// Returns the path of the document called `name`. The file extension may be omitted.
static std::string Locate(const std::string& name) {
    if (name.empty()) return name;
    std::string path = MakeAbsolute(name);
    for (const char* extension : {"", ".qzconfig", ".json"})
        if (FileExists(path + extension)) return path + extension;
    return path;
}

static void AddLocation(ConfigOptions& options, const std::string& path, const std::string& prefix = {}) {
    options[prefix + "ConfigRoot"] = DirectoryOf(path);
    options[prefix + "ConfigName"] = std::filesystem::path(path).stem();
}

void QzConfig::SetPath(const std::string& path) {
    _path = Locate(path);
    IsModified = true;
}

std::string QzConfig::GetPath(std::string_view key) const {
    std::string path = GetValue<std::string>(key);
    if (path.empty()) return path;
    if (!path.starts_with('/') && !_path.empty()) path = DirectoryOf(_path) + "/" + path;
    return MakeAbsolute(std::move(path));
}

Ref<QzConfig> QzConfig::CreateFromFileRaw(const std::string& path, bool resolveInheritance) {
    auto config = New<QzConfig>();
    config->LoadFromFileRaw(path, resolveInheritance);
    return config;
}

Ref<QzConfig> QzConfig::CreateFromFile(const std::string& path, ConfigOptions* options) {
    auto config = New<QzConfig>();
    config->LoadFromFile(path, options);
    return config;
}

void QzConfig::LoadFromFileRaw(const std::string& path, bool resolveInheritance) {
    Clear();
    SetPath(path);
    if (!resolveInheritance) {
        if (FileExists(_path)) LoadFromJsonRaw(ReadTextFile(_path));
        return;
    }
    std::vector<std::string> visited;
    for (std::string next = _path; !next.empty() && std::ranges::find(visited, next) == visited.end();) {
        visited.push_back(next);
        Ref<QzConfig> ancestor = CreateFromFileRaw(next, false);
        ConfigOptions location;
        AddLocation(location, next, "Local");
        FillInOptions(ancestor->_data, location);
        ancestor->PrintDebug("Merging config at " + next);
        ancestor->Merge(Root());
        _data = ancestor->_data;
        PrintDebug("Result", false);
        next = Locate(GetPath(cParentKey));
        EditRoot().Remove(cParentKey);
    }
}

void QzConfig::LoadFromFile(const std::string& path, ConfigOptions* options) {
    ConfigOptions own;
    LoadFromFile(path, options ? *options : own, nullptr);
}

void QzConfig::LoadFromFile(const std::string& path, ConfigOptions& options, const Loading* outer) {
    LoadFromFileRaw(path, true);
    AddLocation(options, _path);
    FillInOptions(_data, options);
    PrintDebug("Applied replacements to '" + _path + "'");
    ApplySwitches(EditRoot(), options);
    PrintDebug("Applied overrides to '" + _path + "'");
    _data = ResolveReferences(_data, {});
    PrintDebug("Resolved internal references in '" + _path + "'");
    ResolveExternals(_data, {_path, options, outer});
    PrintDebug("Resolved external references in '" + _path + "'");
    _data = ResolveReferences(_data, {});
    PrintDebug("Resolved internal references in '" + _path + "'");
    RemoveInheritedMarkers(EditRoot());
    PrintDebug("Removed unresolved references in '" + _path + "'");
}

static bool IsExternalText(const JsonValue& value) {
    const std::string* text = value.TryAs<std::string>();
    return text && text->starts_with("@{") && text->ends_with('}');
}

static bool IsExternalObject(const JsonValue& value) {
    const JsonObject* object = value.TryAs<JsonObject>();
    return object && object->Count() == 1 && object->Contains(cExternKey);
}

void QzConfig::ResolveExternals(JsonValue& value, const Loading& loading) {
    auto resolve = [&](JsonValue& inner, bool isExternal) {
        if (!isExternal)
            ResolveExternals(inner, loading);
        else if (std::optional<JsonValue> external = ReadExternal(inner, loading))
            inner = std::move(*external);
    };
    if (value.Is<JsonObject>()) {
        for (auto& [key, member] : value.Edit<JsonObject>().Edit())
            resolve(member, IsExternalText(member) || IsExternalObject(member));
    } else if (value.Is<JsonArray>()) {
        for (JsonValue& item : value.Edit<JsonArray>().Edit()) resolve(item, IsExternalText(item));
    }
}

// Returns the value that `reference` refers to. Empty if its document is already being loaded with the same options.
std::optional<JsonValue> QzConfig::ReadExternal(const JsonValue& reference, const Loading& loading) {
    std::string path, key;
    ConfigOptions options = loading.options;
    if (const std::string* text = reference.TryAs<std::string>()) {
        std::vector<std::string_view> parts = Split(std::string_view(*text).substr(2, text->size() - 3), ':');
        path = parts[0];
        if (parts.size() > 1) key = parts[1];
    } else {
        const JsonValue& parts = reference[cExternKey];
        path = Json::GetValue<std::string>(parts, "path");
        key = Json::GetValue<std::string>(parts, "key");
        if (auto more = Json::GetValueAsDictionary<std::string>(parts, "options"))
            for (const auto& [name, option] : *more) options[name] = option;
    }
    path = Locate(path.starts_with('/') ? path : DirectoryOf(loading.path) + "/" + path);
    AddLocation(options, path);

    int depth = 0;
    for (const Loading* outer = &loading; outer; outer = outer->outer) {
        if (outer->path == path && outer->options == options) return std::nullopt;
        if (++depth == cMaxDepth)
            throw InvalidOperationException(
                "Configuration documents take values from each other endlessly, last from " + path);
    }
    auto config = New<QzConfig>();
    config->LoadFromFile(path, options, &loading);
    return key.empty() ? config->_data : config->GetValue<JsonValue>(key);
}

} // namespace Qz::Core::Config
