#pragma once
// The patcher applies content patches to a version of the content, and reverts them again.
//
//     patcher->Initialize(parser, root);
//     const DCCPatcher::Answer answer = patcher->CanRevert();
//     if (answer.isError) throw InvalidOperationException(std::string(answer.error));
//     if (answer.isYes) patcher->RevertAll();
//     patcher->Apply(manifest.hash, configs);
//
// A patch replaces content of the same path, for all references to it, wherever they are held; reverting puts back what
// was there. Files are compiled in the order of their names, so that client and server come to the same content.
#include "content/patches/DCCConfig.h"
#include "content/patches/DCCParser.h"

#include <list>

namespace DCC::Shared {

class DCCPatcher : public Object {
public:
    enum class Stage : int32_t {
        NOT_READY,
        IDLE,
        REVERTING_THE_LAST_PATCH,
        COMPLETE_REVERTING,
        APPLYING_NEW_PATCH,
        COMPLETE_PATCHING
    };
    struct Answer {
        bool isYes;
        bool isError; // the answer is no because something is wrong
        std::string_view error;
    };

    // A patch that this patcher applied to the same content before can still be reverted.
    void Initialize(Ref<DCCParser> parser, Ref<ProtoDataRoot> dataRoot);

    Answer CanApply() const;
    Answer CanRevert() const; // a patch that changed nothing gives "no" without an error

    // Both throw InvalidOperationException at the wrong stage. If they throw, the stage and the content stay as they
    // were. Errors in the files' entries don't make them throw: see DCCParser.h.
    void Apply(const std::string& versionHash, const HashToConfigs& configs);
    void RevertAll(); // does nothing if there was no patch

    Stage CurrentStage() const noexcept { return _stage; }
    const Ref<DCCParser>& GetParser() const noexcept { return _parser; }
    const std::string& GetPatchedVersion() const noexcept { return _version; } // empty without a patch
    std::string ToString() const override;

protected:
    // Reverts only the content at these paths.
    bool Revert(const HashSet<std::string>& protoPaths);

    Ref<ProtoDataRoot> _dataRoot;

private:
    bool RequireRevertible() const;
    void MoveThrough(Stage during, Stage after, const std::function<void()>& work);
    void AddToParser(const HashToConfigs& configs);

    Ref<DCCParser> _parser;
    Stage _stage = Stage::NOT_READY;
    std::string _version;
    std::list<ProtoChanges> _patches; // the changes of all patches that had an effect, the newest last
};

void Describe(DescriptionOf<DCCPatcher::Stage>& type);

} // namespace DCC::Shared
