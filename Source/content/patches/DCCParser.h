#pragma once
// The parser compiles the files of a content patch into a version of the content.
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
    // `config` is made from the section "protoCompiler" of the program's configuration. The types must outlive the
    // parser.
    DCCParser(ProtoDataCompilerConfig config, const ProtoTypeRegistry& types) : _compiler(std::move(config), types) {}

    void Reset() { _rawData = {}; }
    // Skips a string that isn't JSON, and throws if it is JSON but not an object. Messages name the file by its hash.
    void AddJson(std::string_view json, const std::string& fileHash);
    // Compiling never throws. Entries with errors are left out, and the content that was in their place stays. If the
    // rest can't be compiled either, nothing changes.
    void Execute(ProtoDataRoot& root, ProtoChanges& changes);

    // The raw data of all files since the last Reset().
    ProtoRawData& GetAddedContent() noexcept { return _rawData; }
    const ProtoTypeRegistry& Types() const noexcept { return _compiler.Types(); }

private:
    ProtoDataCompiler _compiler;
    ProtoRawData _rawData;
};

} // namespace DCC::Shared
