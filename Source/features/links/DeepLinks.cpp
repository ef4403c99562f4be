#include "features/links/DeepLinks.h"

#include "content/compiler/ProtoIDGen.h"
#include "core/logging/QzLogger.h"
#include "engine/device/Device.h"
#include "game/settings/ProtoDeepLinkManager.h"

#include <algorithm>

namespace Brackwen::Client {

static constexpr const char* cLogChannel = "DeepLinkManager";

std::string DeepLinks::Find(const Params& params, const std::string& name) {
    const auto found = std::ranges::find(params.rbegin(), params.rend(), name, &Params::value_type::first);
    return found == params.rend() ? "" : found->second;
}

void DeepLinks::OnDeepLinkActivated(const std::string& url) {
    const auto address = LinkAddress::Parse(url);
    if (!address)
        return QzLogger::LogWarning(cLogChannel, "Ignoring external deep link, failed to construct URI from: {0}", url);
    if (address->scheme != SupportedExternalLinkScheme)
        return QzLogger::LogWarning(cLogChannel, "Ignoring external deep link, unrecognized scheme {0}",
                                    address->scheme);
    QzLogger::LogNormal(cLogChannel, "===Got external deep link, deeplink scheme {0}  {1} {2}", url, address->scheme,
                        address->path);
    OpenLink(url, {});
}

void DeepLinks::OpenLink(const std::string& uri, const Params& params) {
    const auto config =
        _content->GetOrDefaultByID<ProtoDeepLinkManager>(Sim::Proto::ProtoIDGen::FromPath("deep_link_config"));
    const std::string* mappedLink = config ? config->Mappings.Find(uri) : nullptr;
    const std::string link = mappedLink ? *mappedLink : uri;
    const auto address = LinkAddress::Parse(link);
    if (!address) return QzLogger::LogError("DeepLinking", "Failed to construct URI from: {0}", link);
    if (address->scheme == "http" || address->scheme == "https") return Engine::OpenInBrowser(link);
    try {
        Dispatch(*address, params);
    } catch (const Exception& failure) {
        QzLogger::LogError("DeepLinking", "Invoking URI {0} threw an exception: {1}", link, failure.Message());
    }
}

// The caller's parameters override those of the link.
void DeepLinks::Dispatch(const LinkAddress& address, const Params& params) const {
    const bool isExternal = address.scheme == SupportedExternalLinkScheme;
    if ((!isExternal && address.scheme != "internal") || address.path.empty()) return;
    const Handler* handler = isExternal ? _externalHandlers.Find(address.host) : _handlers.Find(address.path);
    if (!handler) return;
    Params all = address.params;
    all.insert(all.end(), params.begin(), params.end());
    if (isExternal) all.emplace_back(cPath, address.path);
    (*handler)(all);
}

} // namespace Brackwen::Client
