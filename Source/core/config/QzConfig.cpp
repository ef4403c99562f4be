#include "core/config/QzConfig.h"

#include "core/config/Merge.h"
#include "core/config/References.h"
#include "core/config/Switches.h"
#include "runtime/Exception.h"

#include <cstdio>

namespace Qz::Core::Config {

JsonObject& QzConfig::EditRoot() {
    IsModified = true;
    return _data.Edit<JsonObject>();
}

void QzConfig::Clear() { EditRoot() = JsonObject(); }
void QzConfig::Merge(const JsonObject& data) { Config::Merge(EditRoot(), data); }
void QzConfig::Merge(const Ref<QzConfig>& other) {
    if (other) Merge(other->Root());
}

void QzConfig::SetValue(std::string_view key, JsonValue value) {
    IsModified = true;
    Json::SetValue(_data, key, std::move(value));
}

void QzConfig::RemoveValue(std::string_view key) {
    IsModified = true;
    Json::RemoveValue(_data, key);
}

void QzConfig::RaiseReadFailure(std::string_view key) {
    throw Exception("Failed to get value for " + std::string(key), std::current_exception());
}

static Ref<QzConfig> SectionOf(const JsonValue& value, const std::string& path = {}) {
    const JsonObject* object = value.TryAs<JsonObject>();
    auto section = object ? New<QzConfig>(*object) : New<QzConfig>();
    if (!path.empty()) section->SetPath(path);
    return section;
}

Ref<QzConfig> QzConfig::GetValueAsBuildConfig(std::string_view key) const {
    return SectionOf(GetValue<JsonValue>(key), _path);
}

std::optional<std::vector<Ref<QzConfig>>> QzConfig::GetValueAsBuildConfigList(std::string_view key) const {
    std::optional<Array<Ref<QzConfig>>> sections = GetValueAsBuildConfigArray(key);
    return sections ? std::optional<std::vector<Ref<QzConfig>>>(std::move(*sections)) : std::nullopt;
}

std::optional<Array<Ref<QzConfig>>> QzConfig::GetValueAsBuildConfigArray(std::string_view key) const {
    JsonValue value = GetValue<JsonValue>(key);
    if (!value.Is<JsonArray>()) return std::nullopt;
    Array<Ref<QzConfig>> sections;
    for (const JsonValue& item : value.As<JsonArray>()) sections.push_back(SectionOf(item));
    return sections;
}

std::optional<Dictionary<std::string, Ref<QzConfig>>>
QzConfig::GetValueAsBuildConfigDictionary(std::string_view key) const {
    JsonValue value = GetValue<JsonValue>(key);
    if (!value.Is<JsonObject>()) return std::nullopt;
    Dictionary<std::string, Ref<QzConfig>> sections;
    for (const auto& [name, section] : value.As<JsonObject>()) sections.Add(name, SectionOf(section, _path));
    return sections;
}

void QzConfig::LoadFromJsonRaw(std::string_view json) {
    Clear();
    try {
        JsonValue read = Json::ExplodeDottedKeys(JsonValue::Parse(json));
        if (read.Is<JsonObject>()) _data = std::move(read);
    } catch (const FormatException& failure) {
        if (Debug) PrintDebug(failure.Message());
    }
}

void QzConfig::LoadFromJson(std::string_view json, const ConfigOptions* options) {
    LoadFromJsonRaw(json);
    _data = ResolveReferences(_data, options ? *options : ConfigOptions());
    if (options) ApplySwitches(EditRoot(), *options);
}

Ref<QzConfig> QzConfig::CreateFromJson(std::string_view json, const ConfigOptions* options) {
    auto config = New<QzConfig>();
    config->LoadFromJson(json, options);
    return config;
}

Ref<QzConfig> QzConfig::CreateFromJsonRaw(std::string_view json) {
    auto config = New<QzConfig>();
    config->LoadFromJsonRaw(json);
    return config;
}

void QzConfig::PrintDebug(std::string_view message, bool isMajor) const {
    if (!Debug) return;
    std::string rule(80, isMajor ? '=' : '-');
    std::string lines = rule + "\n" + std::string(message) + "\n" + rule + "\n" + ToJson(true) + "\n\n";
    std::fwrite(lines.data(), 1, lines.size(), stdout);
}

} // namespace Qz::Core::Config
