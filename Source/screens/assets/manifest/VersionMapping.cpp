#include "screens/assets/manifest/VersionMapping.h"

#include "core/config/Json.h"
#include "runtime/text/Format.h"
#include "runtime/text/Strings.h"

namespace Brackwen::Client {

static const JsonValue& FindMember(const JsonValue& json, std::string_view name) {
    for (const auto& [key, value] : json.As<JsonObject>())
        if (EqualsIgnoringCase(key, name)) return value;
    return json[name]; // a null value, because there is no such member
}

static std::string GetText(const JsonValue& json, std::string_view name) {
    const auto* text = FindMember(json, name).TryAs<std::string>();
    return text ? *text : "";
}

VersionMapping VersionMapping::Parse(std::string_view text) {
    const JsonValue json = JsonValue::Parse(text);
    const JsonValue* versions =
        json.Is<JsonObject>() ? &FindMember(json, "versionManifestMappingDataCollection") : &json;
    if (!versions->Is<JsonObject>()) throw FormatException("The text doesn't say which version has which manifests.");
    VersionMapping mapping;
    for (const auto& [version, manifests] : versions->As<JsonObject>())
        if (manifests.Is<JsonObject>())
            mapping._versions[version] = {GetText(manifests, "StableManifest"), GetText(manifests, "LiveopsManifest"),
                                          GetText(manifests, "GameManifest")};
    return mapping;
}

std::string VersionMapping::FileName(std::string_view appVersion) {
    return Format("version_mapping_{0}_{1}.txt", "android", appVersion);
}

} // namespace Brackwen::Client
