#pragma once
// The texts shown to players, by id. The process has a single table, LocalizedString::Table().
//
//     table.Load(ReadTextFile("loc_fr.txt"));       // lines of "id","text"
//     std::optional<std::string> text = table.Find(id);
//
// The table is thread-safe, because the client and the offline server share it.
#include "runtime/collections/Dictionary.h"

#include <optional>
#include <shared_mutex>
#include <string>

namespace Qz::Core {

class TextTable {
public:
    std::optional<std::string> Find(int32_t id) const;
    Dictionary<int32_t, std::string> Texts() const;

    // Registers a source text of the program or its content. Returns the text shown to players: the translation, or
    // `source` if there is none. Throws InvalidOperationException if another source text is registered with the same
    // id.
    std::string Register(int32_t id, std::string_view source);
    // Returns the table's text for `id`. If there is none, adds `text` first.
    std::string FindOrAdd(int32_t id, std::string_view text);

    // Loads lines of the form "id","text". A text ends at the line's last quote. Other lines are ignored. Existing
    // texts are replaced, and texts that aren't in `locCSV` are kept.
    void Load(std::string_view locCSV);
    void Clear();

private:
    mutable std::shared_mutex _mutex;
    Dictionary<int32_t, std::string> _texts;
    Dictionary<int32_t, std::string> _sources; // the registered source texts, by id
};

} // namespace Qz::Core
