#include "serialization/Markup.h"

namespace Qz::Serialization {

SerializedType::SerializedType() = default;
SerializedType::SerializedType(const SerializedType&) = default;
SerializedType::SerializedType(SerializedType&&) noexcept = default;
SerializedType& SerializedType::operator=(const SerializedType&) = default;
SerializedType& SerializedType::operator=(SerializedType&&) noexcept = default;
SerializedType::~SerializedType() = default;

} // namespace Qz::Serialization

namespace Qz {

template TypeDescription& TypeDescription::Mark(Serialization::SerializedType);
template Member& Member::Mark(Serialization::SerializedField);
template Member& Member::Mark(Serialization::SerializedProperty);

} // namespace Qz
