#pragma once
// The path to a model. The first step is the name of a model in a data provider. Each further step selects a model
// inside the previous one, either by name or by its index in a list.
//
//     DataKey key{"rooms", 2, "title"};                       // "rooms[2].title"
//     Ref<StringModel> title = service->TryGetModel<StringModel>(key);
//
// UI elements store their key as a DataKeyRoot. Templates write it as a string:
//
//     {"type": "LabelBinder", "DataKey": "rooms[2].title"}
//     {"type": "LabelBinder", "DataKey": ".title"}            // relative to the key of the containers above it
#include "content/Names.h"
#include "runtime/objects/Ref.h"

#include <initializer_list>
#include <optional>
#include <span>
#include <string>
#include <vector>

namespace Brackwen::Client {

// One step of a path: a name or an index.
struct DataKeyStep {
    std::string Name;
    std::optional<int32_t> Index;

    DataKeyStep(std::string name = {}) : Name(std::move(name)) {}
    DataKeyStep(const char* name) : Name(name) {}
    DataKeyStep(int32_t index) : Index(index) {}

    bool operator==(const DataKeyStep&) const = default;
};

// The unresolved steps of a key. Each provider resolves the first step and passes on the rest.
using DataKeyPath = std::span<const DataKeyStep>;
std::string TextOfPath(DataKeyPath path);

struct DataKey {
    std::vector<DataKeyStep> Steps; // empty: no model

    DataKey() = default;
    DataKey(std::initializer_list<DataKeyStep> steps) : Steps(steps) {}

    operator DataKeyPath() const noexcept { return Steps; }
    std::string ToString() const { return TextOfPath(Steps); }
    bool operator==(const DataKey&) const = default;
};

struct DataKeySegment {
    std::string Name;
    bool IsInArray = false;   // true: the segment is an index; false: it is a name
    int32_t InitialIndex = 0; // negative indexes count as 0
    bool IsDictionaryKey = false;

    static void Describe(DescriptionOf<DataKeySegment>& type);
};

// The key of a UI element. The full DataKey is cached until SetRelativeKeyPrefix() is called.
class DataKeyRoot {
public:
    bool IsRelative = false;
    std::vector<DataKeySegment> Segments;

    DataKeyRoot() = default;
    explicit DataKeyRoot(std::vector<DataKeySegment> segments) : Segments(std::move(segments)) {}
    static DataKeyRoot Parse(std::string_view text); // throws FormatException
    static void Describe(DescriptionOf<DataKeyRoot>& type);

    // Returns true if there is no prefix from the containers, and the key has no segments or begins with an index.
    bool Empty() const { return !_prefix && StartsWithoutName(Segments); }
    const DataKey& GetFullKey() const;

    // Sets the path that a relative key is appended to. Null removes it. Only the segments of `relative` are used, not
    // its own prefix.
    void SetRelativeKeyPrefix(const DataKeyRoot* relative);
    const std::vector<DataKeySegment>* RelativeDataKeyPrefix() const { return _prefix ? &*_prefix : nullptr; }

    int32_t GetSegmentCount() const { return static_cast<int32_t>(Segments.size()); }
    const DataKeySegment* IsInArray() const; // the first index in the prefix, or null
    bool HasIndexedSegments() const;
    // Changes an index in the full key. Returns false if there is no such step, or if it isn't an index.
    bool UpdateSegmentIndex(int32_t segmentIndex, int32_t indexValue);

    bool operator==(const DataKeyRoot& other) const { return GetFullKey().ToString() == other.GetFullKey().ToString(); }

private:
    static bool StartsWithoutName(const std::vector<DataKeySegment>& segments) {
        return segments.empty() || segments.front().Name.empty();
    }

    std::optional<std::vector<DataKeySegment>> _prefix;
    mutable std::optional<DataKey> _fullKey;
};

} // namespace Brackwen::Client
