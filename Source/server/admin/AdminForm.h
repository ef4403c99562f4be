#pragma once
// The pages of the administrators' tools. The tools know nothing of the game: they get a form in JSON, with values by
// id, and send back what was filled in under the same ids.
//
//     using namespace AdminForm;
//     JsonObject page{{"Name", Text(player.Name(), {.disabled = true})},
//                     {"Set Name", Action({{"Name", Text(player.Name())}})}};
//     page.Edit().Add("Chips", Number(500, {.step = 100}));              // throws if the id exists already
//
// A submitted page holds only what was changed: {"Set Name": {"Name": "Ann"}, "Chips": 600}.
//
//     const int32_t chips = RequireNumber("Chips", page["Chips"]);
#include "runtime/json/JsonValue.h"
#include "runtime/text/Text.h"

namespace Brackwen::Server::AdminForm {

using namespace Qz;

// How the tool shows an entry, whatever its kind.
struct Look {
    bool disabled = false;      // shown, but can't be edited
    const char* name = nullptr; // shown in place of the id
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
JsonObject Upload(Look look = {}); // the text of a file

struct Option {
    std::string id, name;
};
// If `chosen` is empty, the first option is selected. Throws if there is none.
JsonObject Select(const std::vector<Option>& options, std::optional<std::string> chosen = {}, Look look = {});
JsonArray OptionsOf(const std::vector<Option>& options);

// Entries that can't be edited.
JsonObject List(const std::vector<std::string>& texts);
template<HasText T> JsonObject Shown(const T& value) { return Text(TextOf(value), {.disabled = true}); }
inline JsonObject ShownNumber(int32_t value) { return Number(value, {}, {.disabled = true}); }

// Returns the number that was filled in under the id. For anything else, such as "5,000", throws a FormatException that
// names the id and the entry.
int32_t RequireNumber(std::string_view id, const JsonValue& submitted);
int32_t NumberOrZero(std::string_view id, const JsonValue& submitted); // the same, but the entry may be empty

} // namespace Brackwen::Server::AdminForm
