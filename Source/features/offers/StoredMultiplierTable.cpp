#include "features/offers/StoredMultiplierTable.h"

#include "core/config/Json.h"
#include "core/logging/QzLogger.h"

namespace Brackwen::Client {

StoredEconEqMultiplierTable StoredEconEqMultiplierTable::Create(std::string_view json) {
    StoredEconEqMultiplierTable table;
    try {
        const JsonValue read = JsonValue::Parse(json);
        for (const auto& [resource, sources] : read.As<JsonObject>()) {
            auto& multipliers = table._multipliers[resource];
            if (!sources.Is<JsonObject>()) continue;
            for (const auto& [source, multiplier] : sources.As<JsonObject>()) {
                std::string number; // also accepts numbers in quotes
                FixedPointNumber value;
                if (Json::TryConvert(multiplier, number) && FixedPointNumber::TryParse(number, value))
                    multipliers[source] = value;
            }
        }
    } catch (const Exception&) {
        QzLogger::LogError("StoredEconEqMultiplierTable", "Could not parse data from json");
    }
    return table;
}

FixedPointNumber StoredEconEqMultiplierTable::GetMultiplier(const std::string& resourcePath,
                                                            const std::string& source) const {
    const auto* multipliers = _multipliers.Find(resourcePath);
    const FixedPointNumber* value = multipliers ? multipliers->Find(source) : nullptr;
    return value ? *value : FixedPointNumber::One;
}

} // namespace Brackwen::Client
