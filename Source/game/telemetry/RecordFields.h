#pragma once
// The building blocks of the rows in RecordRows.cpp. Each writes one or more fields of the stored record from the
// event's inputs.
//
//     {Texts({"room_id"}), As<int32_t>("daub_hints", "auto_hint"), Formatted("price", "F2"), Constant("currency", "USD")}
#include "core/config/Json.h"
#include "game/telemetry/RecordRows.h"
#include "runtime/text/Strings.h"
#include "runtime/text/TimeText.h"

#include <algorithm>

namespace Brackwen::Sim::RecordFields {

using Writing = RecordBeingWritten;
using Keys = std::initializer_list<const char*>;

template<class V> V Read(const Writing& w, std::string_view key, V otherwise = V()) {
    return Json::GetValue<V>(w.Record.InputParams, key, std::move(otherwise));
}
inline JsonValue ReadText(const Writing& w, std::string_view key) {
    std::string text;
    return Json::TryGetValue(w.Record.InputParams, key, text) ? JsonValue(text) : nullptr;
}

// These copy inputs under their own names. A missing number becomes 0, and a missing text becomes null.
inline RecordField Texts(Keys keys) {
    return [keys = std::vector(keys)](const Writing& w) {
        for (const char* key : keys) w.Set(key, ReadText(w, key));
    };
}
template<class V> RecordField Inputs(Keys keys) {
    return [keys = std::vector(keys)](const Writing& w) {
        for (const char* key : keys) w.Set(key, Read<V>(w, key));
    };
}
inline RecordField Ints(Keys keys) { return Inputs<int64_t>(keys); }
inline RecordField Flags(Keys keys) { return Inputs<bool>(keys); }
inline RecordField Numbers(Keys keys) { return Inputs<double>(keys); }

// These omit the field if the text is missing or blank.
inline RecordField TextIfAny(const char* key, const char* input) {
    return [=](const Writing& w) {
        if (const auto text = Read<std::string>(w, input); !IsBlank(text)) w.Set(key, text);
    };
}
inline RecordField TextsIfAny(Keys keys) {
    return [keys = std::vector(keys)](const Writing& w) {
        for (const char* key : keys) TextIfAny(key, key)(w);
    };
}

// These write an input under another name or in another format. A missing text becomes null, or AsText's default.
inline RecordField TextFrom(const char* key, const char* input) {
    return [=](const Writing& w) { w.Set(key, ReadText(w, input)); };
}
template<class V> RecordField As(const char* key, const char* input, V otherwise = V()) {
    return [=](const Writing& w) { w.Set(key, Read<V>(w, input, otherwise)); };
}
inline RecordField AsText(const char* key, const char* input, std::string otherwise = {}) {
    return As<std::string>(key, input, std::move(otherwise));
}
// Writes an input that must be one of `words`. Other words become "unknown". A missing input becomes the first word.
inline RecordField OneOf(const char* key, const char* input, Keys words) {
    return [=, words = std::vector<std::string>(words.begin(), words.end())](const Writing& w) {
        const auto word = Read<std::string>(w, input, words.front());
        w.Set(key, std::ranges::count(words, word) ? word : "unknown");
    };
}
template<class V = double> RecordField Formatted(const char* key, const char* style, const char* input = nullptr) {
    return [=](const Writing& w) { w.Set(key, TextOf(Read<V>(w, input ? input : key), style)); };
}
inline RecordField Constant(const char* key, JsonValue value) {
    return [=](const Writing& w) { w.Set(key, value); };
}
inline RecordField Category(const char* category, const char* input) {
    return [=](const Writing& w) { w.Record.Categories.Set(category, Read<std::string>(w, input)); };
}

// Combines fields that several rows share.
inline RecordField Together(std::vector<RecordField> fields) {
    return [fields = std::move(fields)](const Writing& w) {
        for (const RecordField& write : fields) write(w);
    };
}

// Adds the fields that `write` reads from the player's simulation. Adds nothing before the player is loaded.
inline RecordField FromSim(void (*write)(const MetaSimulation& sim, JsonObject& fields)) {
    return [write](const Writing& w) {
        if (w.Sim) write(*w.Sim, w.Record.AdditionalDetails);
    };
}

} // namespace Brackwen::Sim::RecordFields
