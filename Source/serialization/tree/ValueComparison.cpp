// Compares stored values, and reports where they differ.
#include "runtime/types/Array.h"
#include "serialization/binary/Nesting.h"
#include "serialization/tree/ISerializedData.h"
#include "serialization/tree/ITypeValue.h"
#include "serialization/tree/StoredForms.h"
#include "serialization/versions/Held.h"

#include <algorithm>
#include <set>

namespace Qz::Serialization {

using Kind = ITypeValue::Kind;
using Report = std::optional<MessageNode>;

namespace {

template<class Element> Report CompareArrays(const std::string& name, const Value& left, const Value& right) {
    const auto &first = left.As<Array<Element>>(), &second = right.As<Array<Element>>();
    if (first.size() != second.size())
        return MessageNode(name + ": Length", {std::to_string(first.size()), std::to_string(second.size())});
    Report report;
    for (size_t i = 0; i < first.size(); ++i) {
        if (first[i] == second[i]) continue;
        if (!report) report.emplace(name);
        report->Add(
            MessageNode('[' + std::to_string(i) + ']', {Value(first[i]).ToString(), Value(second[i]).ToString()}));
    }
    return report;
}

MessageNode Mismatch(std::string context, std::string left, std::string right) {
    return MessageNode(std::move(context), {std::move(left), std::move(right)});
}

} // namespace

class ValueComparison {
public:
    bool AreEquivalent(ITypeValue& left, ITypeValue& right);
    Report Compare(ITypeValue& left, ITypeValue& right);

private:
    struct DepthGuard {
        explicit DepthGuard(int32_t& level) : depth(level) {
            CheckNestingDepth(depth);
            ++depth;
        }
        ~DepthGuard() { --depth; }
        int32_t& depth;
    };
    // Iterates over the bytes of a stored value, part by part.
    struct Bytes {
        ITypeValue& value;
        int32_t at = value._position + 4;

        int32_t End() const { return value._position + 4 + value._size; }
        int32_t EndOfHeader() const {
            const auto& items = value.LoadParts().items;
            const int32_t begin = items.empty() ? value._data->Position() : items[0]->_position;
            return begin - SizeOfCount();
        }
        int32_t SizeOfCount() const { return value._serialized->isCollection ? 4 : 0; }
        int32_t EndOf(int32_t item) const {
            const auto& items = value._parts->items;
            const auto next = static_cast<size_t>(item) + 1;
            return next < items.size() ? items[next]->_position : value._data->Position();
        }
        std::span<const uint8_t> TakeUpTo(int32_t end) {
            const int32_t from = std::exchange(at, end);
            return {value._data->Stream().bytes.data() + from, static_cast<size_t>(end - from)};
        }
    };

    static bool IsLeaf(ITypeValue& value) { return value._kind == Kind::Leaf || IsPlain(value.SerializedType()); }
    static Value ValueOf(ITypeValue& leaf);
    static Report CompareLeaves(ITypeValue& left, ITypeValue& right);
    static Report CompareSerializedData(ITypeValue& left, ITypeValue& right, const std::string& name);
    static Report CompareReferences(ITypeValue& left, ITypeValue& right);
    Report CompareWeak(ITypeValue& left, ITypeValue& right);
    Report CompareStored(ITypeValue& left, ITypeValue& right);

    int32_t _depth = 0;
    std::set<std::pair<const ITypeValue*, const ITypeValue*>> _seen;
};

// Returns the value of a leaf. Enumerators are converted to integers.
Value ValueComparison::ValueOf(ITypeValue& leaf) {
    const Value& value = leaf.StoredValue();
    if (value.IsEmpty() || !value.GetType().UnderlyingType()) return value;
    Held number(*leaf.LeafType().ValueStorage());
    leaf.LeafType().ValueStorage()->write(number.Address(), value);
    return number.Read();
}

bool ValueComparison::AreEquivalent(ITypeValue& given, ITypeValue& other) {
    ITypeValue &left = given.Reference(), &right = other.Reference();
    if (IsLeaf(left) || IsLeaf(right))
        return IsLeaf(left) && IsLeaf(right) && &left.LeafType() == &right.LeafType() &&
               ValueOf(left) == ValueOf(right);
    if (&left.SerializedType() != &right.SerializedType()) return false;
    if (!_seen.emplace(&left, &right).second) return true;
    const DepthGuard guard(_depth);
    if (left.MemberCount() != right.MemberCount() || left.ElementCount() != right.ElementCount()) return false;
    for (int32_t i = 0; i < left.Count(); ++i) {
        ITypeValue *first = left.FindItem(i), *second = right.FindItem(i);
        if (first && second ? !AreEquivalent(*first, *second) : first != second) return false;
    }
    return true;
}

Report ValueComparison::Compare(ITypeValue& left, ITypeValue& right) {
    const DepthGuard guard(_depth);
    switch (left._kind) {
    case Kind::Leaf: return CompareLeaves(left, right);
    case Kind::Reference: return CompareReferences(left, right);
    case Kind::Weak: return CompareWeak(left, right);
    case Kind::Stored: return CompareStored(left, right);
    case Kind::Made: break;
    }
    throw NotSupportedException("only stored values can be compared byte by byte");
}

Report ValueComparison::CompareLeaves(ITypeValue& left, ITypeValue& right) {
    const std::string name = "built-in " + left.LeafType().FullName();
    if (!IsLeaf(right) || &left.LeafType() != &right.LeafType())
        return Mismatch("type mismatch", name, right.DebugDisplay());
    const Value first = ValueOf(left), second = ValueOf(right);
    if (first == second) return {};
    if (!first.IsEmpty() && !second.IsEmpty()) {
        if (first.Is<Array<uint8_t>>()) return CompareArrays<uint8_t>(name, first, second);
        if (first.Is<Array<char16_t>>()) return CompareArrays<char16_t>(name, first, second);
    }
    return Mismatch({}, first.ToString(), second.ToString());
}

// Compares the values that both objects contain in serialized form. The objects are known to differ. If these values
// are equal, the difference is elsewhere in the objects.
Report ValueComparison::CompareSerializedData(ITypeValue& left, ITypeValue& right, const std::string& name) {
    const auto first = left.GetValue().As<Ref<ISerializedData>>(), second = right.GetValue().As<Ref<ISerializedData>>();
    if (!first && !second) return MessageNode(name + ": unable to deserialize values to ISerializedData");
    if (!first || !second)
        return Mismatch(name, first ? "ISerializedData" : "null", second ? "ISerializedData" : "null");
    SerializationContext& context = left.Tree().Context();
    Reader firstReader = first->GetReader(context), secondReader = second->GetReader(context);
    const auto firstData = ValueTree::Read(firstReader), secondData = ValueTree::Read(secondReader);
    Report difference = firstData->FindDifferences(*secondData);
    if (!difference) return MessageNode(name + ": non-ISerializedData data mismatch");
    Report report(name);
    report->Add(std::move(*difference));
    return report;
}

// References are equal if they refer to the same position. Their targets aren't compared.
Report ValueComparison::CompareReferences(ITypeValue& left, ITypeValue& right) {
    if (right._kind != Kind::Reference) return Mismatch("type mismatch", left.DebugDisplay(), right.DebugDisplay());
    if (left._target == right._target) return {};
    return Mismatch("reference mismatch", left.DebugDisplay() + ": " + std::to_string(left._target),
                    right.DebugDisplay() + ": " + std::to_string(right._target));
}

Report ValueComparison::CompareWeak(ITypeValue& left, ITypeValue& right) {
    if (right._kind != Kind::Weak) return Mismatch("type mismatch", left.DebugDisplay(), right.DebugDisplay());
    ITypeValue &first = *left._resolved, &second = *right._resolved;
    if (first._kind == second._kind) return Compare(first, second);
    return Mismatch("reference mismatch", left.DebugDisplay() + ": " + first.DebugDisplay(),
                    right.DebugDisplay() + ": " + second.DebugDisplay());
}

Report ValueComparison::CompareStored(ITypeValue& left, ITypeValue& right) {
    const TypeVersionInfo& version = left.SerializedType();
    const std::string name = right.DebugDisplay();
    if (right._kind != Kind::Stored || &right.SerializedType() != &version)
        return Mismatch("type mismatch", version.fullName, name);
    Report report(name);
    if (IsPlain(version)) {
        Report difference = CompareLeaves(left, right);
        if (!difference) return {};
        report->Add(std::move(*difference));
        return report;
    }
    if (std::ranges::equal(Bytes{left}.TakeUpTo(Bytes{left}.End()), Bytes{right}.TakeUpTo(Bytes{right}.End())))
        return {};
    if (version.type && version.type->IsA(TypeOf<ISerializedData>())) return CompareSerializedData(left, right, name);

    Bytes first{left}, second{right};
    if (!std::ranges::equal(first.TakeUpTo(first.EndOfHeader()), second.TakeUpTo(second.EndOfHeader())))
        report->Add("binary mismatch in header data");
    for (Bytes* side : {&first, &second}) side->at += side->SizeOfCount();
    auto compareItem = [&](int32_t index, std::string label) {
        Report difference = Compare(left.Item(index), right.Item(index));
        const bool isSame =
            std::ranges::equal(first.TakeUpTo(first.EndOf(index)), second.TakeUpTo(second.EndOf(index)));
        if (!difference && isSame) return;
        MessageNode item(std::move(label));
        if (difference)
            item.Add(std::move(*difference));
        else
            item.Add("binary mismatch");
        report->Add(std::move(item));
    };
    const int32_t members = left.MemberCount(), count = left.ElementCount();
    for (int32_t i = 0; i < members; ++i) compareItem(i, version.members[static_cast<size_t>(i)].name);
    if (count != right.ElementCount())
        report->Add(Mismatch("Count", std::to_string(count), std::to_string(right.ElementCount())));
    else
        for (int32_t i = 0; i < count; ++i) compareItem(members + i, '[' + std::to_string(i) + ']');
    if (first.at != first.End()) report->Add("left-hand value did not read its entire binary");
    if (second.at != second.End()) report->Add("right-hand value did not read its entire binary");
    return report;
}

bool ITypeValue::IsEquivalentTo(ITypeValue& other) { return ValueComparison().AreEquivalent(*this, other); }
std::optional<MessageNode> ITypeValue::FindDifferences(ITypeValue& other) {
    return ValueComparison().Compare(*this, other);
}

} // namespace Qz::Serialization
