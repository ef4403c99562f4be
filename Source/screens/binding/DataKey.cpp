#include "screens/binding/DataKey.h"

#include "runtime/text/Parse.h"
#include "runtime/types/Describe.h"

namespace Brackwen::Client {

namespace {

DataKeyStep StepOf(const DataKeySegment& segment) {
    return segment.IsInArray ? DataKeyStep(std::max(segment.InitialIndex, 0)) : DataKeyStep(segment.Name);
}

[[noreturn]] void ThrowInvalidKey(std::string_view text) {
    throw FormatException("'" + std::string(text) +
                          "' isn't a data key: these consist of names and indexes, such as rooms[2].title");
}

} // namespace

QZ_RECORD(DataKeySegment, Name, IsInArray, InitialIndex, IsDictionaryKey)

void DataKeyRoot::Describe(DescriptionOf<DataKeyRoot>& type) {
    type.Field("IsRelative", &DataKeyRoot::IsRelative);
    type.Field("Segments", &DataKeyRoot::Segments);
    type.Implicit([](const std::string& text) { return Parse(text); });
}

std::string TextOfPath(DataKeyPath path) {
    std::string text;
    for (const DataKeyStep& step : path) {
        if (step.Index) {
            text += "[" + std::to_string(*step.Index) + "]";
            continue;
        }
        if (&step != path.data()) text += ".";
        text += step.Name;
    }
    return text;
}

DataKeyRoot DataKeyRoot::Parse(std::string_view text) {
    DataKeyRoot key;
    std::string_view rest = text;
    key.IsRelative = rest.starts_with('.');
    if (key.IsRelative) rest.remove_prefix(1);
    while (!rest.empty()) {
        if (rest.front() == '[') {
            const size_t end = rest.find(']');
            if (end == std::string_view::npos) ThrowInvalidKey(text);
            const std::optional<int32_t> index = TryParse<int32_t>(rest.substr(1, end - 1));
            if (!index || *index < 0) ThrowInvalidKey(text);
            key.Segments.push_back({.IsInArray = true, .InitialIndex = *index});
            rest.remove_prefix(end + 1);
        } else {
            const std::string_view name = rest.substr(0, rest.find_first_of(".[]"));
            if (name.empty()) ThrowInvalidKey(text);
            key.Segments.push_back({.Name = std::string(name)});
            rest.remove_prefix(name.size());
        }
        if (rest.starts_with('.')) {
            rest.remove_prefix(1);
            if (rest.empty() || rest.front() == '[') ThrowInvalidKey(text);
        } else if (!rest.empty() && rest.front() != '[') {
            ThrowInvalidKey(text);
        }
    }
    return key;
}

const DataKey& DataKeyRoot::GetFullKey() const {
    if (_fullKey) return *_fullKey;
    DataKey& key = _fullKey.emplace();
    if (Empty()) return key;
    const bool hasPrefix = _prefix && !StartsWithoutName(*_prefix);
    if (hasPrefix)
        for (const DataKeySegment& segment : *_prefix) key.Steps.push_back(StepOf(segment));
    for (const DataKeySegment& segment : Segments) {
        const bool endsKey = segment.Name.empty() && !segment.IsInArray;
        const bool isFirst = !hasPrefix && &segment == &Segments.front();
        if (endsKey && !isFirst) break;
        key.Steps.push_back(StepOf(segment));
    }
    return key;
}

void DataKeyRoot::SetRelativeKeyPrefix(const DataKeyRoot* relative) {
    _fullKey.reset();
    if (relative)
        _prefix = relative->Segments;
    else
        _prefix.reset();
}

const DataKeySegment* DataKeyRoot::IsInArray() const {
    if (!_prefix) return nullptr;
    const auto found = std::find_if(_prefix->begin(), _prefix->end(), [](const auto& each) { return each.IsInArray; });
    return found == _prefix->end() ? nullptr : &*found;
}

bool DataKeyRoot::HasIndexedSegments() const {
    const auto& steps = GetFullKey().Steps;
    return std::any_of(steps.begin(), steps.end(), [](const DataKeyStep& step) { return step.Index.has_value(); });
}

bool DataKeyRoot::UpdateSegmentIndex(int32_t segmentIndex, int32_t indexValue) {
    GetFullKey();
    std::vector<DataKeyStep>& steps = _fullKey->Steps;
    if (segmentIndex < 0 || static_cast<size_t>(segmentIndex) >= steps.size()) return false;
    std::optional<int32_t>& index = steps[static_cast<size_t>(segmentIndex)].Index;
    if (!index) return false;
    index = indexValue;
    return true;
}

} // namespace Brackwen::Client
