#pragma once
// Reports to the server what the player does, which decides the player's segment. The content says which attributes it
// needs:
//
//     "segment_attributes": {"attributes": ["SegCards", "SegDaubs"]}
//
//     reporter->Initialize(*content);                    // again whenever that may have changed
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

// Returns immediately. A failure is only logged.
void SendUserAttribute(const Ref<DeferredClient::CommandDispatcher>& commands, UserAttributeType type, Value value);

} // namespace Brackwen::Client
