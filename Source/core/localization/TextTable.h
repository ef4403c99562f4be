#pragma once
// The table of the texts that players read, by id. The process has one: LocalizedString::Table().
//
//     table.Load(ReadTextFile("loc_fr.txt"));       // lines of "id","text"
//     std::optional<std::string> text = table.Find(id);
//
// It may be used from any thread: the offline server runs beside the client.
#include "runtime/collections/Dictionary.h"

#include <optional>
#include <shared_mutex>
#include <string>

namespace Qz::Core {

class TextTable {
public:
    std::optional<std::string> Find(int32_t id) const;
    Dictionary<int32_t, std::string> Texts() const;

    // Registers a text of the program or its content, in the language in which it was written, and returns what players
    // see instead: the translation, if there is one. Throws InvalidOperationException if the id belongs to another
    // registered text.
    std::string Register(int32_t id, std::string_view source);
    // Adds `text` unless the id has a text already, and returns the id's text.
    std::string FindOrAdd(int32_t id, std::string_view text);

    // Each line is "id","text", where the text ends at the line's last quote. Other lines are ignored. Replaces
    // existing texts, and keeps those that `locCSV` lacks.
    void Load(std::string_view locCSV);
    void Clear();

private:
    mutable std::shared_mutex _mutex;
    Dictionary<int32_t, std::string> _texts;
    Dictionary<int32_t, std::string> _sources; // the registered texts, from which the ids were computed
};

} // namespace Qz::Core
