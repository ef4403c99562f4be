#pragma once
// A player's card in a round: its numbers, its daubs, and the patterns that are complete.
//
//     card->DaubSpace(card->GetSpaceByNumber(42)->Index(), true);
//     if (card->FindUncalledBingos() > 0) Show(card->GetUncalledZidor(0));
//     card->MarkZidorCalled(pattern);                           // once the room has accepted the call
//
// Spaces are numbered column by column, from top to bottom, and bit i of a mask stands for space i. Functions throw
// ArgumentOutOfRangeException if a space isn't on the card, because the index may come from a client.
//
// All random numbers are generated when the card is dealt (CardDealing.h). Powerups and free daubs use the random
// orders that the card stores.
#include "game/zidor/content/ProtoZidorCard.h"
#include "game/zidor/content/ProtoZidorPattern.h"
#include "game/zidor/round/PowerupDaubSource.h"
#include "simulation/random/IRandomNumberGenerator.h"

#include <functional>

namespace Vintrel::Sim::ZidorSim {

class IBallCalls;
struct PlannedCall;

class ZidorCardData final : public Object {
public:
    enum class ECardState : int32_t { Open, Locked };
    enum class RandomVisit : int32_t { SubSymbolPowerups, Powerups, Daubs, Count };
    using Pattern = ProtoRef<ProtoZidorPattern>;
    using Patterns = std::vector<Pattern>;
    using SpaceList = std::vector<Ref<SpaceData>>;
    using SpaceTest = std::function<bool(const SpaceData&)>;
    using RandomOrders = Array<Array<int32_t>>; // orders of spaces, indexed by RandomVisit

    ZidorCardData() = default; // for deserialization
    ZidorCardData(const Ref<ProtoZidorCard>& proto, int32_t cardIndex, const Array<int32_t>& spaceValues,
                  RandomOrders randomOrders, const Patterns& zidorPatterns, Ref<SingleCardData> singleCardData = {});
    ~ZidorCardData() override;
    static void Describe(DescriptionOf<ZidorCardData>& type);

    Ref<ProtoZidorCard> Proto() const { return _proto.Proto(); }
    // Null unless the card is for a single-item room.
    const Ref<SingleCardData>& RoomSingleCardData() const noexcept { return _singleCardData; }
    int32_t CardIndex() const noexcept { return _cardIndex; }
    ECardState CardState() const noexcept { return _cardState; }
    void SetState(ECardState state) noexcept { _cardState = state; }

    const Array<Ref<SpaceData>>& Spaces() const noexcept { return _spaces; }
    const Ref<SpaceData>& GetSpace(int32_t index) const { return _spaces[Checked(index)]; }
    const Ref<SpaceData>& GetSpace(int32_t row, int32_t column) const;
    Ref<SpaceData> GetSpaceByNumber(int32_t number) const; // null if the card doesn't have the number
    bool HasNumber(int32_t number) const { return static_cast<bool>(GetSpaceByNumber(number)); }
    const Array<int32_t>& GetRandomWalk(RandomVisit type) const { return _randomWalks.at(static_cast<size_t>(type)); }

    // Returns the spaces that are daubed or free, as a mask.
    uint32_t DaubPattern() const { return _daubs | _proto->FreeSpaces; }
    bool IsFilled() const { return DaubPattern() == _proto->FullMask(); }
    bool IsDaubed(int32_t index) const { return CheckBit(_daubs, index); }
    bool IsUserDaub(int32_t index) const { return CheckBit(_userDaubs, index); }
    bool IsFreeSpace(int32_t index) const { return CheckBit(_proto->FreeSpaces, index); }
    bool IsReservedToBeDaubed(int32_t index) const { return CheckBit(_reservedToBeDaubs, index); }
    bool CheckBit(uint32_t mask, int32_t index) const { return (mask >> Checked(index) & 1) != 0; }
    void DaubSpace(int32_t index, bool isUserDaub, const PowerupDaubSource& source = {});
    // Reserves a space for a powerup that will daub it later.
    void ReserveSpace(int32_t index) { _reservedToBeDaubs |= 1u << Checked(index); }

    // Each pattern is either incomplete, complete but uncalled, or called. Instant patterns are called without being
    // completed.
    int32_t FindUncalledBingos(); // returns the number of newly completed patterns
    bool CanCallZidor(const Pattern& pattern) const;
    bool CanCallBingos(const Patterns& patterns) const; // all must be callable, and different; false if empty
    bool MarkZidorCalled(const Pattern& pattern);       // false if the pattern is incomplete or already called
    int32_t UncalledZidorCount() const noexcept { return static_cast<int32_t>(_uncalledBingos.size()); }
    int32_t CalledZidorCount() const noexcept { return static_cast<int32_t>(_calledBingos.size()); }
    const Patterns& CalledBingos() const noexcept { return _calledBingos; }
    const Patterns& CalledJackpots() const noexcept { return _calledJackpotBingos; }
    int32_t CalledJackpotCount() const noexcept { return static_cast<int32_t>(_calledJackpotBingos.size()); }
    const Pattern& GetUncalledZidor(int32_t index) const;
    const Pattern& GetCalledZidor(int32_t index) const;
    bool IsPartOfZidor(int32_t index) const;
    bool IsPartOfJackpot(int32_t index) const;

    // These return the first match in one of the card's random orders, or null.
    Ref<SpaceData> GetRandomSpaceWithCriteria(RandomVisit type, const SpaceTest& test) const;
    Ref<SpaceData> GetRandomUndaubedSpace() const;
    Ref<SpaceData> GetRandomUndaubedSpaceIsPartOfItem() const;
    // Returns up to eight neighbours. Their order depends on the number of `center`.
    std::vector<int32_t> GetShuffleAdjacentSpaceIndexs(const SpaceData& center) const;
    SpaceList GetRandomAdjacentSpaceWithCriteria(const SpaceData& center, const SpaceTest& test, int32_t amount) const;
    SpaceList GetRandomUndaubedAdjacentSpace(const SpaceData& center, int32_t amount) const;
    // Returns a path from neighbour to neighbour. It may contain a space more than once.
    SpaceList GetListRandomUndaubedAdjacentSpaceConsecutive(const Ref<SpaceData>& center, int32_t amount) const;

    // Plays the whole round in advance for a bot (AutoPlay.h).
    void PopulateAutoPlay(std::vector<PlannedCall>& calls, IRandomNumberGenerator* random, const IBallCalls& room,
                          FixedPointNumber callChance, TimeSpan minCallTime, TimeSpan maxCallTime);

private:
    size_t Checked(int32_t spaceIndex) const;
    void AddToCalled(const Pattern& pattern);

    ProtoRef<ProtoZidorCard> _proto;
    int32_t _cardIndex = 0;
    Ref<SingleCardData> _singleCardData;
    Array<Ref<SpaceData>> _spaces;
    uint32_t _daubs = 0, _userDaubs = 0, _reservedToBeDaubs = 0;
    ECardState _cardState = ECardState::Open;
    RandomOrders _randomWalks;
    Patterns _availableBingos;
    Patterns _uncalledBingos; // sorted by mask, in ascending order
    Patterns _calledBingos, _calledJackpotBingos;
};
void Describe(DescriptionOf<ZidorCardData::ECardState>& type);
void Describe(DescriptionOf<ZidorCardData::RandomVisit>& type);

// A space on a card. Most of its state is stored in the card.
class SpaceData final : public Object {
public:
    SpaceData() = default; // for deserialization
    SpaceData(const Ref<ZidorCardData>& card, int32_t index, int32_t value)
        : _card(card), _index(index), _value(value) {}
    static void Describe(DescriptionOf<SpaceData>& type);

    Ref<ZidorCardData> Card() const { return _card.Lock(); }
    int32_t CardIndex() const { return Card()->CardIndex(); }
    int32_t Index() const noexcept { return _index; }
    int32_t Column() const { return Card()->Proto()->IndexToColumn(_index); }
    int32_t Row() const { return Card()->Proto()->IndexToRow(_index); }
    int32_t Value() const noexcept { return _value; } // the number of the matching ball
    ZidorCardData::ECardState SpaceState() const { return Card()->CardState(); }

    Ref<ProtoPowerup> Powerup() const;
    void SetPowerup(const Ref<ProtoPowerup>& powerup);
    Ref<ProtoPowerup> SubSymbolPowerup() const;
    void SetSubSymbolPowerup(const Ref<ProtoPowerup>& powerup);
    const PowerupDaubSource& DaubedFromPowerup() const noexcept { return _daubedFromPowerup; }

    void DaubSpace(bool isUserDaub, const PowerupDaubSource& source = {}) {
        Card()->DaubSpace(_index, isUserDaub, source);
    }
    void ReserveSpace() { Card()->ReserveSpace(_index); }
    bool IsDaubed() const { return Card()->IsDaubed(_index); }
    bool IsUserDaub() const { return Card()->IsUserDaub(_index); }
    bool FreeSpace() const { return Card()->IsFreeSpace(_index); }
    bool IsReservedToBeDaubed() const { return Card()->IsReservedToBeDaubed(_index); }
    bool IsPartOfZidor() const { return Card()->IsPartOfZidor(_index); }
    bool IsPartOfJackpot() const { return Card()->IsPartOfJackpot(_index); }
    // Whether the space can no longer hold a powerup. Each space can hold one Powerup() and one SubSymbolPowerup().
    bool IsOccupied() const { return IsDaubed() || FreeSpace() || _powerup.HasValue(); }
    bool IsSubSymbolOccupied() const { return IsDaubed() || FreeSpace() || _subSymbolPowerup.HasValue(); }

    // Items in a single-item room.
    bool IsPartOfItem() const;
    bool IsOccupiedSingleImage() const;
    bool IsRevealedPartImage() const;
    bool IsRevealedFullImage() const;
    std::string MiniSpaceImage() const;

private:
    friend class ZidorCardData;

    Ref<SingleCardData> ShownItems() const; // null unless the card displays items

    WeakRef<ZidorCardData> _card;
    int32_t _index = 0;
    int32_t _value = 0;
    PowerupDaubSource _daubedFromPowerup;
    ProtoRef<ProtoPowerup> _powerup, _subSymbolPowerup;
};

} // namespace Vintrel::Sim::ZidorSim
