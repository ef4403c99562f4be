#include "session/delivery/configuration/CirraManifest.h"

#include "runtime/text/Parse.h"
#include "session/delivery/configuration/CirraConfig.h"

namespace Brackwen::Client {

static int32_t ParseVersion(const std::string& component) {
    const auto version = TryParse<int32_t>(component);
    if (!version) throw FormatException("\"" + component + "\" isn't a version of a configuration.");
    return *version;
}

int32_t CirraManifestItem::V1ConfigVersion() const { return ParseVersion(_list.at(0)); }
std::optional<int32_t> CirraManifestItem::V1SegmentOverlayVersion() const {
    return _list.size() < 2 ? std::nullopt : std::optional(ParseVersion(_list[1]));
}
std::optional<int32_t> CirraManifestItem::V1ConfigOverlayVersion() const {
    return _list.size() < 3 ? std::nullopt : std::optional(ParseVersion(_list[2]));
}

void CirraModel::SetManifest(const CirraManifestAndAbTests& manifest) {
    Items items;
    for (const auto& [id, components] : manifest.CirraManifest) items.Add(id, CirraManifestItem(components));
    _cachedManifestItems = std::move(items);
    _activatedSegments = manifest.ActivatedSegments;
    ManifestUpdated.Invoke();
}

std::optional<CirraManifestItem> CirraModel::GetManifestItem(std::string_view configId) const {
    if (!_cachedManifestItems || _local->IsLocalConfig(TypeOf<CirraConfig>(), configId)) return std::nullopt;
    const CirraManifestItem* item = _cachedManifestItems->Find(configId);
    return item ? std::optional(*item) : std::nullopt;
}

bool CirraModel::HasManifestItem(std::string_view configId) const {
    return _local->IsLocalConfig(TypeOf<CirraConfig>(), configId) ||
           (_cachedManifestItems && _cachedManifestItems->Contains(configId));
}

std::vector<std::string> CirraModel::GetAllConfigIds() const {
    std::vector<std::string> ids;
    if (_cachedManifestItems)
        for (const auto& [id, item] : *_cachedManifestItems) ids.push_back(id);
    return ids;
}

std::string CirraModel::GetParsedActiveSegments() const {
    if (_activatedSegments.IsNull()) return "";
    std::vector<std::string> names;
    for (const JsonValue& segment : _activatedSegments.As<JsonArray>()) {
        const JsonValue& name = segment.As<JsonObject>()["si"];
        names.push_back(name.IsNull() ? "" : name.As<std::string>());
    }
    return Join(names, ", ");
}

} // namespace Brackwen::Client
