#pragma once
// The path to a model. The first step is the name of a model in a data provider. Each further step leads to a model
// inside the one before: by name, or in a list by index.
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

// The steps of a key that are still to be resolved: each provider takes the first step and passes on the others.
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

// A key as an element of the user interface stores it. The full DataKey is cached until SetRelativeKeyPrefix is called.
class DataKeyRoot {
public:
    bool IsRelative = false;
    std::vector<DataKeySegment> Segments;

    DataKeyRoot() = default;
    explicit DataKeyRoot(std::vector<DataKeySegment> segments) : Segments(std::move(segments)) {}
    static DataKeyRoot Parse(std::string_view text); // throws FormatException
    static void Describe(DescriptionOf<DataKeyRoot>& type);

    // True if there is no prefix from the containers, and the key has no segments or begins with an index.
    bool Empty() const { return !_prefix && BeginsEmpty(Segments); }
    const DataKey& GetFullKey() const;

    // Sets the path at which a relative key starts; null removes it. Only the segments of `relative` count, not its own
    // prefix.
    void SetRelativeKeyPrefix(const DataKeyRoot* relative);
    const std::vector<DataKeySegment>* RelativeDataKeyPrefix() const { return _prefix ? &*_prefix : nullptr; }

    int32_t GetSegmentCount() const { return static_cast<int32_t>(Segments.size()); }
    const DataKeySegment* IsInArray() const; // the first index in the prefix, or null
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
