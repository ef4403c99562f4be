#include "core/config/Switches.h"

#include "core/config/Merge.h"

#include <algorithm>
#include <optional>

namespace Qz::Core::Config {

static constexpr std::string_view cMark = "__";

static bool IsSwitchKey(std::string_view key) {
    return key.size() >= 2 * cMark.size() && key.starts_with(cMark) && key.ends_with(cMark) && key != "__extern__";
}

const std::string* FindSwitchKey(const JsonValue& value) {
    const JsonObject* object = value.TryAs<JsonObject>();
    if (!object || object->Count() != 1) return nullptr;
    const auto& [key, branches] = *object->begin();
    return IsSwitchKey(key) && branches.Is<JsonObject>() ? &key : nullptr;
}

static const JsonValue* ChooseBranch(const JsonValue& branches, std::string_view key, const ConfigOptions& options) {
    const JsonObject* object = branches.TryAs<JsonObject>();
    if (!object) return nullptr;
    const std::string* option = options.Find(key.substr(cMark.size(), key.size() - 2 * cMark.size()));
    const JsonValue* branch = option ? object->Find(*option) : nullptr;
    return branch ? branch : object->Find("default");
}

// Returns the value that replaces `value`. Empty if `value` isn't a switch or has no branch for these options.
static std::optional<JsonValue> ResolveSwitch(const JsonValue& value, const ConfigOptions& options) {
    const std::string* key = FindSwitchKey(value);
    const JsonValue* branch = key ? ChooseBranch(value[*key], *key, options) : nullptr;
    if (!branch) return std::nullopt;
    JsonValue chosen = MergeValue(*branch, value[*key][cMergeKey]);
    std::optional<JsonValue> inner = ResolveSwitch(chosen, options);
    return inner ? inner : chosen;
}

void ApplySwitches(JsonObject& document, const ConfigOptions& options) {
    for (auto& [key, value] : document.Edit()) {
        if (FindSwitchKey(value)) value = ResolveSwitch(value, options).value_or(nullptr);
        if (value.Is<JsonObject>()) ApplySwitches(value.Edit<JsonObject>(), options);
    }
    // A merged branch may contain further switches.
    for (;;) {
        auto found = std::ranges::find_if(document, [](const auto& member) { return IsSwitchKey(member.first); });
        if (found == document.end()) return;
        auto [key, branches] = *found;
        document.Remove(key);
        const JsonValue* branch = ChooseBranch(branches, key, options);
        if (branch && branch->Is<JsonObject>()) Merge(document, branch->As<JsonObject>());
    }
}

} // namespace Qz::Core::Config
