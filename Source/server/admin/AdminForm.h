#pragma once
// Forms for the administrators' tools. The tools know nothing about the game. They receive a form in JSON, with values
// by id, and return the submitted values under the same ids.
//
//     using namespace AdminForm;
//     JsonObject page{{"Name", Text(player.Name(), {.disabled = true})},
//                     {"Set Name", Action({{"Name", Text(player.Name())}})}};
//     page.Edit().Add("Chips", Number(500, {.step = 100}));              // throws if the id already exists
//
// A submitted page only contains the values that were changed: {"Set Name": {"Name": "Ann"}, "Chips": 600}.
//
//     const int32_t chips = RequireNumber("Chips", page["Chips"]);
#include "runtime/json/JsonValue.h"
#include "runtime/text/Text.h"

namespace Brackwen::Server::AdminForm {

using namespace Qz;

// How the tools display an entry of any kind.
struct Look {
    bool disabled = false;      // displayed, but can't be edited
    const char* name = nullptr; // displayed instead of the id
    const char* description = nullptr;
};

struct Range {
    int32_t min = 0, max = INT32_MAX, step = 1;
};

JsonObject Collection(JsonObject entries, Look look = {});
JsonObject Action(JsonObject parameters, Look look = {}); // a button

JsonObject Text(JsonValue text, Look look = {}, bool isMultiline = false);
JsonObject Number(int32_t value, Range range = {}, Look look = {});
JsonObject Boolean(bool value, Look look = {});
JsonObject Duration(int64_t value, int64_t min, int64_t max, Look look = {});
JsonObject Upload(Look look = {}); // uploads the text of a file

struct Option {
    std::string id, name;
};
// If `chosen` is nullopt, selects the first option, or throws if there are no options.
JsonObject Select(const std::vector<Option>& options, std::optional<std::string> chosen = {}, Look look = {});
JsonArray OptionsOf(const std::vector<Option>& options);

// Entries that can't be edited.
JsonObject List(const std::vector<std::string>& texts);
template<HasText T> JsonObject ReadOnlyText(const T& value) { return Text(TextOf(value), {.disabled = true}); }
inline JsonObject ReadOnlyNumber(int32_t value) { return Number(value, {}, {.disabled = true}); }

// Returns the submitted value as a number. If it is anything else, such as "5,000", throws a FormatException that names
// the id and the value.
int32_t RequireNumber(std::string_view id, const JsonValue& submitted);
int32_t NumberOrZero(std::string_view id, const JsonValue& submitted); // also accepts an empty value

} // namespace Brackwen::Server::AdminForm
