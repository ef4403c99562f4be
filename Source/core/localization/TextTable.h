#pragma once
// The texts that players read, by id. There is one for the process: LocalizedString::Table().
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

    // Takes a text of the program or its content, in the language in which it was written, and gives what players see
    // in its place: the translation, if there is one. InvalidOperationException if the id belongs to another such text.
    std::string Register(int32_t id, std::string_view source);
    // Adds `text` unless the id has one, and gives what is there.
    std::string FindOrAdd(int32_t id, std::string_view text);

    // Each line is "id","text": the text is all up to the line's last quote. Others are left out. Replaces texts that
    // are there already and keeps those that `locCSV` lacks.
    void Load(std::string_view locCSV);
    void Clear();

private:
    mutable std::shared_mutex _mutex;
    Dictionary<int32_t, std::string> _texts;
    Dictionary<int32_t, std::string> _sources; // what the ids were made of, as far as it was registered
};

} // namespace Qz::Core
