#include "screens/assets/DataAsset.h"

#include "runtime/text/Utf.h"

namespace Brackwen::Client {

const std::string& DataAsset::text() const {
    if (!_text) _text = ReplaceInvalidUtf8({bytes.begin(), bytes.end()});
    return *_text;
}

} // namespace Brackwen::Client
