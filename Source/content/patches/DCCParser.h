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
    // The configuration is the section "protoCompiler" of the program's. The types must outlive the parser.
    DCCParser(ProtoDataCompilerConfig config, const ProtoTypeRegistry& types) : _compiler(std::move(config), types) {}

    void Reset() { _rawData = {}; }
    // A text that is no JSON costs only itself, one that is no object raises. The content goes by the file's hash.
    void AddJson(std::string_view json, const std::string& fileHash);
    // Never raises. Entries with errors are left out, and what has their places stays. If there is no compiling the
    // rest, nothing changes.
    void Execute(ProtoDataRoot& root, ProtoChanges& changes);

    // What the files since the last Reset() define.
    ProtoRawData& GetAddedContent() noexcept { return _rawData; }
    const ProtoTypeRegistry& Types() const noexcept { return _compiler.Types(); }

private:
    ProtoDataCompiler _compiler;
    ProtoRawData _rawData;
};

} // namespace DCC::Shared
