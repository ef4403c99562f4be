#include "features/MetaDataProvider.h"

namespace Brackwen::Client {

void MetaDataProvider::Describe(DescriptionOf<MetaDataProvider>& type) {
    type.Base<BrackwenDataProviderBase>();
    type.Injects(&MetaDataProvider::_container);
}

const MetaServices& MetaDataProvider::Services() const {
    return _services ? *_services : _services.emplace(*_container.Lock());
}

} // namespace Brackwen::Client
