#include "simulation/persistency/StateDifference.h"

#include "runtime/text/Format.h"
#include "serialization/SerializationUtil.h"
#include "serialization/tree/ITypeValue.h"
#include "simulation/persistency/LazyRootObject.h"

#include <algorithm>

namespace Qz::DeferredSim {

using Serialization::ITypeValue;
using Roots = std::vector<Ref<LazyRootObject>>;

static std::string Compare(const LazyRootObject& document, const LazyRootObject& other) {
    std::optional<Serialization::MessageNode> report;
    document.Inspect([&](ITypeValue& value) {
        other.Inspect([&](ITypeValue& otherValue) { report = value.FindDifferences(otherValue); });
    });
    return report ? report->ToString() : "the values are alike, but not the references into them";
}

std::string FindDifference(std::string_view state, std::string_view other) {
    const auto documents = Serialization::SerializationUtil::DeserializeFromBase64<Roots>(state, false);
    auto others = Serialization::SerializationUtil::DeserializeFromBase64<Roots>(other, false);
    std::string differences;
    const auto add = [&](const LazyRootObject& document, const std::string& difference) {
        differences += Format("{0}{1}: {2}", differences.empty() ? "" : "\n", document.ID(), difference);
    };
    for (const Ref<LazyRootObject>& document : documents) {
        const auto same = std::ranges::find(others, document->ID(), [](const auto& each) { return each->ID(); });
        if (same == others.end()) {
            add(*document, "only the first state has it");
            continue;
        }
        if (document->SavedData() != (*same)->SavedData()) add(*document, Compare(*document, **same));
        others.erase(same);
    }
    for (const Ref<LazyRootObject>& document : others) add(*document, "only the second state has it");
    if (differences.empty() && state != other) return "the documents are alike, but not their order or their flags";
    return differences;
}

} // namespace Qz::DeferredSim
