#pragma once
// Reports the player's actions to the server, which uses them to assign the player to segments. The content lists the
// attributes to report:
//
//     "segment_attributes": {"attributes": ["SegCards", "SegDaubs"]}
//
//     reporter->Initialize(*content);                    // repeat whenever the content may have changed
//
// SegmentAttributes.cpp lists all attributes.
#include "content/IProtoResolver.h"
#include "game/segmentation/SegmentationManager.h"
#include "session/delivery/patches/SegRollingOffer.h"

namespace Brackwen::Client {

class SegmentAttributeReporter final : public Object {
public:
    static constexpr std::string_view LogChannel = "SegmentAttributeReporter";

    SegmentAttributeReporter(Ref<UIActionRegistry> actions, Ref<DeferredClient::CommandDispatcher> commands,
                             RollingOfferServices rollingOffers)
        : _actions(std::move(actions)), _commands(std::move(commands)), _rollingOffers(std::move(rollingOffers)) {}

    void Initialize(IProtoResolver& content);

private:
    const Ref<UIActionRegistry> _actions;
    const Ref<DeferredClient::CommandDispatcher> _commands;
    const RollingOfferServices _rollingOffers;
    std::vector<Ref<Object>> _reporters;
};

// Returns immediately. Failures are only logged.
void SendUserAttribute(const Ref<DeferredClient::CommandDispatcher>& commands, UserAttributeType type, Value value);

} // namespace Brackwen::Client
