#pragma once
// The path to a model: by name from a data provider to one of its models, from there to one of that model's own, and so
// on; in a list, by index.
//
//     DataKey key{"rooms", 2, "title"};                       // "rooms[2].title"
//     Ref<StringModel> title = service->TryGetModel<StringModel>(key);
//
// Elements of the user interface hold their key as a DataKeyRoot, which templates write as a string:
//
//     {"type": "LabelBinder", "DataKey": "rooms[2].title"}
//     {"type": "LabelBinder", "DataKey": ".title"}            // relative: the containers above say whose title
#include "content/Names.h"
#include "runtime/objects/Ref.h"

#include <initializer_list>
#include <optional>
#include <span>
#include <string>
#include <vector>

namespace Brackwen::Client {

// One step of the path, by name or by index.
struct DataKeyStep {
    std::string Name;
    std::optional<int32_t> Index;

    DataKeyStep(std::string name = {}) : Name(std::move(name)) {}
    DataKeyStep(const char* name) : Name(name) {}
    DataKeyStep(int32_t index) : Index(index) {}

    bool operator==(const DataKeyStep&) const = default;
};

// The rest of a key while it is followed: each provider takes the first step and passes on the others.
using DataKeyPath = std::span<const DataKeyStep>;
std::string TextOfPath(DataKeyPath path);

struct DataKey {
    std::vector<DataKeyStep> Steps; // empty: leads nowhere

    DataKey() = default;
    DataKey(std::initializer_list<DataKeyStep> steps) : Steps(steps) {}

    operator DataKeyPath() const noexcept { return Steps; }
    std::string ToString() const { return TextOfPath(Steps); }
    bool operator==(const DataKey&) const = default;
};

struct DataKeySegment {
    std::string Name;
    bool IsInArray = false;   // a step by index, not by name
    int32_t InitialIndex = 0; // below zero counts as zero
    bool IsDictionaryKey = false;

    static void Describe(DescriptionOf<DataKeySegment>& type);
};

// A key as an element of the user interface stores it. The DataKey made from it is kept until the prefix is set.
class DataKeyRoot {
public:
    bool IsRelative = false;
    std::vector<DataKeySegment> Segments;

    DataKeyRoot() = default;
    explicit DataKeyRoot(std::vector<DataKeySegment> segments) : Segments(std::move(segments)) {}
    static DataKeyRoot Parse(std::string_view text); // FormatException
    static void Describe(DescriptionOf<DataKeyRoot>& type);

    // Whether there are neither segments nor a prefix from the containers. Without a prefix, a key that begins with an
    // index counts as empty, too.
    bool Empty() const { return !_prefix && BeginsEmpty(Segments); }
    const DataKey& GetFullKey() const;

    // Sets the path at which a relative key starts; null removes it. Only the segments of `relative` count, not its own
    // prefix.
    void SetRelativeKeyPrefix(const DataKeyRoot* relative);
    const std::vector<DataKeySegment>* RelativeDataKeyPrefix() const { return _prefix ? &*_prefix : nullptr; }

    int32_t GetSegmentCount() const { return static_cast<int32_t>(Segments.size()); }
    const DataKeySegment* IsInArray() const; // the first index of the prefix
    bool HasIndexedSegments() const;
    // Changes an index in the full key. Returns false if that step has no index.
    bool UpdateSegmentIndex(int32_t segmentIndex, int32_t indexValue);

    bool operator==(const DataKeyRoot& other) const { return GetFullKey().ToString() == other.GetFullKey().ToString(); }

private:
    static bool BeginsEmpty(const std::vector<DataKeySegment>& segments) {
        return segments.empty() || segments.front().Name.empty();
    }

    std::optional<std::vector<DataKeySegment>> _prefix;
    mutable std::optional<DataKey> _fullKey;
};

} // namespace Brackwen::Client
