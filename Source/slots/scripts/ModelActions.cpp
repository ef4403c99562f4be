// The functions of LuaActions for the machine's events, values, models and network requests.
#include "core/helpers/ValueConversion.h"
#include "slots/model/CurrencyClaimer.h"
#include "slots/network/NetworkController.h"
#include "slots/scripts/Exchange.h"
#include "slots/scripts/Globals.h"
#include "slots/scripts/JsonOf.h"
#include "slots/scripts/LuaActions.h"
#include "slots/scripts/ServiceFaces.h"

#include <cmath>

namespace ZodaDerira2 {

template<LoggingLevel cLevel> static void WriteLine(const std::optional<std::string>& text) {
    if (text) QzLogger::Log("LUA", cLevel, *text);
}

void LuaActions::DescribeModel(DescriptionOf<LuaActions>& type) {
    using Self = LuaActions;
    type.Method("RegisterForEvent", &Self::RegisterForEvent, {"event", "callback", "asRoutine"}).Defaults({true});
    type.Method("UnregisterFromEvent", &Self::UnregisterFromEvent, {"event", "callback"});
    for (const char* name : {"DispatchEvent", "BroadCastEvent"})
        type.Method(name, &Self::DispatchEvent, {"event", "data", "type"}).Defaults({nullptr, ""});
    type.Method("SetWritableModelValue", &Self::SetWritableModelValue, {"key", "value", "type"}).Defaults({""});
    type.Method("GetWritableModelElement", &Self::GetWritableModelElement, {"key"});
    type.Method("ClearWritableModelValue", &Self::ClearWritableModelValue, {"key"});
    type.Method("EvaluateTrigger", &Self::EvaluateTrigger, {"key"});
    type.Method("GetDA2Model", &Self::GetDA2Model, {"name"});
    type.Method("SerializeModel", &Self::SerializeModel, {"values"});
    type.Method("ClaimChips", &Self::ClaimChips, {"amount", "doober"}).Defaults({true});
    type.Method("SendGenericNetworkRequest", &Self::SendGenericNetworkRequest, {"endpoint", "data", "request", "type"})
        .Defaults({"", "SendRequest", "post"});
    type.Method("LogAnalyticEvent", &Self::LogAnalyticEvent, {"values"});
    type.Method("GetVIPInfo", &Self::GetVIPInfo);
    type.Method("GetPlayerPrefsManager", &Self::GetPlayerPrefsManager);
    type.Method("RegisterTypeByString", &Self::RegisterTypeByString, {"name"});
    type.Method("LogInfo", &WriteLine<LoggingLevel::Normal>, {"text"});
    type.Method("LogWarning", &WriteLine<LoggingLevel::Warning>, {"text"});
    type.Method("LogError", &WriteLine<LoggingLevel::Error>, {"text"});
}

// `asRoutine` has no effect, because each event runs the callback as a new coroutine. Callbacks can always wait.
void LuaActions::RegisterForEvent(const std::string& event, const Ref<LuaValue>& callback, bool) {
    RequireFunction(callback);
    Caller()->RegisterForEvent(event, callback, [callback](const Value& data) { callback->Call({data}); });
}

void LuaActions::UnregisterFromEvent(const std::string& event, const Ref<LuaValue>& callback) {
    if (callback) Caller()->UnregisterFromEvent(event, *callback);
}

// Converts a script's value to the data of an event. `type` is the type to which a number or table is converted.
static Value PayloadOf(const Value& data, const std::string& type) {
    if (data.Is<double>() && type == "int") return ConvertTo<int32_t>(data);
    if (data.Is<double>() && type == "long") return ConvertTo<int64_t>(data);
    if (data.Is<double>() && !type.empty()) {
        Value enumerator;
        const Type* wanted = TryFindScriptType(type);
        const bool isOne =
            wanted && wanted->UnderlyingType() && TryGetEnumerator(*wanted, data.As<double>(), enumerator);
        return isOne ? enumerator : data;
    }
    if (!data.Is<LuaValue>()) return data;
    const auto& table = *data.As<Ref<LuaValue>>();
    if (table.IsFunction()) return {};
    if (type.empty()) return table.As(StorageOf<Words>::cStorage);
    const Type* wanted = FindScriptType(type);
    if (!wanted || !wanted->ValueStorage()) throw ArgumentException("A table can't become a " + type + ".");
    return table.As(*wanted->ValueStorage());
}

void LuaActions::DispatchEvent(const std::string& event, const Value& data, const std::string& type) {
    const auto keepAlive = RefTo(&_game); // because some events end the machine
    _game.Events->DispatchEvent(event, PayloadOf(data, type));
}

void LuaActions::SetWritableModelValue(const std::string& key, const Value& value, const std::string& type) {
    if (type == "int") return _game.Values.Set(key, ConvertTo<int32_t>(value));
    if (type == "long") return _game.Values.Set(key, ConvertTo<int64_t>(value));
    QzLogger::LogWarning("LUA", "[SetWritableModelValue] Possible not supported type [{0}]", type);
    _game.Values.Set(key, value);
}

Value LuaActions::GetWritableModelElement(const std::string& key) {
    const Value* value = _game.Values.Find(key);
    return value ? *value : Value();
}

Ref<AModelStrategy> LuaActions::GetDA2Model(const std::string& name) {
    const Ref<AModelStrategy> model = _game.Models.Find(name);
    if (!model) QzLogger::LogError("LUA", "ModelStrategy {0} missing!", name);
    return model;
}

std::string LuaActions::SerializeModel(const VariadicArguments& values) {
    if (values.values.size() != 1) return JsonValue(JsonObject()).ToJson(); // the same result as for an empty table
    const Value& value = values.values[0];
    const bool isFunction = value.Is<LuaValue>() && value.As<Ref<LuaValue>>()->IsFunction();
    if (!value.IsEmpty() && !isFunction) return JsonOf(Lua(), value).ToJson();
    QzLogger::LogError("LUA", "SerializeModel: incorrect type {0}", isFunction ? "function" : "nil");
    return JsonValue("").ToJson();
}

Ref<Object> LuaActions::GetPlayerPrefsManager() { return RefTo(&_game.Service<LuaPreferences>()); }

void LuaActions::ClaimChips(double amount, bool) {
    auto& claims = _game.Service<CurrencyClaimer>();
    claims.ClaimCurrency(claims.AddCurrencyClaim(ConvertTo<int64_t>(Value(std::trunc(amount)))));
}

// If the request fails while a sequence is waiting for the script, that sequence ends. If no sequence is waiting, all
// sequences continue, and only this script receives NETWORK_REQUEST_FAILED.
Ref<LuaWait> LuaActions::SendGenericNetworkRequest(const std::string& endpoint, const std::string& data,
                                                   const std::string& request, const std::string& type) {
    const auto send = [](SlotGame& game, Ref<LuaScript> caller, bool isAwaited, std::string name,
                         Words words) -> Routine {
        bool hasFailedUnawaited = false;
        co_await game.Service<NetworkController>().ProcessRequest("GenericNetworkStrategy", name, words,
                                                                  isAwaited ? nullptr : &hasFailedUnawaited);
        if (isAwaited ? game.HasRequestFailed : hasFailedUnawaited) co_await TimeSpan::FromSeconds(5);
        // Sent after the delay, because the script may retry immediately.
        if (hasFailedUnawaited) caller->NotifyListeners("NETWORK_REQUEST_FAILED");
    };
    return New<LuaWait>(send(_game, Caller(), Caller()->IsAwaited(), request, {endpoint, data, request, type}));
}

} // namespace ZodaDerira2
