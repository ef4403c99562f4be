/*
 * Declares the messages that carry a player's profile choices to the meta simulation. They hold
 * data alone: the functions in PlayerCommands.cpp act on them, found through the handler table.
 */
#pragma once
// What the player decides about how others see him, and what he has seen.
#include "BrackwenSim/meta/player/PortraitItems.h"
#include "BrackwenSim/meta/player/ProtoPlayer.h"
#include "QzDeferredSim/commands/ISimCommand.h"

namespace Brackwen::Sim::Meta::Commands {

// Call this before a registry is populated, or these commands get no handler in it.
void RegisterPlayerCommands();

class SetPlayerNameCmd final : public Object, public ISimCommand {
public:
    static void Describe(DescriptionOf<SetPlayerNameCmd>& type);

    std::string Name;
};

class SetPlayerPortraitCmd final : public Object, public ISimCommand {
public:
    static void Describe(DescriptionOf<SetPlayerPortraitCmd>& type);

    // The handler copies all of these, so whoever changes just the badge must fill in the present
    // portrait and frame too; otherwise they arrive as 0.
    int32_t PortraitProtoID = 0, BadgeProtoID = 0, FrameProtoID = 0;
    bool HasBadgeSet = false;
};

class SetPlayerTitleCmd final : public Object, public ISimCommand {
public:
    static void Describe(DescriptionOf<SetPlayerTitleCmd>& type);

    ProtoRef<Proto::ProtoPlayerTitleOption> PreTitleRef, PostTitleRef;
};

class SeenPortraitOptionUnlockCmd final : public Object, public ISimCommand {
public:
    explicit SeenPortraitOptionUnlockCmd(int32_t protoID = 0) : ProtoID(protoID) {}
    static void Describe(DescriptionOf<SeenPortraitOptionUnlockCmd>& type);

    int32_t ProtoID;
};

class SeenAllPortraitOptionsUnlockCmd final : public Object, public ISimCommand {
public:
    explicit SeenAllPortraitOptionsUnlockCmd(ePortraitOptionType type = {}) : Type(type) {}
    static void Describe(DescriptionOf<SeenAllPortraitOptionsUnlockCmd>& type);

    ePortraitOptionType Type;
};

} // namespace Brackwen::Sim::Meta::Commands
