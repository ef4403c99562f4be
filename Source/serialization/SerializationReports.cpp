#include "serialization/SerializationReports.h"

#include "core/algorithms/Sorting.h"
#include "core/helpers/ValueConversion.h"
#include "core/numbers/FixedPointNumber.h"
#include "runtime/io/Base64.h"
#include "runtime/io/Files.h"
#include "runtime/text/Utf.h"
#include "runtime/types/Array.h"
#include "serialization/tree/ISerializedData.h"
#include "serialization/tree/ITypeValue.h"
#include "serialization/tree/StoredForms.h"

#include <fstream>
#include <iterator>

namespace Qz::Serialization::SerializationUtil {

namespace {

constexpr int32_t cNoSize = -1;
constexpr std::string_view cIndent = "    ";

struct Entry {
    std::string name;
    int32_t size;
    ITypeValue* value;
};

int32_t SizeOfLeaf(const Value& value) {
    if (value.IsEmpty()) return 0;
    if (value.Is<std::string>()) return CountUtf16(value.As<std::string>());
    if (value.Is<Array<uint8_t>>()) return static_cast<int32_t>(value.As<Array<uint8_t>>().size());
    if (value.Is<Array<char16_t>>()) return static_cast<int32_t>(value.As<Array<char16_t>>().size());
    if (value.Is<bool>()) return 1;
    const Type& type = value.GetType();
    const bool isNumber = Core::IsNumericType(type) && !value.Is<Core::Math::FixedPointNumber>();
    return isNumber || value.Is<char16_t>() ? static_cast<int32_t>(type.ValueStorage()->size) * 8 : cNoSize;
}

int32_t SizeOf(ITypeValue& value) {
    switch (value.GetKind()) {
    case ITypeValue::Kind::Stored: return value.Size();
    case ITypeValue::Kind::Weak: return value.ContainsTarget() ? value.Reference().Size() : cNoSize;
    case ITypeValue::Kind::Leaf:
    case ITypeValue::Kind::Reference: // strings can be referred to, too
        return IsPlain(value.SerializedType()) ? SizeOfLeaf(value.StoredValue()) : cNoSize;
    default: return cNoSize;
    }
}

void AddValue(std::string& text, ITypeValue& value, const std::string& indent);

// Returns the value that an ISerializedData contains in serialized form, or null for any other value.
std::shared_ptr<ITypeValue> ReadSerializedData(ITypeValue& value) {
    const Type* type = value.SerializedType().type;
    if (!type || !type->IsA(TypeOf<ISerializedData>())) return nullptr;
    const auto data = value.GetValue().As<Ref<ISerializedData>>();
    if (!data) return nullptr;
    Reader reader = data->GetReader(value.Tree().Context());
    return ValueTree::Read(reader);
}

void AddItems(std::string& text, ITypeValue& value, const std::string& indent) {
    std::vector<Entry> entries;
    const int32_t members = value.MemberCount();
    for (int32_t i = 0; i < value.Count(); ++i) {
        ITypeValue& item = value.Item(i);
        const int32_t size = SizeOf(item);
        if (size == cNoSize) continue;
        entries.push_back({i < members ? value.SerializedType().members[static_cast<size_t>(i)].name
                                       : '[' + std::to_string(i - members) + ']',
                           size, &item});
    }
    const std::shared_ptr<ITypeValue> data = ReadSerializedData(value);
    if (data) entries.push_back({"SERIALIZED DATA", SizeOf(*data), data.get()});
    Core::Algorithms::MergeSort(entries, [](const Entry& a, const Entry& b) { return b.size - a.size; });
    for (const Entry& entry : entries) {
        text += indent + '-' + entry.name + ' ' + entry.value->SerializedType().fullName + ": " +
                std::to_string(entry.size) + '\n';
        AddValue(text, *entry.value, indent);
    }
}

void AddValue(std::string& text, ITypeValue& value, const std::string& indent) {
    ITypeValue& shown = value.Reference();
    const TypeVersionInfo& version = shown.SerializedType();
    const std::string inner = indent + std::string(cIndent);
    if (version.isBuiltin || version.isEnum) {
        const Value& leaf = shown.StoredValue();
        text += inner + "-Value: " + (leaf.IsEmpty() ? "<null>" : leaf.ToString()) + '\n';
        return;
    }
    if (shown.GetKind() != ITypeValue::Kind::Stored) return;
    try {
        AddItems(text, shown, inner);
    } catch (const Exception&) {
        text += inner + "-ERROR: unable to deserialize\n";
    }
}

std::vector<uint8_t> ReadData(const std::string& path) {
    if (!path.ends_with(".bytes")) return DecodeBase64(ReadTextFile(path));
    std::ifstream file(path, std::ios::binary);
    if (!file) throw IOException("Could not read the file '" + path + "'.");
    return {std::istreambuf_iterator<char>(file), {}};
}

} // namespace

std::string CreateDataTree(Reader& reader) {
    const std::shared_ptr<ITypeValue> root = ValueTree::Read(reader);
    if (root->GetKind() != ITypeValue::Kind::Stored) throw InvalidCastException("There is no value to show.");
    std::string text = root->SerializedType().fullName + ": " + std::to_string(root->Size()) + '\n';
    AddItems(text, *root, std::string(cIndent));
    return text;
}

std::string CreateDataTree(const std::string& path) {
    SerializationContext context;
    Reader reader(context, ReadData(path));
    return CreateDataTree(reader);
}

} // namespace Qz::Serialization::SerializationUtil
