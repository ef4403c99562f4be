#include "game/zidor/cards/ZidorCardData.h"

#include "game/zidor/cards/SingleCardData.h"
#include "game/zidor/content/ProtoPowerup.h"
#include "simulation/random/LCGRandomAdapter.h"
#include "simulation/random/RandomPicks.h"

namespace Vintrel::Sim::ZidorSim {

void Describe(DescriptionOf<ZidorCardData::ECardState>& type) {
    type.Inside<ZidorCardData>();
    type.Enumerator("Open", ZidorCardData::ECardState::Open);
    type.Enumerator("Locked", ZidorCardData::ECardState::Locked);
}
void Describe(DescriptionOf<ZidorCardData::RandomVisit>& type) {
    type.Inside<ZidorCardData>();
    type.Enumerator("SubSymbolPowerups", ZidorCardData::RandomVisit::SubSymbolPowerups);
    type.Enumerator("Powerups", ZidorCardData::RandomVisit::Powerups);
    type.Enumerator("Daubs", ZidorCardData::RandomVisit::Daubs);
    type.Enumerator("Count", ZidorCardData::RandomVisit::Count);
}

static bool Contains(const ZidorCardData::Patterns& patterns, const ZidorCardData::Pattern& pattern) {
    return std::ranges::find(patterns, pattern) != patterns.end();
}

ZidorCardData::ZidorCardData(const Ref<ProtoZidorCard>& proto, int32_t cardIndex, const Array<int32_t>& spaceValues,
                             RandomOrders randomOrders, const Patterns& zidorPatterns,
                             Ref<SingleCardData> singleCardData)
    : _proto(proto), _cardIndex(cardIndex), _singleCardData(std::move(singleCardData)),
      _randomWalks(std::move(randomOrders)) {
    for (int32_t value : spaceValues)
        _spaces.push_back(New<SpaceData>(RefTo(this), static_cast<int32_t>(_spaces.size()), value));
    // Skips repeated patterns: a jackpot is paid only once, even if both the room and the bet have it.
    for (const Pattern& pattern : zidorPatterns)
        if (!pattern->InstantZidor && !Contains(_availableBingos, pattern)) _availableBingos.push_back(pattern);
}
ZidorCardData::~ZidorCardData() = default;

void ZidorCardData::Describe(DescriptionOf<ZidorCardData>& type) {
    using Self = ZidorCardData;
    type.Mark(Serialization::SerializedType());
    type.Constructor<>();
    QZ_EACH(QZ_SERIALIZED_FIELD, _proto, _cardIndex, _singleCardData, _spaces, _daubs, _userDaubs, _reservedToBeDaubs,
            _cardState, _randomWalks, _availableBingos, _uncalledBingos, _calledBingos, _calledJackpotBingos)
    QZ_EACH(QZ_PROPERTY, Proto, CardIndex, CardState, UncalledZidorCount, CalledZidorCount, CalledJackpotCount, Spaces,
            DaubPattern)
    QZ_EACH(QZ_METHOD, IsFilled, GetSpaceByNumber, HasNumber, IsDaubed, IsUserDaub, IsFreeSpace, IsReservedToBeDaubed,
            IsPartOfZidor, IsPartOfJackpot, GetUncalledZidor, GetCalledZidor, GetRandomUndaubedSpace,
            GetRandomUndaubedSpaceIsPartOfItem)
    using Space = const Ref<SpaceData>&;
    type.Method("GetSpace", static_cast<Space (Self::*)(int32_t) const>(&Self::GetSpace), {"index"});
    type.Method("GetSpace", static_cast<Space (Self::*)(int32_t, int32_t) const>(&Self::GetSpace), {"row", "column"});
}

size_t ZidorCardData::Checked(int32_t spaceIndex) const {
    if (spaceIndex < 0 || static_cast<size_t>(spaceIndex) >= _spaces.size())
        throw ArgumentOutOfRangeException("spaceIndex");
    return static_cast<size_t>(spaceIndex);
}

const Ref<SpaceData>& ZidorCardData::GetSpace(int32_t row, int32_t column) const {
    const Ref<ProtoZidorCard> card = Proto();
    if (!card->CoordinatesAreValid(column, row)) throw ArgumentOutOfRangeException("column");
    return GetSpace(card->ColumnRowToIndex(column, row));
}

Ref<SpaceData> ZidorCardData::GetSpaceByNumber(int32_t number) const {
    const auto space = std::ranges::find(_spaces, number, [](const auto& each) { return each->Value(); });
    return space == _spaces.end() ? nullptr : *space;
}

void ZidorCardData::DaubSpace(int32_t index, bool isUserDaub, const PowerupDaubSource& source) {
    const uint32_t bit = 1u << Checked(index);
    _daubs |= bit;
    if (isUserDaub) _userDaubs |= bit;
    _spaces[static_cast<size_t>(index)]->_daubedFromPowerup = source;
}

// Patterns.

static bool Remove(ZidorCardData::Patterns& patterns, const ZidorCardData::Pattern& pattern) {
    const auto place = std::ranges::find(patterns, pattern);
    if (place == patterns.end()) return false;
    patterns.erase(place);
    return true;
}

int32_t ZidorCardData::FindUncalledBingos() {
    if (_cardState == ECardState::Locked) return 0;
    const uint32_t daubed = DaubPattern();
    const auto maskOf = [](const Pattern& pattern) { return pattern->DaubPattern; };
    return static_cast<int32_t>(std::erase_if(_availableBingos, [&](const Pattern& pattern) {
        if (!pattern->IsCoveredBy(daubed)) return false;
        _uncalledBingos.insert(std::ranges::upper_bound(_uncalledBingos, maskOf(pattern), {}, maskOf), pattern);
        return true;
    }));
}

bool ZidorCardData::CanCallZidor(const Pattern& pattern) const {
    if (pattern->InstantZidor && _cardState == ECardState::Open) return true;
    return Contains(_uncalledBingos, pattern) ||
           (pattern->IsCoveredBy(DaubPattern()) && Contains(_availableBingos, pattern));
}

bool ZidorCardData::CanCallBingos(const Patterns& patterns) const {
    for (auto pattern = patterns.begin(); pattern != patterns.end(); ++pattern)
        if (!CanCallZidor(*pattern) || std::find(pattern + 1, patterns.end(), *pattern) != patterns.end()) return false;
    return !patterns.empty();
}

bool ZidorCardData::MarkZidorCalled(const Pattern& pattern) {
    const bool isCallable = pattern->InstantZidor || Remove(_uncalledBingos, pattern) ||
                            (pattern->IsCoveredBy(DaubPattern()) && Remove(_availableBingos, pattern));
    if (isCallable) AddToCalled(pattern);
    return isCallable;
}

void ZidorCardData::AddToCalled(const Pattern& pattern) {
    (pattern->IsJackpotPattern ? _calledJackpotBingos : _calledBingos).push_back(pattern);
}

static const ZidorCardData::Pattern& PatternAt(const ZidorCardData::Patterns& patterns, int32_t index) {
    if (index < 0 || static_cast<size_t>(index) >= patterns.size()) throw ArgumentOutOfRangeException("index");
    return patterns[static_cast<size_t>(index)];
}
const ZidorCardData::Pattern& ZidorCardData::GetUncalledZidor(int32_t i) const { return PatternAt(_uncalledBingos, i); }
const ZidorCardData::Pattern& ZidorCardData::GetCalledZidor(int32_t i) const { return PatternAt(_calledBingos, i); }

bool ZidorCardData::IsPartOfZidor(int32_t index) const {
    return std::ranges::any_of(_calledBingos, [&](const Pattern& each) { return CheckBit(each->DaubPattern, index); });
}
bool ZidorCardData::IsPartOfJackpot(int32_t index) const {
    return std::ranges::any_of(_calledJackpotBingos,
                               [&](const Pattern& each) { return CheckBit(each->DaubPattern, index); });
}

// Searches.

static bool CanBeDaubed(const SpaceData& space) {
    return !space.IsDaubed() && !space.FreeSpace() && !space.IsReservedToBeDaubed();
}

Ref<SpaceData> ZidorCardData::GetRandomSpaceWithCriteria(RandomVisit type, const SpaceTest& test) const {
    for (int32_t index : GetRandomWalk(type))
        if (const Ref<SpaceData>& space = GetSpace(index); test(*space)) return space;
    return {};
}
Ref<SpaceData> ZidorCardData::GetRandomUndaubedSpace() const {
    return GetRandomSpaceWithCriteria(RandomVisit::Daubs, &CanBeDaubed);
}
Ref<SpaceData> ZidorCardData::GetRandomUndaubedSpaceIsPartOfItem() const {
    return GetRandomSpaceWithCriteria(
        RandomVisit::Daubs, [](const SpaceData& space) { return CanBeDaubed(space) && space.IsPartOfItem(); });
}

std::vector<int32_t> ZidorCardData::GetShuffleAdjacentSpaceIndexs(const SpaceData& center) const {
    // Uses its own generator, so that the round's random numbers aren't affected.
    constexpr uint32_t cSeedMultiplier = 1234567890;
    static constexpr std::pair<int32_t, int32_t> cNeighbours[] = {{-1, -1}, {0, -1}, {1, -1}, {-1, 0},
                                                                  {1, 0},   {-1, 1}, {0, 1},  {1, 1}};
    const Ref<ProtoZidorCard> card = Proto();
    const auto [column, row] = card->IndexToColumnRow(center.Index());
    std::vector<int32_t> neighbours;
    for (const auto& [x, y] : cNeighbours)
        if (card->CoordinatesAreValid(column + x, row + y))
            neighbours.push_back(card->ColumnRowToIndex(column + x, row + y));
    const auto seed = static_cast<int32_t>(static_cast<uint32_t>(center.Value()) * cSeedMultiplier);
    LCGRandomAdapter random(New<LCGRandom>(seed));
    Shuffle(random, neighbours);
    return neighbours;
}

ZidorCardData::SpaceList ZidorCardData::GetRandomAdjacentSpaceWithCriteria(const SpaceData& center,
                                                                           const SpaceTest& test,
                                                                           int32_t amount) const {
    SpaceList found;
    for (int32_t index : GetShuffleAdjacentSpaceIndexs(center)) {
        const Ref<SpaceData>& space = GetSpace(index);
        if (!test(*space)) continue;
        found.push_back(space);
        if (static_cast<int32_t>(found.size()) >= amount) break; // finds one space even if `amount` is 0
    }
    return found;
}
ZidorCardData::SpaceList ZidorCardData::GetRandomUndaubedAdjacentSpace(const SpaceData& center, int32_t amount) const {
    return GetRandomAdjacentSpaceWithCriteria(center, &CanBeDaubed, amount);
}

ZidorCardData::SpaceList ZidorCardData::GetListRandomUndaubedAdjacentSpaceConsecutive(const Ref<SpaceData>& center,
                                                                                      int32_t amount) const {
    SpaceList path;
    for (Ref<SpaceData> at = center; static_cast<int32_t>(path.size()) < amount; path.push_back(at)) {
        const SpaceList next = GetRandomUndaubedAdjacentSpace(*at, 1);
        if (next.empty()) break;
        at = next[0];
    }
    return path;
}

// SpaceData.

void SpaceData::Describe(DescriptionOf<SpaceData>& type) {
    using Self = SpaceData;
    type.Inside<ZidorCardData>().Mark(Serialization::SerializedType());
    type.Constructor<>();
    QZ_EACH(QZ_SERIALIZED_FIELD, _card, _index, _value, _daubedFromPowerup, _powerup, _subSymbolPowerup)
    QZ_EACH(QZ_PROPERTY, Card, CardIndex, Index, Column, Row, Value, SpaceState, DaubedFromPowerup)
    QZ_EACH(QZ_METHOD, IsDaubed, IsUserDaub, FreeSpace, IsReservedToBeDaubed, IsOccupied, IsSubSymbolOccupied,
            IsPartOfZidor, IsPartOfJackpot, IsPartOfItem, IsOccupiedSingleImage, IsRevealedPartImage,
            IsRevealedFullImage, MiniSpaceImage)
    type.Property("Powerup", &Self::Powerup, &Self::SetPowerup);
    type.Property("SubSymbolPowerup", &Self::SubSymbolPowerup, &Self::SetSubSymbolPowerup);
}

Ref<ProtoPowerup> SpaceData::Powerup() const { return _powerup.Proto(); }
void SpaceData::SetPowerup(const Ref<ProtoPowerup>& powerup) { _powerup = powerup; }
Ref<ProtoPowerup> SpaceData::SubSymbolPowerup() const { return _subSymbolPowerup.Proto(); }
void SpaceData::SetSubSymbolPowerup(const Ref<ProtoPowerup>& powerup) { _subSymbolPowerup = powerup; }

bool SpaceData::IsPartOfItem() const {
    const Ref<SingleCardData> items = Card()->RoomSingleCardData();
    return items && items->IsPartOfItem(Column(), Row());
}
Ref<SingleCardData> SpaceData::ShownItems() const {
    const Ref<ZidorCardData> card = Card();
    return card->Proto()->CardType == ProtoZidorCard::ECardType::Single ? card->RoomSingleCardData() : nullptr;
}
bool SpaceData::IsOccupiedSingleImage() const { return ShownItems() && IsPartOfItem(); }
bool SpaceData::IsRevealedPartImage() const {
    const Ref<SingleCardData> items = ShownItems();
    return items && items->IsRevealedPartImage(Column(), Row());
}
bool SpaceData::IsRevealedFullImage() const {
    const Ref<SingleCardData> items = ShownItems();
    return items && items->IsRevealedFullImage(Column(), Row());
}
std::string SpaceData::MiniSpaceImage() const {
    const Ref<SingleCardData> items = Card()->RoomSingleCardData();
    return items ? items->GetSingleMiniSpaceImage(Column(), Row()) : "";
}

} // namespace Vintrel::Sim::ZidorSim
