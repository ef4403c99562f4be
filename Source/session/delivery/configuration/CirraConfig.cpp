#include "session/delivery/configuration/CirraConfig.h"

#include "session/delivery/configuration/ConfigJson.h"

namespace Brackwen::Client {

void CirraConfig::Describe(DescriptionOf<CirraConfig>& type) { type.Base<Object>(); }

void CirraRawConfig::Describe(DescriptionOf<CirraRawConfig>& type) {
    type.Base<CirraConfig>();
    type.Constructor<>({});
    type.Field("RawData", &CirraRawConfig::RawData);
}

void CirraLuaConfig::Describe(DescriptionOf<CirraLuaConfig>& type) {
    type.Base<CirraConfig>();
    type.Constructor<>({});
    type.Field("Lua", &CirraLuaConfig::Lua);
}

QZ_RECORD(CirraSchemaType, SchemaType)

Ref<CirraConfig> ParseRawConfig(const Type& kind, const std::string& configId, std::string text, bool isLocal,
                                const PatternWildcardReplacer& replacer) {
    if (&kind == &TypeOf<CirraRawConfig>()) {
        JsonValue::Parse(text); // throws if the text isn't valid JSON
        const auto raw = New<CirraRawConfig>();
        raw->RawData = std::move(text);
        return raw;
    }
    if (&kind == &TypeOf<CirraLuaConfig>()) {
        if (isLocal) {
            const auto script = New<CirraLuaConfig>();
            script->Lua = std::move(text);
            return script;
        }
        if (text.starts_with('"')) text = JsonValue::Parse(text).As<std::string>();
    }
    const JsonValue json = JsonValue::Parse(replacer ? replacer(configId, text) : text);
    if (json.IsNull()) return nullptr;
    const Value config = kind.New();
    ReadFields(json.As<JsonObject>(), *config.As<Ref<Object>>());
    return config.As<Ref<CirraConfig>>();
}

} // namespace Brackwen::Client
