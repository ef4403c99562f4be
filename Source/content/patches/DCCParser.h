#pragma once
// Compiles the files of a content patch into a version of the content.
//
//     parser->Reset();
//     parser->AddJson(config.content, config.hash);
//     ProtoChanges changes(*root);
//     parser->Execute(*root, changes);
//     tracker.TrackDynamicProto(parser->GetAddedContent());
#include "content/compiler/ProtoDataCompiler.h"
#include "content/patches/Names.h"

namespace DCC::Shared {

class DCCParser : public Object {
public:
    // `config` is read from the section "protoCompiler" of the program's configuration. `types` must outlive the
    // parser.
    DCCParser(ProtoDataCompilerConfig config, const ProtoTypeRegistry& types) : _compiler(std::move(config), types) {}

    void Reset() { _rawData = {}; }
    // Adds one file. If the string isn't JSON, logs an error and ignores it. If the JSON isn't an object, throws.
    // Messages identify the file by its hash.
    void AddJson(std::string_view json, const std::string& fileHash);
    // Compiles the added files into `root`. Never throws. Entries with errors are skipped, and the content that they
    // would have replaced is kept. If the remaining entries can't be compiled either, nothing changes.
    void Execute(ProtoDataRoot& root, ProtoChanges& changes);

    // Returns the raw data of all files that were added since the last Reset().
    ProtoRawData& GetAddedContent() noexcept { return _rawData; }
    const ProtoTypeRegistry& Types() const noexcept { return _compiler.Types(); }

private:
    ProtoDataCompiler _compiler;
    ProtoRawData _rawData;
};

} // namespace DCC::Shared
