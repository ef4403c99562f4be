#include "serialization/tree/LoadTree.h"

#include "serialization/tree/ValueLoader.h"

namespace Qz::Serialization {

Value LoadThroughTree(Reader& reader, const TypeVersionInfo* version) {
    const auto header = reader.Peek<int32_t>();
    const std::shared_ptr<ITypeValue> root = ValueTree::Read(reader);
    if (version) root->ReadAs(*version);
    Value value = ValueLoader::LoadRoot(*root, header);
    if (reader.Remaining() > 0) reader.Stream().objects = root->Tree().LoadedObjects(); // next value may refer to them
    return value;
}

} // namespace Qz::Serialization
