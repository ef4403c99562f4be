#include "serialization/tree/LoadTree.h"

#include "serialization/binary/DirectLoader.h"

namespace Qz::Serialization {

Value LoadThroughTree(Reader& reader) { return LoadDirectly(reader); }

} // namespace Qz::Serialization
