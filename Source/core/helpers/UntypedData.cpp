#include "core/helpers/UntypedData.h"

namespace Qz::Core {

namespace {

template<class T> bool AreSameNumber(const JsonValue& value, double number) {
    const T* integer = value.TryAs<T>();
    return integer && static_cast<double>(*integer) == number;
}
bool AreSameNumber(const JsonValue& value, double number) {
    return AreSameNumber<int64_t>(value, number) || AreSameNumber<uint64_t>(value, number);
}

} // namespace

ValueView ViewOf(const JsonValue& value) {
    switch (value.Kind()) {
    case JsonKind::Null: break;
    case JsonKind::Bool: return ValueView::Of(value.As<bool>());
    case JsonKind::Integer: return ValueView::Of(value.As<int64_t>());
    case JsonKind::Unsigned: return ValueView::Of(value.As<uint64_t>());
    case JsonKind::Double: return ValueView::Of(value.As<double>());
    case JsonKind::Text: return ValueView::Of(value.As<std::string>());
    case JsonKind::Array: return ValueView::Of(value.As<JsonArray>());
    case JsonKind::Object: return ValueView::Of(value.As<JsonObject>());
    }
    return {};
}

void RaiseMissingKey(std::string_view key) {
    throw InvalidOperationException("dictionary does not contain key: " + std::string(key));
}

bool DataEquivalent(const JsonObject& left, const JsonObject& right) {
    std::vector<std::pair<JsonValue, JsonValue>> open{{left, right}};
    while (!open.empty()) {
        const auto [a, b] = std::move(open.back());
        open.pop_back();
        if (const auto* members = a.TryAs<JsonObject>()) {
            const auto* others = b.TryAs<JsonObject>();
            if (!others || others->Count() != members->Count()) return false;
            for (const auto& [key, value] : *members) {
                const JsonValue* other = others->Find(key);
                if (!other) return false;
                open.emplace_back(value, *other);
            }
        } else if (const auto* items = a.TryAs<JsonArray>()) {
            const auto* others = b.TryAs<JsonArray>();
            if (!others || others->Count() != items->Count()) return false;
            for (size_t i = 0; i < items->Count(); ++i) open.emplace_back((*items)[i], (*others)[i]);
        } else if (const double* number = a.TryAs<double>(); number && !b.Is<double>()) {
            if (!AreSameNumber(b, *number)) return false;
        } else if (const double* other = b.TryAs<double>(); other && !a.Is<double>()) {
            if (!AreSameNumber(a, *other)) return false;
        } else if (!(a == b)) {
            return false;
        }
    }
    return true;
}

} // namespace Qz::Core
