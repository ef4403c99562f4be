#include "session/SimResult.h"

#include "core/config/Json.h"
#include "runtime/Exception.h"

namespace Brackwen::Client {

static JsonValue ReadObject(std::string_view text) {
    try {
        return JsonValue::Parse(text);
    } catch (const FormatException&) {
        return {};
    }
}

SimResult::SimResult(std::string_view response) {
    const JsonValue result = ReadObject(response);
    if (!result.Is<JsonObject>()) {
        Error = "(INTERNAL) Invalid Response";
        return;
    }
    const auto text = [&](std::string_view key) {
        const std::string* value = result[key].TryAs<std::string>();
        return value ? *value : std::string();
    };
    Data = result["data"];
    Error = text("error");
    ErrorCode = text("error_code");
    Failure = text("failure");
    DependentServerAction = result["dependent_action"];
    ServerActions = Json::GetValue<JsonObject>(result, "actions");
    ResponseMap = Json::GetValue<JsonObject>(result, "response");
}

} // namespace Brackwen::Client
