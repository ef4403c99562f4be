#pragma once
// The options for the number of cards to play with, including their cost and whether they are unlocked.
//
//     CardSelection->Init(room, casino, betLevel, services);
//     CardSelection->SetBetLevel(higher);                      // updates the costs
//     CardSelection->CardSelectionOptions->At<CardSelectionOptionModel>(1)->CanAfford->Value()
#include "core/events/Subscriber.h"
#include "game/adventures/AdventurePoint.h"
#include "game/zidor/content/ProtoZidorRoom.h"
#include "screens/binding/Models.h"
#include "screens/ui/panels/BrackwenStackPanelManager.h"

namespace Brackwen::Client {

struct CardSelectionServices {
    Ref<MetaSimulation> Player;
    Ref<IProtoResolver> ProtoResolver;
    WeakRef<BrackwenStackPanelManager> Panels;
};

class CardSelectionOptionModel final : public NamedModelCollection {
public:
    using BetLevel = Ref<ProtoZidorBetLevel>;

    CardSelectionOptionModel(int32_t index, const Ref<CardAmountOption>& option,
                             const Ref<Sim::Proto::ProtoZidorRoom>& room,
                             const Ref<Sim::Adventures::AdventurePoint>& casino, const BetLevel& betLevel,
                             const CardSelectionServices& services);
    static void Describe(DescriptionOf<CardSelectionOptionModel>& type);

    void SetBetLevel(const BetLevel& betLevel);
    void RefreshModelData(); // updates the data that depends on the player's state
    std::vector<SpendableAndAmount> Costs() const;

    bool TryDefaultActionHandling(const std::string& actionName, const ActionParams& params) override;

    Own<IntModel> Id;
    Own<StringModel> FTUETargetId;
    Own<IntModel> NumCards;
    Own<SpriteModel> Icon;
    Ref<CostModel<IZidorCostContext>> Cost;
    Own<BoolModel> CanAfford, Unlocked;
    Own<StringModel> LockedDescription;
    Own<ColorModel> LockedTint;
    Own<IntModel> StarsRequired;
    Own<BoolModel> LockedByStars;

    // Season pass points that the player can earn with the cards.
    Own<IntModel> PassPointAmount;
    Own<SpriteModel> PassPointIcon;
    Own<BoolModel> ShowPassPointBadge;

private:
    void ShowPassPoints();

    const Ref<CardAmountOption> _option;
    const Ref<Sim::Proto::ProtoZidorRoom> _room;
    const Ref<ZidorCostContext> _costContext;
    const Ref<ICardAmountOptionUnlockContext> _unlockContext;
    const CardSelectionServices _services;
};

class CardSelectionModel final : public NamedModelCollection {
public:
    static void Describe(DescriptionOf<CardSelectionModel>& type);

    void Init(const Ref<Sim::Proto::ProtoZidorRoom>& room, const Ref<Sim::Adventures::AdventurePoint>& casino,
              const CardSelectionOptionModel::BetLevel& betLevel, const CardSelectionServices& services);
    void SetBetLevel(const CardSelectionOptionModel::BetLevel& betLevel);
    void OnRemove() override;

    Own<ArrayModel> CardSelectionOptions;

private:
    void ForEach(const auto& change) const {
        for (const Ref<ModelBase>& option : *CardSelectionOptions) change(*option.Cast<CardSelectionOptionModel>());
    }
    Subscriber _subscriber;
};

} // namespace Brackwen::Client
