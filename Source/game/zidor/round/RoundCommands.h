#pragma once
// The commands for a player's actions in a round.
#include "content/ProtoRef.h"
#include "game/zidor/round/ZidorSimCommand.h"

namespace Brackwen::Sim::Proto {
class ProtoPowerup;
class ProtoZidorPattern;
} // namespace Brackwen::Sim::Proto

namespace Vintrel::Sim::ZidorSim {

class JoinRoomCmd final : public ZidorSimCommand {
public:
    static void Describe(DescriptionOf<JoinRoomCmd>& type);
    void Apply(ZidorSim& sim) const override;

    std::string PlayerName;
};

class ExitGameCmd final : public ZidorSimCommand {
public:
    static void Describe(DescriptionOf<ExitGameCmd>& type);
    void Apply(ZidorSim& sim) const override;
};

// Requests the room's whole state. Sent when the player's copy of the room no longer matches the host's.
class RequestRefreshCmd final : public ZidorSimCommand {
public:
    static void Describe(DescriptionOf<RequestRefreshCmd>& type);
    void Apply(ZidorSim& sim) const override;
};

class DaubSpaceCmd final : public ZidorSimCommand {
public:
    static void Describe(DescriptionOf<DaubSpaceCmd>& type);
    void Apply(ZidorSim& sim) const override;

    int32_t CardIndex = 0;
    int32_t Index = 0;              // the index of the space
    ProtoRef<ProtoPowerup> Powerup; // the powerup on the space, for the TurnTakenEvent
};

// Only needed if the room doesn't call bingos automatically.
class CallZidorCmd final : public ZidorSimCommand {
public:
    static void Describe(DescriptionOf<CallZidorCmd>& type);
    void Apply(ZidorSim& sim) const override;

    int32_t CardIndex = 0;
    ProtoRef<ProtoZidorPattern> ZidorPattern;
};

class ActivatePowerupCmd final : public ZidorSimCommand {
public:
    static void Describe(DescriptionOf<ActivatePowerupCmd>& type);
    void Apply(ZidorSim& sim) const override;
};

// Cheats for testers.

class DEBUG_CheatDaubSpaceCmd final : public ZidorSimCommand {
public:
    static void Describe(DescriptionOf<DEBUG_CheatDaubSpaceCmd>& type);
    void Apply(ZidorSim& sim) const override;

    int32_t CardIndex = 0;
    int32_t Index = 0;
};

class DEBUG_EndGameCmd final : public ZidorSimCommand {
public:
    static void Describe(DescriptionOf<DEBUG_EndGameCmd>& type);
    void Apply(ZidorSim& sim) const override;
};

class DEBUG_CheatActivatePowerupCmd final : public ZidorSimCommand {
public:
    static void Describe(DescriptionOf<DEBUG_CheatActivatePowerupCmd>& type);
    void Apply(ZidorSim& sim) const override;

    int32_t CardIndex = 0;
    int32_t Index = 0;
    ProtoRef<ProtoPowerup> Powerup;
};

} // namespace Vintrel::Sim::ZidorSim
