#pragma once
// Tells the server what kind of player somebody is, by what he does: it finds his segment by that. The content says
// what it wants to know:
//
//     "segment_attributes": {"attributes": ["SegCards", "SegDaubs"]}
//
//     reporter->Initialize(*content);                    // again whenever that may have changed
//
// SegmentAttributes.cpp lists what there is.
#include "client/frame/CommandDispatcher.h"
#include "client/ui/actions/UIActionRegistry.h"
#include "content/IProtoResolver.h"

namespace Brackwen::Client {

class SegmentAttribute;

class SegmentAttributeReporter final : public Object {
public:
    static constexpr std::string_view LogChannel = "SegmentAttributeReporter";

    SegmentAttributeReporter(Ref<IUIActionRegistry> actions, Ref<DeferredClient::CommandDispatcher> commands)
        : _actions(std::move(actions)), _commands(std::move(commands)) {}
    ~SegmentAttributeReporter() override;

    void Initialize(IProtoResolver& content);

private:
    const Ref<IUIActionRegistry> _actions;
    const Ref<DeferredClient::CommandDispatcher> _commands;
    std::vector<Ref<SegmentAttribute>> _reporters;
};

} // namespace Brackwen::Client
