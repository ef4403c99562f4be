#pragma once
// Lists the types of the lower layers that can be stored (versions/Layouts.cpp), so that stored data can name them. For
// RegisterTypes.cpp.

namespace Qz::Serialization {

void RegisterSerializationTypes();

} // namespace Qz::Serialization
