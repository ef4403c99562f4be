#include "client/features/MetaDataProvider.h"

namespace Brackwen::Client {

void MetaDataProvider::Describe(DescriptionOf<MetaDataProvider>& type) {
    type.Base<BrackwenDataProviderBase>();
    type.Field("_container", &MetaDataProvider::_container).Mark(Injected{});
}

const MetaServices& MetaDataProvider::Services() const {
    return _services ? *_services : _services.emplace(*_container.Lock());
}

} // namespace Brackwen::Client
