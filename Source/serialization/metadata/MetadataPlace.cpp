#include "serialization/metadata/MetadataPlace.h"

namespace Qz::Serialization {

std::string MetadataPlace::Path() const {
    if (!_around) return {};
    std::string path = _around->Path();
    if (_index >= 0) return path + '[' + std::to_string(_index) + ']';
    if (!path.empty()) path += '.';
    return path += _text;
}

std::string MetadataPlace::FormatError(std::string_view message) const {
    const MetadataPlace* record = this;
    while (record->_around) record = record->_around;
    std::string text = Path() + ' ';
    text += message;
    text += " (type_name = ";
    text += record->_text.empty() ? "[unknown]" : record->_text;
    if (record->_version) text += ", type_version = " + std::to_string(*record->_version);
    return text + ')';
}

} // namespace Qz::Serialization
