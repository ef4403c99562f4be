#include "serialization/tree/StoredForms.h"

#include "serialization/versions/Held.h"

namespace Qz::Serialization {

void ReadPlain(Reader& reader, const Step& step, void* place) {
    switch (step.wire) {
    case Wire::Bool: *static_cast<bool*>(place) = reader.ReadEncodedBool(); return;
    case Wire::Text: return reader.ReadText(*static_cast<std::string*>(place));
    case Wire::Coded: return step.coding->read(reader, place);
    default: return reader.ReadBytes(place, step.storage->size);
    }
}

// Returns how a plain value is read. Enumerations from older versions are read as their underlying type.
static const Step& PlainStep(const TypeVersionInfo& version) {
    if (version.whole.storage) return version.whole;
    if (!version.enumeration || !version.enumeration->underlying)
        throw SerializationException(version.FormatError("an enumeration without an underlying type"));
    return TypeRegistry::CurrentVersion(*version.enumeration->underlying).whole;
}

const Storage& PlainStorage(const TypeVersionInfo& version) { return *PlainStep(version).storage; }

Value ReadPlain(Reader& reader, const TypeVersionInfo& version) {
    if (version.isAssignableFromNull && reader.Peek<int32_t>() == -1) {
        reader.TakeBytes(sizeof(int32_t));
        return {};
    }
    const Step& step = PlainStep(version);
    Held held(*step.storage);
    ReadPlain(reader, step, held.Address());
    return held.Read();
}

int32_t ReadCount(Reader& reader, const TypeVersionInfo& collection) {
    const auto count = reader.Read<int32_t>();
    const TypeVersionInfo& element = *collection.element;
    const size_t bytes = reader.Remaining();
    const size_t max = element.whole.wire == Wire::Bool ? bytes * 8 : IsPlain(element) ? bytes : bytes / 4;
    if (static_cast<size_t>(count) > max) // also true for negative counts
        throw SerializationException("a collection has more elements than there is data for");
    return count;
}

} // namespace Qz::Serialization
