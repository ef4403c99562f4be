#pragma once
// The simulation of a round for one player: the player's cards, daubs, calls and winnings.
//
//     sim->JoinRoom("Ann");
//     if (sim->IsDaubValid(card, space, sim->Now())) {
//         sim->DaubSpace(card, space, true);
//         sim->CheckToZidorOnCard(card, true);                 // calls completed bingos if the room has AutoZidor
//     }
//     std::string message = sim->GetEndOfGameMessage(context, sim.Get());
//
// Players act only through commands (RoundCommands.h). Each command runs inside Process(). ZidorSimBuilder.h creates
// the simulations.
//
// The same simulation runs on the player's phone and, as a copy, at the room's host. Both copies must use the same
// sequence of random numbers. The host's copy sends the player's calls to the room. On the phone, calls do nothing, and
// the room's answers arrive some daubs later. Therefore, code that handles the answers must not use Random().
#include "game/zidor/EndOfGameMessage.h"
#include "game/zidor/content/BetContext.h"
#include "game/zidor/room/ZidorRoomSim.h"
#include "game/zidor/round/RoundEvents.h"
#include "game/zidor/round/ZidorSimDTO.h"

namespace Brackwen::Sim::Proto {
class EventPreplacedPowerups;
class ProtoRoomItem;
} // namespace Brackwen::Sim::Proto

namespace Vintrel::Sim::ZidorSim {

class Connection;
class PowerupManager;

// The ball whose daub awarded loot.
struct DaubLootContext {
    int32_t ZidorNumber = 0;
    bool Powerball = false; // powerballs multiply the loot
};

class ZidorSim final : public FrameBasedSim, public IRoomListener, public IZidorGameState {
public:
    using Loot = std::vector<GeneratedLoot>;
    static const DeferredSim::SimID SimID;

    // Creates an empty simulation for deserialization.
    ZidorSim(Ref<DirectEventDispatcher> dispatcher, Ref<IProtoResolver> resolver,
             const Ref<ElapsedTimeSimTimePolicy>& policy);
    ZidorSim(Ref<DirectEventDispatcher> dispatcher, Ref<IProtoResolver> resolver,
             const Ref<ElapsedTimeSimTimePolicy>& policy, const ZidorSimDTO& dto, const Ref<ZidorRoomSim>& room,
             const Ref<ProtoScriptedZidorGame>& scriptedGame = {});
    ~ZidorSim() override;
    static void Describe(DescriptionOf<ZidorSim>& type);

    SharedKeyExternalIDs SharedExternalIDs() const override { return _externalIDs; }
    int64_t QzID() const noexcept { return _externalIDs.QzID; }

    // The round.
    const Ref<ZidorRoomSim>& RoomSim() const noexcept { return _roomSim; }
    ProtoZidorRoom::ERoomType RoomType() const;
    const Ref<class PowerupManager>& PowerupManager() const noexcept { return _powerupManager; }
    Ref<ProtoAdventurePoint> AdventurePointProto() const;
    int64_t Ticket() const noexcept { return _endOfGameMessage->Ticket; }
    const ProtoRef<ProtoZidorBetLevel>& BetLevel() const noexcept { return _betLevel; }
    const Array<ProtoRef<ProtoEventLootTable>>& EventLootTables() const { return _endOfGameMessage->EventLootTables; }
    const Array<ProtoRef<ProtoZidorRoundel>>& ZidorRoundels() const { return _endOfGameMessage->ZidorRoundels; }
    bool IsScriptedGame() const noexcept { return _protoScriptedGame.HasValue(); }
    bool IsMaxBetGame() const;
    bool LocalClient() const { return !_roomSim->InitiateCommands; } // whether another machine hosts the room
    FixedPointNumber UxDaubXpMultiplier() const noexcept { return _uxDaubXpMultiplier; }
    FixedPointNumber UxDaubChipMultiplier() const noexcept { return _uxDaubChipMultiplier; }
    int32_t AdventurePointStars() const noexcept { return _adventurePointStars; }
    int32_t PlayedGames() const noexcept { return _playedGames; }
    int32_t PlayerLevel() const noexcept { return _playerLevel; }
    bool AutoDaubActive() const noexcept { return _autoDaubActive; }
    bool DaubHintsActive() const noexcept { return _daubHintsActive; }
    bool EventBoostActive() const noexcept { return _eventBoostActive; }
    bool PassPointBoostActive() const noexcept { return _passPointBoostActive; }
    bool IsInValidGuild() const noexcept { return _isInValidGuild; }
    bool IsClubZidorEnabled() const noexcept { return _isClubZidorEnabled; }

    // Live events that were active when the round began.
    bool IsEventActive(const Ref<ProtoScheduledEvent>& event) const;
    std::vector<Ref<EventPreplacedPowerups>> GetEventPreplacedPowerups() const; // only those for this room
    FixedPointNumber GetEventXpMultiplier() const;
    FixedPointNumber GetEventChipMultiplier() const;

    // Returns the event with the round's casino and room filled in.
    template<class TEvent> TEvent WithRoom(TEvent event) const;

    // Cards. These functions throw ArgumentOutOfRangeException if the card or the space doesn't exist.
    const Array<Ref<ZidorCardData>>& GetZidorCards() const noexcept { return _cards; }
    const Ref<ZidorCardData>& GetZidorCard(int32_t cardIndex) const;
    int32_t ZidorCardCount() const noexcept { return static_cast<int32_t>(_cards.size()); }
    Ref<ProtoRoomItem> GetNewRevealedImageIndex(int32_t cardIndex, int32_t spaceIndex, int32_t& itemIndex) const;

    // Return whether the player may perform an action. Return false if the card or the space doesn't exist.
    bool IsDaubValid(int32_t cardIndex, int32_t spaceIndex, SimTime time) const;
    bool IsCheatDaubValid(int32_t cardIndex, int32_t spaceIndex) const; // the ball needn't have been called
    bool IsBallAvailableToDaub(int32_t number, SimTime time) const;
    bool IsZidorValid(int32_t cardIndex, const Ref<ProtoZidorPattern>& pattern) const;
    bool CanActivatePowerup() const;

    static GridStep GetDirectionVector(const SpaceData& start, const SpaceData& end) {
        return {end.Column() - start.Column(), end.Row() - start.Row()};
    }

    // Actions of the player and the powerups. DaubSpace doesn't check whether the space is already daubed: if it is,
    // the space pays again.
    void DaubSpace(int32_t cardIndex, int32_t spaceIndex, bool isUserDaub, const PowerupDaubSource& source = {},
                   std::optional<AnimData> animData = {});
    void CheckToZidorOnCard(int32_t cardIndex, bool isUserDaub);
    void CallZidor(int32_t cardIndex, const ProtoRef<ProtoZidorPattern>& pattern);
    void CallJackpot(int32_t cardIndex, const ProtoRef<ProtoZidorPattern>& pattern);
    void CallZidorSingleRoom(int32_t cardIndex);
    void CallInstantZidor(int32_t cardIndex);
    void AttemptEarlyRoundEnd(); // for testers

    // The room. If another machine hosts it, JoinRoom, ExitGame and RequestRefresh do nothing.
    void JoinRoom(const std::string& playerName);
    void ExitGame();
    void RequestRefresh();
    void AttachToRoomSim(const Ref<ZidorRoomSim>& room);
    void DetachFromRoomSim();
    void HandleBroadcast(RoomCommands::Command& command) override;
    // Catches up with the room after a reconnect. `copy` is the host's copy of this simulation. Publishes the player's
    // bingos and jackpots that the room has accepted, but whose answers were lost, and returns these bingos. Only the
    // host knows what they pay. Also publishes the PlayedZidorGameEvent if it was lost.
    std::vector<LocalPlayerCalledZidorEvent> CatchUp(const ZidorSim& copy);
    // Publishes a RoundStartTimeEvent if the start of the round is known. Publishes it only once, unless `forceResend`
    // is true.
    void CheckRoundStartEvent(bool forceResend);

    // The player's connection to the room, on either side; may be null.
    const Ref<class Connection>& Connection() const noexcept { return _connection; }
    void SetConnection(Ref<class Connection> connection);
    bool HasConnection() const noexcept { return static_cast<bool>(_connection); }
    // Called by the room's host when the player has connected. If the player never connects, the bet is refunded.
    void SetConnected() { _endOfGameMessage->Connected = true; }
    bool HasConnected() const { return _endOfGameMessage->Connected; }

    // Winnings. Loot from a powerball is multiplied in place.
    void AddZidorLoot(int32_t place, Loot loot);
    void SetZidorAward(int32_t cardIndex, int32_t bingosBefore, const ProtoRef<ProtoZidorAward>& award);
    void AddNonZidorLoot(Loot& loot, const DaubLootContext& daub);
    void AddTreasureChestLoot(Loot loot, const DaubLootContext& daub);
    void AddMultiplier(const Ref<ProtoPowerup>& powerup);
    void AddSingleRoomItemLoot(const Loot& loot);
    static int32_t GetChipWinningFromLoot(const Loot& loot);

    Ref<BetContext> GetBetContext();
    Ref<PowerupContext> GetPowerupContext();
    Ref<RoomItemContext> GetRoomItemContext();

    // The end of the round. `gameState` provides the players' rank values to the room.
    int32_t GetPlayerRankValue() const { return _endOfGameMessage->GetPlayerRankValue(_betLevel.Proto()); }
    void SetPlayerRankValues() override { _roomSim->SetPlayerRankValue(QzID(), GetPlayerRankValue()); }
    std::string GetEndOfGameMessage(Serialization::SerializationContext& context, IZidorGameState* gameState);
    const Ref<EndOfGameMessage>& GetEndOfGameMessageForOffline(IZidorGameState* gameState);

private:
    void SubscribeToBroadcasts() { _roomSim->AddListener(RefTo(this)); }
    bool IsOnCard(int32_t cardIndex, int32_t spaceIndex) const;
    void ReportStat(std::string name, int32_t value = 1) const;

    // Daubs.
    ZidorCardData::SpaceList PlanRoute(const Ref<SpaceData>& from, std::optional<AnimData>& animData) const;
    Loot RollPowerupLoot(const SpaceData& space);
    void DaubSpaceForSingleCard(int32_t cardIndex, int32_t spaceIndex);
    bool AreItemsRevealed(const ZidorCardData& card) const;
    void CheckQuadPowerball(int32_t number);

    // The room's answers.
    static const RoomCommands::Handlers<ZidorSim>& BroadcastHandlers();
    void SendRoomCommand(RoomCommands::Command& command);
    void SendOrVerifyAnswer(RoomCommands::Command& command);
    template<class TEvent> void PublishAnswer(const TEvent& event);
    void OnJoin(RoomCommands::Join& join);
    void PublishRoundPlayed(); // only the first call publishes the event
    void OnLeave(RoomCommands::Leave& leave);
    void OnCallZidor(RoomCommands::CallZidor& call);
    void OnMyZidor(RoomCommands::CallZidor& call);
    void OnCallJackpot(RoomCommands::CallJackpot& call);
    void OnRefresh(RoomCommands::Refresh&) {}
    void AwardZidorLoot(int32_t cardIndex, int32_t zidorIndex, int32_t rank);
    void AwardJackpotLoot(int32_t cardIndex, const ProtoRef<ProtoZidorPattern>& pattern);
    Ref<BetContext> GetAwardContext(int32_t cardIndex, int32_t award);

    // State that is sent to the player.
    SharedKeyExternalIDs _externalIDs;
    Ref<ZidorRoomSim> _roomSim;
    Array<Ref<ZidorCardData>> _cards;
    Ref<class PowerupManager> _powerupManager;
    bool _autoDaubActive = false, _daubHintsActive = false, _eventBoostActive = false, _passPointBoostActive = false;
    FixedPointNumber _uxDaubXpMultiplier, _uxDaubChipMultiplier;
    ProtoRef<ProtoZidorBetLevel> _betLevel;
    ProtoRef<ProtoAdventurePoint> _adventurePointProto;
    int32_t _adventurePointStars = 0, _playedGames = 0, _playerLevel = 0;
    bool _isInValidGuild = false, _isClubZidorEnabled = false, _unlockedZidorPass = false, _isBonusRoundActive = false;
    Ref<EndOfGameMessage> _endOfGameMessage = New<EndOfGameMessage>();
    ProtoRef<ProtoScriptedZidorGame> _protoScriptedGame;
    Array<ProtoRef<ProtoScheduledEvent>> _activeEventProtos;

    Ref<class Connection> _connection;
    bool _publishedRoundStart = false, _publishedRoundPlayed = false;
};

template<class TEvent> TEvent ZidorSim::WithRoom(TEvent event) const {
    event.AdventurePoint = _adventurePointProto;
    event.ZidorRoom = _roomSim->Proto();
    return event;
}

} // namespace Vintrel::Sim::ZidorSim
