#pragma once
// The manifest lists the player's current version of each configuration.
//
//     model->SetManifest({{{"shop", {"app", "4f/2a"}}}});
//     if (const auto item = model->GetManifestItem("Shop")) item->CacheKey()          // "app-4f_2a"
//
// A version has several components. Older services use version numbers: those of the configuration, its overlay for a
// segment, and its overlay for all players. Newer services use names and hashes: those of the configuration, its
// overlay for a segment, and its overlay for an A/B test group.
#include "core/weak/WeakEvent.h"
#include "runtime/collections/Dictionary.h"
#include "runtime/json/JsonValue.h"
#include "runtime/text/Strings.h"
#include "session/delivery/configuration/CirraLocal.h"

namespace Brackwen::Client {

class CirraManifestItem {
public:
    explicit CirraManifestItem(std::vector<std::string> components) : _list(std::move(components)) {}

    const std::vector<std::string>& CacheKeyComponents() const noexcept { return _list; }
    std::string CacheKey() const { return Replace(Join(_list, "-"), "/", "_"); }
    std::string UrlPathComponentString() const { return Join(_list, "/"); }

    int32_t V1ConfigVersion() const;
    std::optional<int32_t> V1SegmentOverlayVersion() const;
    std::optional<int32_t> V1ConfigOverlayVersion() const;

    // ApplicationInAppId and ConfigJsonHash throw std::out_of_range if the component is missing. The other functions
    // return an empty string instead.
    std::string ApplicationInAppId() const { return _list.at(0); }
    std::string ConfigJsonHash() const { return _list.at(1); }
    std::string SegmentConfigInAppId() const { return Component(2); }
    std::string SegmentConfigOverlayJsonHash() const { return Component(3); }
    std::string SegmentConfigOverlayReplaceType() const { return Component(4); }
    std::string AbTestGroupId() const { return Component(5); }
    std::string AbTestConfigInAppId() const { return Component(6); }
    std::string AbTestConfigJsonHash() const { return Component(7); }
    std::string AbTestConfigOverlayReplaceType() const { return Component(8); }

private:
    std::string Component(size_t index) const { return index < _list.size() ? _list[index] : std::string(); }

    std::vector<std::string> _list;
};

struct CirraManifestAndAbTests {
    Dictionary<std::string, std::vector<std::string>> CirraManifest; // version components by configuration id
    JsonValue ActivatedSegments = {};                                // for example [{"si": "whales", …}]
};

class CirraModel final : public Object {
public:
    explicit CirraModel(Ref<ICirraLocal> local) : _local(std::move(local)) {}

    bool HasManifest() const noexcept { return _cachedManifestItems.has_value(); }
    void SetManifest(const CirraManifestAndAbTests& manifest); // throws if two ids differ only in case
    WeakEvent<> ManifestUpdated;

    // Returns nullopt if the configuration isn't in the manifest, or has a local file.
    std::optional<CirraManifestItem> GetManifestItem(std::string_view configId) const;
    bool HasManifestItem(std::string_view configId) const;
    std::vector<std::string> GetAllConfigIds() const;

    const JsonValue& GetActivatedSegments() const noexcept { return _activatedSegments; }
    std::string GetParsedActiveSegments() const; // for example "whales, newcomers"

private:
    using Items = Dictionary<std::string, CirraManifestItem, HashIgnoringCase, EqualIgnoringCase>;

    const Ref<ICirraLocal> _local;
    std::optional<Items> _cachedManifestItems;
    JsonValue _activatedSegments;
};

} // namespace Brackwen::Client
