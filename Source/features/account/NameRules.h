#pragma once
// Checks on the device whether a player's name is allowed. The server makes the final decision, and reports faults by
// the same names.
//
//     const NameRules rules(files->Load<DataAsset>("QzFilter/config.json"), region, {3, 12});
//     if (const std::string fault = rules.FaultOf("Ann  B"); !fault.empty()) Say(NameRules::MessageFor(fault));  // "MultiSpace"
//
// The file has a section for each region with patterns of its own. All other patterns come from "default":
//
//     {"default": {"name_allowed": "^[a-z ]+$", "name_illegal_prefix": "^ ", "name_illegal_suffix": " $",
//                  "name_numeric": "^[0-9]+$", "name_multi_space": "  "}}
#include "runtime/json/JsonValue.h"
#include "screens/assets/DataAsset.h"

namespace Brackwen::Client {

class NameRules {
public:
    struct Length { // in UTF-16 code units, as on the server
        int32_t min = 0, max = 0;
    };
    // If `patterns` is null, only the length is checked.
    NameRules(const Ref<DataAsset>& patterns, std::string region, Length length);

    bool HasRightLength(std::string_view name) const;
    std::string FaultOf(std::string_view name) const; // empty if the name is allowed

    static std::optional<int32_t> MessageFor(std::string_view fault); // the id of a text; empty for an unknown fault

private:
    bool Matches(std::string_view name, const char* rule, bool ignoresCase, bool fallback) const;

    JsonObject _patterns;
    const std::string _region;
    const Length _length;
};

} // namespace Brackwen::Client
