#pragma once
// Stores the data of the local services as JSON documents, in the files of a folder. All changes of a request are saved
// together, or none of them.
//
//     Records records(folder);
//     records.Edit("groups").Set(id, club);
//     records.Save();                              // or Undo() if the request fails
#include "runtime/json/JsonValue.h"

namespace Brackwen::Client::Testing {

using namespace Qz;

class Records {
public:
    explicit Records(std::string folder);

    const JsonObject& operator[](const std::string& name) { return Find(name); } // empty if the document doesn't exist
    JsonObject& Edit(const std::string& name);

    void Save();
    void Undo();

private:
    JsonObject& Find(const std::string& name);
    static std::string FileOf(const std::string& name) { return name + ".json"; } // file name in the folder

    const std::string _folder;
    // `_documents` contains all documents read so far. `_before` contains the original versions of modified documents.
    Dictionary<std::string, JsonObject> _documents, _before;
};

} // namespace Brackwen::Client::Testing
