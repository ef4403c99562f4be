#pragma once
// What the player decides about how others see him.
#include "BrackwenSim/meta/MetaSimulation.h"
#include "BrackwenSim/meta/commands/SimCommandHandlerBackedByProto.h"
#include "BrackwenSim/meta/player/Player.h"

namespace Brackwen::Sim {

class SetPlayerNameCmd final : public Object, public ISimCommand {
public:
    static void Describe(DescriptionOf<SetPlayerNameCmd>& type);

    std::string Name;
};
class SetPlayerNameSimCommandHandler final : public SimCommandHandlerBackedByProto<MetaSimulation, SetPlayerNameCmd> {
public:
    using SimCommandHandlerBackedByProto::SimCommandHandlerBackedByProto;

protected:
    void ApplySimConsequences(Context& context) override;
};

class SetPlayerPortraitCmd final : public Object, public ISimCommand {
public:
    static void Describe(DescriptionOf<SetPlayerPortraitCmd>& type);

    int32_t PortraitProtoID = 0, BadgeProtoID = 0, FrameProtoID = 0;
    bool HasBadgeSet = false;
};
class SetPlayerPortraitSimCommandHandler final
    : public SimCommandHandlerBackedByProto<MetaSimulation, SetPlayerPortraitCmd> {
public:
    using SimCommandHandlerBackedByProto::SimCommandHandlerBackedByProto;

protected:
    void ApplySimConsequences(Context& context) override;
};

class SetPlayerTitleCmd final : public Object, public ISimCommand {
public:
    static void Describe(DescriptionOf<SetPlayerTitleCmd>& type);

    Player::TitleRef PreTitleRef, PostTitleRef;
};
class SetPlayerTitleCommandHandler final : public SimCommandHandlerBackedByProto<MetaSimulation, SetPlayerTitleCmd> {
public:
    using SimCommandHandlerBackedByProto::SimCommandHandlerBackedByProto;

protected:
    void ApplySimConsequences(Context& context) override;
};

} // namespace Brackwen::Sim
