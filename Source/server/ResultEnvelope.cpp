#include "server/ResultEnvelope.h"

#include "runtime/text/Utf.h"

namespace Brackwen::Server {

// Returns the data attached to the exception, with one entry per line, followed by the message.
static std::string Describe(const std::exception_ptr& failure) {
    std::string text;
    const auto add = [&](std::string_view key, const std::string& json) {
        if (text.empty()) text = "Exception Data:\n";
        text += Format("  \"{0}\": \"{1}\"\n", key, json);
    };
    try {
        std::rethrow_exception(failure);
    } catch (const DiagnosedException& diagnosed) {
        for (const auto& [key, value] : diagnosed.Findings) add(key, value.ToJson());
    } catch (const Exception& exception) {
        for (const auto& [key, value] : exception.Data()) add(key, JsonValue(value).ToJson());
    } catch (...) {
    }
    if (!text.empty()) text += "---\n";
    return text + MessageOf(failure);
}

ResultEnvelope ResultEnvelope::Failed(const std::exception_ptr& failure) { return Failed(Describe(failure)); }

ResultEnvelope ResultEnvelope::InvalidVersion(const ContentVersion& version) {
    return {.error_code = "InvalidDCCVersion",
            .error = "InvalidDCCVersionException",
            .data = ProtoDataStore_Multi::Combine(version.StaticHash, version.DynamicHash)};
}

JsonObject ResultEnvelope::UnreadableState() {
    return {{"error_msg", "Failed to deserialize the player's gamestate"},
            {"error", Describe(std::current_exception())}};
}

std::string HashOfError(std::string_view error) {
    uint32_t hash = 0;
    for (const char16_t unit : Utf16Units(error)) hash = 31 * hash + unit;
    return Format("{0:X8}", hash);
}

JsonObject ResultEnvelope::ToJson() const {
    if (plain) return *plain;
    JsonObject json{{"error_code", error_code}, {"error", error},
                    {"failure", failure},       {"data", data},
                    {"actions", actions},       {"dependent_action", dependent_action},
                    {"response", response}};
    if (const auto* text = error.TryAs<std::string>(); text && !text->empty())
        json.Set("error_hash", HashOfError(*text));
    return json;
}

} // namespace Brackwen::Server
