#include "features/links/DeepLinks.h"

#include "core/logging/QzLogger.h"

namespace Brackwen::Client {

void DeepLinks::OpenLink(const std::string& uri, const Params& params) {
    static constexpr std::string_view cIntent = "internal://intent/";
    const Place* place = uri.starts_with(cIntent) ? _places.Find(uri.substr(cIntent.size())) : nullptr;
    if (!place) return QzLogger::LogWarning("DeepLinks", "There is no place for the link '{0}'.", uri);
    (*place)(params);
}

} // namespace Brackwen::Client
