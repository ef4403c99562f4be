#include "serialization/tree/LoadTree.h"

#include "serialization/tree/ITypeValue.h"

namespace Qz::Serialization {

Value LoadThroughTree(Reader& reader) {
    const std::shared_ptr<ITypeValue> root = ValueTree::Read(reader);
    Value value = root->GetValue();
    if (reader.Remaining() > 0) reader.Stream().objects = root->Tree().LoadedObjects(); // the next value may need them
    return value;
}

} // namespace Qz::Serialization
