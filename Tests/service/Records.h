#pragma once
// The data of the services on this machine: documents by name, in the files of a folder. A request makes all of its
// changes or none.
//
//     Records records(folder);
//     records.Edit("groups").Set(id, club);
//     records.Keep();                              // or Undo(), if something else fails
#include "runtime/json/JsonValue.h"

namespace Brackwen::Client::Testing {

using namespace Qz;

class Records {
public:
    explicit Records(std::string folder);

    const JsonObject& operator[](const std::string& name) { return Find(name); } // empty if there is none
    JsonObject& Edit(const std::string& name);

    void Keep();
    void Undo();

private:
    JsonObject& Find(const std::string& name);
    static std::string FileOf(const std::string& name) { return name + ".json"; } // in the folder

    const std::string _folder;
    // `_documents` has all that were read so far, `_before` the former state of the changed ones.
    Dictionary<std::string, JsonObject> _documents, _before;
};

} // namespace Brackwen::Client::Testing
