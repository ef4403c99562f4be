#pragma once
// UI models for the powerups, jackpots and opponents' bingos of a round. The models of the cards are in CardModel.h.
#include "features/people/People.h"
#include "features/room/RoomServices.h"
#include "game/MetaSimulation.h"
#include "game/zidor/content/ProtoPowerup.h"
#include "game/zidor/content/ProtoZidorBetLevel.h"
#include "game/zidor/content/ProtoZidorPattern.h"
#include "screens/binding/Models.h"

namespace Brackwen::Client {

class PowerupCardModel : public NamedModelCollection {
public:
    explicit PowerupCardModel(const Ref<ProtoPowerup>& proto = {}) { Set(proto); }
    static void Describe(DescriptionOf<PowerupCardModel>& type);
    void Set(const Ref<ProtoPowerup>& proto); // does nothing if `proto` is null

    Ref<ProtoPowerup> Proto;
    Own<SpriteModel> Icon;
    Own<StringModel> FriendlyName, FriendlyDescription, QualityFriendlyName;
    Own<IntModel> QualityValue;
    Own<SpriteModel> CardBackground;
    Own<BoolModel> HaveCardBackground;
};

class JackpotPatternSpaceModel final : public NamedModelCollection {
public:
    explicit JackpotPatternSpaceModel(bool isRequired) : RequiredForJackpot(isRequired) {}
    static void Describe(DescriptionOf<JackpotPatternSpaceModel>& type);

    Own<BoolModel> RequiredForJackpot;
};

// The pattern of a jackpot, shown as a small preview. `Spaces` contains the JackpotPatternSpaceModels row by row.
class JackpotPatternModel final : public NamedModelCollection {
public:
    static void Describe(DescriptionOf<JackpotPatternModel>& type);
    void SetPattern(const Ref<ProtoZidorPattern>& pattern);

    Own<ArrayModel> Spaces;
};

class JackpotDisplayModel final : public NamedModelCollection {
public:
    JackpotDisplayModel(const Ref<Sim::Proto::ZidorJackpot>& jackpot, const Ref<MetaSimulation>& metaSim);
    static void Describe(DescriptionOf<JackpotDisplayModel>& type);

    const Ref<Sim::Proto::ZidorJackpot> ZidorJackpot;
    Own<JackpotPatternModel> JackpotPattern;
    Own<BoolModel> IsAnimating;
    Own<StringModel> PatternProtoID;
    Own<IntModel> JackpotAwardAmount;
};

// Returns the minimum amount that the jackpot pays of the given resource, or of the first resource if `resourceProtoID`
// is empty. Returns std::nullopt if the jackpot doesn't pay the resource.
std::optional<int32_t> JackpotAmountOf(const Sim::Proto::ZidorJackpot& jackpot, const Ref<MetaSimulation>& metaSim,
                                       std::optional<int32_t> resourceProtoID = {});

class OpponentZidorCallModel final : public NamedModelCollection {
public:
    static void Describe(DescriptionOf<OpponentZidorCallModel>& type);
    void Clear();

    Own<StringModel> PlayerName;
    Own<PlayerPortraitModel> Portrait;
    Own<BoolModel> ShowAvatar;
};

struct OpponentZidorCallParam {       // parameter of "opponent_called_zidor"
    Ref<SocialPlayerProfile> Profile; // contains only the name if the player is unknown
    bool PlayAudio = false, ShowAvatar = false;
};

} // namespace Brackwen::Client
